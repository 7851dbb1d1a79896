import { afterFirstReads } from '#core/requests/page-reads.ts';
import { onDemand, whenIdle } from '../on-demand.ts';

const loadSearch = () => import('./search-dialog.tsx');

export async function openSearch(query = ''): Promise<void> {
  await (await onDemand(loadSearch()))?.openSearchModal(query);
}

function handleShortcut(event: KeyboardEvent): void {
  // An autofilled field sends key presses that name no key.
  const isShortcut = (event.ctrlKey || event.metaKey) && event.key?.toLowerCase() === 'k';
  if (!isShortcut || event.altKey || event.shiftKey || event.defaultPrevented) return;
  event.preventDefault();
  void openSearch();
}

/** Takes Ctrl K at once, and fetches the search ahead of need so that the first use does not wait. */
export async function prepareSearch(): Promise<void> {
  addEventListener('keydown', handleShortcut);
  await afterFirstReads();
  await whenIdle();
  if (navigator.onLine) await loadSearch().catch(() => undefined);
}

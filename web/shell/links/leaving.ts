import { isSaving } from '#core/saves/underway.ts';
import { leaveUnasked, pageHoldsWork, pageIsNeeded } from '#core/unsaved-work.ts';
import { confirmDiscard } from '#ui/overlay/unsaved-guard.ts';
import { waitForSaves } from './saving-wait.tsx';

/** Answers whether the screen may go: what is being saved comes first, then a half-filled form. */
export async function mayLeave(holdsWork: () => boolean): Promise<boolean> {
  const saves = isSaving() ? await waitForSaves() : 'saved';
  if (saves === 'saved') return !holdsWork() || (await confirmDiscard());
  return saves === 'leave';
}

/** Runs what takes the page away, once nothing is lost by it or the member has let it go. */
export async function askAndLeave(leave: () => unknown): Promise<void> {
  if (await mayLeave(pageHoldsWork)) await leaveUnasked(leave);
}

export const askAndGoTo = (address: string) => askAndLeave(() => location.assign(address));

function leadsAway({ target, download, origin, pathname, search }: HTMLAnchorElement): boolean {
  const isPage = origin === location.origin && !pathname.startsWith('/api/');
  return (
    isPage && !download && (!target || target === '_self') && pathname + search !== location.pathname + location.search
  );
}

/** The sidebar, the bars and the screens themselves are full of links to other pages. */
export function guardLinks(): void {
  document.addEventListener('click', (event) => {
    const link = event.target instanceof Element ? event.target.closest('a') : null;
    const opensElsewhere = event.ctrlKey || event.metaKey || event.shiftKey;
    if (!link || event.defaultPrevented || opensElsewhere || !leadsAway(link) || !pageIsNeeded()) return;
    event.preventDefault();
    void askAndGoTo(link.href);
  });
}

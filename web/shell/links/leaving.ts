import { leaveOnPurpose, pageHoldsWork } from '#core/unsaved-work.ts';
import { confirmDiscard } from '#ui/overlay/unsaved-guard.ts';

/** Runs what takes the page away, unless the member would rather keep a half-filled form. */
export async function leaveBy(leave: () => unknown): Promise<void> {
  if (!pageHoldsWork() || (await confirmDiscard())) await leaveOnPurpose(leave);
}

export const leaveFor = (address: string) => leaveBy(() => location.assign(address));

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
    if (!link || event.defaultPrevented || opensElsewhere || !leadsAway(link) || !pageHoldsWork()) return;
    event.preventDefault();
    void leaveFor(link.href);
  });
}

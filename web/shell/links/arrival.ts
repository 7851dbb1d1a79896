import { currentPage } from '../current-page.ts';
import { dropFromAddress } from './deep-link.ts';
import { runLinkedAction, runSafely } from './page-actions.ts';

/** Runs the action, and opens the record, that the address names. Each is done once: a reload repeats neither. */
export function followArrivalLink(): void {
  const query = new URLSearchParams(location.search);
  const action = query.get('action');
  if (action) {
    runLinkedAction(action);
    dropFromAddress('action');
  }
  for (const [kind, open] of Object.entries(currentPage.peek().recordOpeners ?? {})) {
    const id = query.get(kind);
    if (!id) continue;
    runSafely(() => open(id));
    dropFromAddress(kind);
  }
}

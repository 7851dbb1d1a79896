import { useEffect } from 'preact/hooks';
import { keptOnPage } from '#core/unsaved-work.ts';

/** Asks before the page goes, for a field that stands outside any form, or for files. */
export function usePageGuard(holdsWork: () => boolean) {
  useEffect(() => {
    keptOnPage.add(holdsWork);
    return () => void keptOnPage.delete(holdsWork);
  }, [holdsWork]);
}

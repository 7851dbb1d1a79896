import { lang } from '#core/language.ts';
import { openExternal, safeWebUrl } from '#core/outside-text/safe-url.ts';
import { toast } from '../feedback/toast.tsx';

const READY_MS = 60_000;

interface Told {
  /** Once the page is open. */
  opened?: string;
  /** Beside the button that opens it. */
  ready?: string;
}

/**
 * Opens the page that a request has answered with, such as a payment page. A window that opens long after the click
 * is blocked without a word, so then a button offers it. Answers false for an address that is refused.
 */
export function openAnsweredPage(address: string | null | undefined, { opened, ready }: Told = {}): boolean {
  if (!safeWebUrl(address)) return false;
  const open = () => openExternal(address);
  if (navigator.userActivation.isActive) {
    open();
    if (opened) toast(opened);
  } else {
    toast(ready ?? lang('The page is ready.', 'Ukurasa uko tayari.'), 'success', {
      duration: READY_MS,
      action: { label: lang('Open', 'Fungua'), run: open },
    });
  }
  return true;
}

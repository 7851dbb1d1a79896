import { lang } from '#core/language.ts';
import { handOut, type OpenWindow, safeWebUrl } from '#core/outside-text/safe-url.ts';
import { toast } from '../feedback/toast.tsx';

const READY_MS = 60_000;

interface Told {
  /** Once the page is open. */
  opened?: string;
  /** Beside the button that opens it. */
  ready?: string;
}

/** With `noopener` a browser never tells whether a window has opened, so the opener is cleared afterwards. */
const openTab: OpenWindow = (url) => {
  const tab = window.open(url, '_blank');
  if (tab) tab.opener = null;
  return tab !== null;
};

/**
 * Opens the page that a request has answered with, such as a payment page. After a request many browsers block a
 * window, so then a button offers it. Answers false for an address that is refused.
 */
export function openAnsweredPage(
  address: string | null | undefined,
  { opened, ready }: Told = {},
  openWindow = openTab,
): false | 'open' | 'offered' {
  if (!safeWebUrl(address)) return false;
  const open = () => handOut(address, openWindow);
  if (open() === 'open') {
    if (opened) toast(opened);
    return 'open';
  }
  toast(ready ?? lang('The page is ready.', 'Ukurasa uko tayari.'), 'success', {
    duration: READY_MS,
    action: { label: lang('Open', 'Fungua'), run: open },
  });
  return 'offered';
}

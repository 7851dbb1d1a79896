import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import type { ProxyWindow } from '../viewer/proxy-window.ts';
import { openDocumentTarget } from '../viewer/window-interception.ts';
import { withBaseHref } from './addresses.ts';
import { addPrintButton } from './print-button.ts';

/** Long enough that a reload of the window still finds its page. */
const PAGE_ADDRESS_LIFETIME_MS = 600_000;
const READY_POLL_MS = 150;
const READY_LIMIT_MS = 15_000;
const WRITTEN_READY_MS = 500;

/** A real window, or the viewer overlay standing in for one. */
export type DocumentWindow = Window | ProxyWindow;

/** What a module needs of a new window to write a page of its own into it. */
export interface PrintableWindow {
  readonly document: { open(): unknown; write(html: string): void; close(): void } | null;
  readonly closed: boolean;
  focus(): void;
  print(): void;
  close(): void;
}

export function writePage(target: PrintableWindow, html: string): void {
  const page = target.document;
  page?.open();
  page?.write(html);
  page?.close();
}

/**
 * Opens a window that says the document is on its way. Call it inside the click, before any request:
 * a window opened later is refused as an unrequested pop-up.
 */
export function openDocumentWindow(): DocumentWindow {
  const target = openDocumentTarget();
  writeDocLoading(target);
  return target;
}

export function writeDocLoading(target: DocumentWindow): void {
  const message = escapeHtml(lang('Preparing document…', 'Inaandaa hati…'));
  const look =
    'display:grid;place-items:center;height:100vh;margin:0;font:15px system-ui;color:#334155;background:#edf2f7';
  // The viewer knows a loading page by this title, so it stays in English.
  writePage(target, `<!doctype html><title>Preparing document…</title><body style="${look}">${message}</body>`);
}

function hasLoaded(target: Window, address: string): boolean {
  try {
    return target.location.href === address && target.document.readyState === 'complete';
  } catch {
    return false;
  }
}

function navigateToPage(target: Window, html: string, onReady?: () => void): void {
  const address = URL.createObjectURL(
    new Blob([withBaseHref(html, location.origin)], { type: 'text/html;charset=utf-8' }),
  );
  setTimeout(() => URL.revokeObjectURL(address), PAGE_ADDRESS_LIFETIME_MS);
  target.location.replace(address);

  const deadline = Date.now() + READY_LIMIT_MS;
  const poll = setInterval(() => {
    if (target.closed || Date.now() > deadline) return clearInterval(poll);
    if (!hasLoaded(target, address)) return;
    clearInterval(poll);
    addPrintButton(target);
    onReady?.();
  }, READY_POLL_MS);
}

/** Shows a finished page. False when there is no window to show it in. */
export function presentHtmlInWindow(target: DocumentWindow | null, html: string, onReady?: () => void): boolean {
  if (!target) return false;
  if (target.closed) return true;

  if (!('vexlaDocViewer' in target)) {
    try {
      navigateToPage(target, html, onReady);
      return true;
    } catch (error) {
      console.warn('[Vexla Print] could not navigate to the page, writing it instead:', error);
    }
  }
  writePage(target, html);
  if (onReady) setTimeout(onReady, WRITTEN_READY_MS);
  return true;
}

/** A new window to write a page into, whose `focus` and `print` wait until that page has loaded. */
export function openPrintableWindow(features?: string): PrintableWindow {
  const target = openDocumentTarget('', '_blank', features);
  if ('vexlaDocViewer' in target) return target;

  let buffer = '';
  let isReady = false;
  const waiting: (() => void)[] = [];
  const whenReady = (action: () => void) => (isReady ? action() : void waiting.push(action));

  function becomeReady() {
    isReady = true;
    // Each in a task of its own, so that one that throws does not stop the next.
    for (const action of waiting.splice(0)) setTimeout(action);
  }

  return {
    document: {
      open: () => (buffer = ''),
      write: (html) => void (buffer += html),
      close: () => void presentHtmlInWindow(target, buffer, becomeReady),
    },
    get closed() {
      return target.closed;
    },
    focus: () => whenReady(() => target.focus()),
    print: () => whenReady(() => target.print()),
    close: () => target.close(),
  };
}

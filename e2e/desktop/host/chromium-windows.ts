/*
 * Turns Playwright pages into the window objects the shell works with. The main window sends its
 * document requests through the DevTools protocol, where the shell's `beforeNavigation` may refuse
 * them, and reports popups and rendered pages back as events. Focus, visibility and the like are
 * plain fields in a `WindowState`, which tests can read and change. Document windows load a file
 * and print it by rendering a PDF.
 */
import { pathToFileURL } from 'node:url';
import type { Page } from '@playwright/test';
import type { DocumentWindow, MainWindow, MainWindowEvents } from '#desktop/host/desktop-host.ts';

/** What a window manager would know. A headless browser has none, so it is kept here. */
export interface WindowState {
  visible: boolean;
  minimized: boolean;
  focused: boolean;
  onTop: boolean;
  flashing: boolean;
  zoom: number;
}

const ignore = () => {};

export async function driveMainWindow(page: Page, events: MainWindowEvents, state: WindowState): Promise<MainWindow> {
  const protocol = await page.context().newCDPSession(page);
  const { frameTree } = await protocol.send('Page.getFrameTree');
  protocol.on('Fetch.requestPaused', ({ requestId, request, frameId }) => {
    // Child frames proceed without asking the shell. The protocol reports the fragment apart from
    // the address, so `/a` and `#b` are joined to `/a#b` before the shell judges them.
    const proceeds =
      frameId !== frameTree.frame.id || events.beforeNavigation(request.url + (request.urlFragment ?? ''));
    const verdict = proceeds
      ? protocol.send('Fetch.continueRequest', { requestId })
      : protocol.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    // The page may close or move on before the verdict arrives, and that rejection must not go
    // unhandled.
    verdict.catch(ignore);
  });
  // Enabled after the listener is attached, since a paused request waits until something answers
  // it. The pattern limits the pausing to documents, so scripts and data pass freely.
  await protocol.send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] });
  await protocol.send('Page.enable');
  protocol.on('Page.windowOpen', ({ url }) => events.windowRequested(url));
  // The shell learns the address from `Page.windowOpen`; the popup itself is closed so that no
  // extra window remains.
  page.on('popup', (popup) => void popup.close().catch(ignore));
  page.on('domcontentloaded', events.pageRendered);

  const set = (changes: Partial<WindowState>) => void Object.assign(state, changes);
  return {
    // Resolves on failure as well, so a refused or unreachable address does not reject in the
    // shell.
    load: (url) => protocol.send('Page.navigate', { url }).then(ignore, ignore),
    reload: () => void page.reload().catch(ignore),
    send: (channel, detail) =>
      void page
        .evaluate((message) => dispatchEvent(new CustomEvent(message.channel, message)), { channel, detail })
        .catch(ignore),
    setZoomFactor: (zoom) => set({ zoom }),
    openDeveloperTools: ignore,
    isDestroyed: () => page.isClosed(),
    isMinimized: () => state.minimized,
    isVisible: () => state.visible,
    isFocused: () => state.focused,
    isAlwaysOnTop: () => state.onTop,
    setAlwaysOnTop: (onTop) => set({ onTop }),
    restore: () => set({ minimized: false }),
    show: () => set({ visible: true }),
    hide: () => set({ visible: false }),
    // As on Windows, where a background application gets the focus only while it is on top.
    focus: () => set({ focused: state.onTop }),
    moveTop: ignore,
    flashFrame: (flashing) => set({ flashing }),
    onceFocused: ignore,
  };
}

/** What is printed goes to `printer` as a PDF. */
export function driveDocumentWindow(page: Page, printer: Buffer[], setTitle: (title: string) => void): DocumentWindow {
  const renderPdf = () => page.pdf({ format: 'A4', printBackground: true, preferCSSPageSize: true });
  return {
    async loadFile(file) {
      // Some builds of Chromium have no PDF viewer, and take the file for a download.
      await page.goto(pathToFileURL(file).href).catch((error: unknown) => {
        // An error for a PDF is swallowed, as the download interrupts the navigation; for other
        // files it is passed on.
        if (!file.endsWith('.pdf')) throw error;
      });
    },
    setTitle,
    async print() {
      printer.push(await renderPdf());
      return { printed: true };
    },
    renderPdf,
    close: () => void page.close().catch(ignore),
    onClosed: (listener) => page.once('close', listener),
  };
}

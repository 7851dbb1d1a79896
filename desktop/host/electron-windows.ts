/*
 * Opens the main, document and splash windows, all with the same isolated web preferences. The
 * main window leaves decisions on navigation, new windows and permissions to the callbacks it is
 * given, and its closing quits the application. Document and splash windows ask nobody: they are
 * pinned to what was loaded into them. The main window is opened and wrapped in two steps because
 * the host needs the raw window for its dialogs and sender check.
 */
import path from 'node:path';
import { app, BrowserWindow, dialog, session, type WebPreferences } from 'electron';
import type { DocumentWindow, DocumentWindowOptions, MainWindow, MainWindowEvents } from './desktop-host.ts';

const ISOLATED: WebPreferences = {
  contextIsolation: true,
  sandbox: true,
  nodeIntegration: false,
  webSecurity: true,
  webviewTag: false,
};

export function openMainWindow(events: MainWindowEvents): BrowserWindow {
  const window = new BrowserWindow({
    title: 'Vexla Business',
    width: 1360,
    height: 860,
    minWidth: 360,
    minHeight: 560,
    show: false,
    autoHideMenuBar: true,
    webPreferences: { ...ISOLATED, plugins: true, preload: path.join(app.getAppPath(), 'page-start.js') },
  });
  const { webContents } = window;

  // Only the main frame is put to the shell; frames inside the page navigate without being asked
  // about. Loads that the shell starts itself do not raise these events.
  function guardNavigation(navigation: Electron.Event<{ url: string; isMainFrame: boolean }>) {
    if (navigation.isMainFrame && !events.beforeNavigation(navigation.url)) navigation.preventDefault();
  }

  webContents.on('will-navigate', guardNavigation);
  // An address that was allowed may redirect to another, so the target is checked again.
  webContents.on('will-redirect', guardNavigation);
  webContents.on('will-prevent-unload', (unload) => {
    // Without an answer the window would neither leave its page nor close. To prevent this event is to let the page go.
    const choice = dialog.showMessageBoxSync(window, {
      type: 'question',
      title: 'Vexla Business',
      message: 'Discard changes?',
      detail: 'What you entered has not been saved.',
      buttons: ['Keep editing', 'Discard'],
      defaultId: 0,
      cancelId: 0,
    });
    // 1 is the index of "Discard". Closing the box gives `cancelId`, which is 0, so the page
    // stays. The box must be the synchronous one, because the event has to be answered before this
    // listener returns.
    if (choice === 1) unload.preventDefault();
  });
  // Passed on without its object, so `pageRendered` must not rely on `this`. It runs again after
  // each reload.
  webContents.on('dom-ready', events.pageRendered);
  webContents.setWindowOpenHandler(({ url }) => {
    events.windowRequested(url);
    return { action: 'deny' };
  });
  // Set on the session and not on the window, so it also holds for the splash window, which uses
  // the same default session.
  webContents.session.setPermissionRequestHandler((_page, permission, answer, { requestingUrl }) =>
    answer(events.allowsPermission(permission, requestingUrl)),
  );
  // The handler above answers when a page asks for a permission, this one when its state is merely
  // looked up. It passes an origin instead of a full address, so `allowsPermission` has to cope
  // with both.
  webContents.session.setPermissionCheckHandler((_page, permission, origin) =>
    events.allowsPermission(permission, origin),
  );
  // Document windows that are still open would otherwise keep the application running.
  window.on('closed', () => app.quit());
  return window;
}

export function asMainWindow(window: BrowserWindow): MainWindow {
  return {
    load: (address) => window.loadURL(address),
    reload: () => window.webContents.reload(),
    send: (channel, message) => window.webContents.send(channel, message),
    setZoomFactor: (factor) => window.webContents.setZoomFactor(factor),
    openDeveloperTools: () => window.webContents.openDevTools(),
    isDestroyed: () => window.isDestroyed(),
    isMinimized: () => window.isMinimized(),
    isVisible: () => window.isVisible(),
    isFocused: () => window.isFocused(),
    isAlwaysOnTop: () => window.isAlwaysOnTop(),
    setAlwaysOnTop: (onTop) => window.setAlwaysOnTop(onTop),
    restore: () => window.restore(),
    show: () => window.show(),
    hide: () => window.hide(),
    focus: () => window.focus(),
    moveTop: () => window.moveTop(),
    flashFrame: (flashing) => window.flashFrame(flashing),
    onceFocused: (listener) => window.once('focus', listener),
  };
}

/**
 * `will-navigate` is raised only for navigation that begins in the page, so `loadFile` and
 * `loadURL` still work afterwards. Holding back the title event keeps the window's given title
 * over the document's own.
 */
function pinToItsPage(window: BrowserWindow): void {
  window.webContents.on('will-navigate', (navigation) => navigation.preventDefault());
  window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }));
  window.on('page-title-updated', (change) => change.preventDefault());
}

/**
 * The partition's name has no `persist:` prefix, so its storage stays in memory; document windows
 * share it.
 */
export function openDocumentWindow({ visible, ...frame }: DocumentWindowOptions): DocumentWindow {
  // A session of its own keeps a document away from the app scheme and the pages' storage.
  const documents = session.fromPartition('documents');
  documents.setPermissionRequestHandler((_page, _permission, answer) => answer(false));

  const window = new BrowserWindow({
    ...frame,
    show: visible,
    autoHideMenuBar: true,
    // Without `plugins` the PDF viewer stays blank.
    webPreferences: { ...ISOLATED, plugins: true, session: documents },
  });
  pinToItsPage(window);

  return {
    loadFile: (file) => window.loadFile(file),
    setTitle: (title) => window.setTitle(title),
    print: () =>
      new Promise((resolve) => {
        // Closing the window during printing must settle the promise as well, or the caller might
        // wait for ever. Whichever comes first counts, as a promise ignores later calls of
        // `resolve`.
        window.once('closed', () => resolve({ printed: false, reason: 'cancelled' }));
        window.webContents.print({ silent: false, printBackground: true }, (printed, reason) =>
          resolve(printed ? { printed } : { printed, reason }),
        );
      }),
    renderPdf: () => window.webContents.printToPDF({ pageSize: 'A4', printBackground: true, preferCSSPageSize: true }),
    close: () => destroy(window),
    onClosed: (listener) => window.once('closed', listener),
  };
}

export function openSplashWindow(address: string): { close(): void } {
  const window = new BrowserWindow({
    width: 160,
    height: 160,
    frame: false,
    transparent: true,
    resizable: false,
    skipTaskbar: true,
    webPreferences: ISOLATED,
  });
  pinToItsPage(window);
  // Nobody waits for this load, so a failure is handled here by removing the window. A later
  // `close` then does nothing.
  window.loadURL(address).catch(() => destroy(window));
  return { close: () => destroy(window) };
}

/**
 * `destroy` skips the page's unload handlers, so a document cannot hold its window open. It still
 * raises `closed`, on which the removal of a shown PDF's file depends.
 */
function destroy(window: BrowserWindow): void {
  if (!window.isDestroyed()) window.destroy();
}

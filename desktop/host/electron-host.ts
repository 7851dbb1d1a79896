/*
 * Implements the shell's platform interface on Electron, mostly by forwarding to Electron's
 * modules. Creating the host first does the setup that has to come before Electron is ready, then
 * returns an object whose methods share the main window and the tray through their closure. The
 * main window is remembered when it is created; from then on the sender check compares against it
 * and the save dialog attaches to it.
 */
import path from 'node:path';
import {
  app,
  type BrowserWindow,
  dialog,
  ipcMain,
  type IpcMainEvent,
  type IpcMainInvokeEvent,
  Menu,
  nativeImage,
  net,
  protocol,
  safeStorage,
  screen,
  shell,
  Tray,
} from 'electron';
import { autoUpdater } from 'electron-updater';
import { DESKTOP_APP_SCHEME } from '#contract/app/app-schemes.ts';
import type { DesktopHost, Encryption, InstallerUpdater, Sender } from './desktop-host.ts';
import { asMainWindow, openDocumentWindow, openMainWindow, openSplashWindow } from './electron-windows.ts';

const systemEncryption: Encryption = {
  encrypt: (text) => safeStorage.encryptString(text),
  decrypt: (bytes) => safeStorage.decryptString(bytes),
};

const installerUpdater: InstallerUpdater = {
  // The inner promise is awaited too, so this settles when the download has ended, not when the
  // check has. Without a download it gives undefined.
  checkAndDownload: async () => (await autoUpdater.checkForUpdates())?.downloadPromise,
  onDownloaded: (listener) => autoUpdater.on('update-downloaded', ({ version }) => listener(version)),
  // The arguments are `isSilent` and `isForceRunAfter`.
  quitAndInstall: () => autoUpdater.quitAndInstall(false, true),
};

const setZoomCommands: DesktopHost['setZoomCommands'] = ({ zoomIn, zoomOut, reset }) => {
  // Zooming uses items of its own because Electron's zoom roles would change the page directly,
  // past these callbacks.
  const view: Electron.MenuItemConstructorOptions[] = [
    { role: 'reload' },
    { type: 'separator' },
    { label: 'Zoom In', accelerator: 'CommandOrControl+=', click: zoomIn },
    { label: 'Zoom Out', accelerator: 'CommandOrControl+-', click: zoomOut },
    { label: 'Actual Size', accelerator: 'CommandOrControl+0', click: reset },
    { type: 'separator' },
    { role: 'togglefullscreen' },
  ];
  // This replaces the whole application menu, so the standard menus must be listed again or their
  // items would be lost.
  Menu.setApplicationMenu(
    Menu.buildFromTemplate([
      { role: process.platform === 'darwin' ? 'appMenu' : 'fileMenu' },
      { role: 'editMenu' },
      { label: 'View', submenu: view },
      { role: 'windowMenu' },
    ]),
  );
};

/** Call once, as the main process loads: the scheme cannot be registered after Electron is ready. */
export function createElectronHost(): DesktopHost {
  // This too must run before Electron is ready. It sandboxes every renderer, whatever the options
  // of a single window say.
  app.enableSandbox();
  // Without `standard`, relative addresses and storage would not work in the pages; without
  // `supportFetchAPI`, they could not `fetch` from their own scheme.
  protocol.registerSchemesAsPrivileged([
    {
      scheme: DESKTOP_APP_SCHEME,
      privileges: { standard: true, secure: true, supportFetchAPI: true, stream: true, codeCache: true },
    },
  ]);

  // Unpackaged, the pages lie beside the application's folder: `/x/desktop` gives `/x/web`.
  const installerWebRoot = path.join(app.getAppPath(), app.isPackaged ? 'web' : '../web');
  const quitting = new AbortController();
  app.on('will-quit', () => quitting.abort());
  let mainWindow: BrowserWindow | undefined;
  // Held here because a tray icon vanishes when it is collected.
  let tray: Tray | undefined;

  // A frame that is already gone comes as null and a missing window gives undefined. The strict
  // comparison keeps these two from matching, so neither case counts as the main page.
  // `isDestroyed` is asked first because a destroyed window can no longer be read.
  function senderOf({ senderFrame }: IpcMainEvent | IpcMainInvokeEvent): Sender {
    const mainFrame = mainWindow?.isDestroyed() === false ? mainWindow.webContents.mainFrame : undefined;
    return { address: senderFrame?.url ?? '', isMainPage: senderFrame === mainFrame };
  }

  return {
    isPackaged: app.isPackaged,
    appVersion: app.getVersion(),
    platform: process.platform,
    appOrigin: `${DESKTOP_APP_SCHEME}://-`,
    startArguments: process.argv,
    paths: {
      userData: app.getPath('userData'),
      downloads: app.getPath('downloads'),
      temp: app.getPath('temp'),
      installerWebRoot,
    },

    // Three events end in one callback: the arguments of another copy, an empty list when the
    // application is merely activated, and a list holding just the link.
    takeSingleInstanceLock(onHandOver) {
      app.on('second-instance', (_event, startArguments) => onHandOver(startArguments));
      // macOS never starts a second copy: it sends the running one these events instead.
      app.on('activate', () => onHandOver([]));
      app.on('open-url', (event, link) => {
        event.preventDefault();
        onHandOver([link]);
      });
      return app.requestSingleInstanceLock();
    },
    whenReady: () => app.whenReady(),
    isReady: () => app.isReady(),
    quitting: quitting.signal,
    quit: () => app.quit(),
    // `relaunch` only arranges for a new start once this process has exited, so `quit` has to
    // follow.
    restart() {
      app.relaunch();
      app.quit();
    },
    onUnhandledRejection: (listener) => process.on('unhandledRejection', listener),
    registerLinkScheme: (scheme) => app.setAsDefaultProtocolClient(scheme),

    // Works only once Electron is ready, unlike the registration of the scheme's privileges above.
    serveAppScheme: (answer) => protocol.handle(DESKTOP_APP_SCHEME, answer),
    fetch: (address, init) => net.fetch(address, init),
    handle: (channel, answer) => ipcMain.handle(channel, (event, argument) => answer(senderOf(event), argument)),
    handleSync: (channel, answer) =>
      ipcMain.on(channel, (event, argument) => {
        // The page is blocked until it has an answer, so a failure must give one too.
        try {
          // An operation without a result also answers null, so the page cannot tell that from a
          // failure.
          event.returnValue = answer(senderOf(event), argument) ?? null;
        } catch {
          event.returnValue = null;
        }
      }),

    async createMainWindow(events) {
      mainWindow = openMainWindow(events);
      return asMainWindow(mainWindow);
    },
    createDocumentWindow: async (options) => openDocumentWindow(options),
    createSplashWindow: openSplashWindow,
    createTray(onDoubleClick) {
      const icon = nativeImage.createFromPath(path.join(installerWebRoot, 'assets/pwa-icon-192.png'));
      tray = new Tray(icon.resize({ width: 16, height: 16 }));
      tray.setToolTip('Vexla Business');
      tray.on('double-click', onDoubleClick);
    },
    setZoomCommands,
    primaryDisplay() {
      const { workAreaSize, scaleFactor } = screen.getPrimaryDisplay();
      return { workAreaWidth: workAreaSize.width, scaleFactor };
    },

    showMessageBox: async (box) => (await dialog.showMessageBox({ type: 'info', ...box })).response,
    showErrorBox: (title, message) => dialog.showErrorBox(title, message),
    // Attached to the main window where there is one, so the dialog blocks it; before that it
    // stands alone.
    async chooseSavePath(options) {
      const choice = await (mainWindow ? dialog.showSaveDialog(mainWindow, options) : dialog.showSaveDialog(options));
      return choice.canceled ? undefined : choice.filePath;
    },
    openExternal: (address) => shell.openExternal(address),
    openPath: (file) => shell.openPath(file),

    // Asked at each call, since the answer can be false until Electron is ready.
    encryption: () => (safeStorage.isEncryptionAvailable() ? systemEncryption : undefined),
    installerUpdater,
  };
}

/*
 * Lets the desktop shell run in tests on Playwright's Chromium by implementing its host interface
 * without a native desktop. `createChromiumHost` stands for one start: channel answers, window
 * state and the quit signal belong to it. `System` is passed in and shared between starts, so it
 * carries the instance lock and the record of what was opened, printed or saved. Calls from a page
 * reach the registered answers by two routes, an exposed binding for asynchronous calls and a POST
 * to `/__host` for synchronous ones.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import type { BrowserContext, Page } from '@playwright/test';
import type { DesktopHost, Encryption, SaveDialog, Sender } from '#desktop/host/desktop-host.ts';
import { bundleClassicScript } from '#tooling/build/classic-scripts.ts';
import { driveDocumentWindow, driveMainWindow, type WindowState } from './chromium-windows.ts';

type Answer = (sender: Sender, argument: unknown) => unknown;

/** The operating system as the shell meets it: what outlives a start, and what was asked of it. */
export interface System {
  appOrigin: string;
  paths: DesktopHost['paths'];
  openBrowser(): Promise<BrowserContext>;
  /** Set by the copy that holds the single-instance lock. */
  handOver?: (startArguments: string[]) => void;
  answerAppScheme?: (request: Request) => Promise<Response>;
  saveDialogs: SaveDialog[];
  cancelsSaving: boolean;
  opened: string[];
  printed: Buffer[];
  windowTitles: string[];
}

/**
 * Drawn once per process, so that text encrypted by one start can be decrypted by the next.
 */
const secret = { key: randomBytes(32), start: randomBytes(16) };

const encryption: Encryption = {
  encrypt: (text) =>
    Buffer.concat([Buffer.from('v1'), createCipheriv('aes-256-ctr', secret.key, secret.start).update(text)]),
  // Skips the two bytes of the `v1` prefix. CTR is a stream mode, so `update` already returns the
  // whole text and no `final` call is needed.
  decrypt: (bytes) => createDecipheriv('aes-256-ctr', secret.key, secret.start).update(bytes.subarray(2)).toString(),
};

/**
 * Holds the promise, not the text, so the script is bundled once and later windows await the same
 * result.
 */
let pageStartScript: Promise<string> | undefined;

/** One start of the application, with real Chromium for its windows. */
export function createChromiumHost(system: System, startArguments: string[]) {
  const quitting = new AbortController();
  const answers = new Map<string, Answer>();
  const window: WindowState = {
    visible: false,
    minimized: false,
    focused: false,
    onTop: false,
    flashing: false,
    zoom: 1,
  };
  const run: { browser?: BrowserContext; page?: Page; askedToRestart?: boolean; doubleClickTray?: () => void } = {};

  const ask = (channel: string, sender: Sender, argument: unknown) => answers.get(channel)?.(sender, argument);

  async function openPage(): Promise<Page> {
    run.browser ??= await system.openBrowser();
    // The main window takes the page the browser opened with, if there is one. Once `run.page` is
    // set, further windows get new pages.
    return run.page ? run.browser.newPage() : (run.browser.pages()[0] ?? run.browser.newPage());
  }

  const host: DesktopHost = {
    isPackaged: true,
    appVersion: '1.0.0',
    platform: 'win32',
    appOrigin: system.appOrigin,
    startArguments,
    paths: system.paths,

    takeSingleInstanceLock(onHandOver) {
      // The order matters: a present holder receives the arguments before a free lock is taken. A
      // first start finds no holder, stores its own callback and gets true; a second start calls
      // the first one's callback and gets false.
      system.handOver?.(startArguments);
      system.handOver ??= onHandOver;
      return system.handOver === onHandOver;
    },
    whenReady: async () => {},
    isReady: () => true,
    quitting: quitting.signal,
    quit: () => quitting.abort(),
    restart: () => void (run.askedToRestart = true),
    onUnhandledRejection() {},
    registerLinkScheme() {},

    serveAppScheme(answer) {
      system.answerAppScheme = async (request) => {
        if (!request.url.endsWith('/__host')) return answer(request);
        const { channel, argument, address } = await request.json();
        // The answer is not awaited, so a handler reached this way must return its value directly.
        // `undefined` has no JSON form and is sent as null.
        return Response.json(ask(channel, { address, isMainPage: true }, argument) ?? null);
      };
    },
    fetch,
    handle: (channel, answer) => answers.set(channel, answer),
    handleSync: (channel, answer) => answers.set(channel, answer),

    async createMainWindow(events) {
      const page = await openPage();
      run.page = page;
      // The binding and the start script are installed before the window is handed over, so both
      // are in place when the shell first loads an address.
      await page.exposeBinding('hostInvoke', ({ frame }, channel: string, argument: unknown) =>
        ask(channel, { address: frame.url(), isMainPage: frame === page.mainFrame() }, argument),
      );
      pageStartScript ??= bundleClassicScript('e2e/desktop/host/chromium-page-start.ts', {});
      await page.addInitScript(await pageStartScript);
      return driveMainWindow(page, events, window);
    },
    createDocumentWindow: async () =>
      driveDocumentWindow(await openPage(), system.printed, (title) => system.windowTitles.push(title)),
    createSplashWindow: () => ({ close() {} }),
    createTray: (onDoubleClick) => void (run.doubleClickTray = onDoubleClick),
    setZoomCommands() {},
    primaryDisplay: () => ({ scaleFactor: 1.5, workAreaWidth: 1280 }),

    showMessageBox: async ({ cancelId }) => cancelId,
    showErrorBox(_title, message) {
      // Throwing turns an error box, which nobody could close here, into a failure of the code
      // that showed it.
      throw new Error(message);
    },
    async chooseSavePath(dialog) {
      // Recorded before the choice, so a cancelled dialog is listed too.
      system.saveDialogs.push(dialog);
      return system.cancelsSaving ? undefined : dialog.defaultPath;
    },
    openExternal: async (address) => void system.opened.push(address),
    async openPath(file) {
      system.opened.push(file);
      return '';
    },

    encryption: () => encryption,
    installerUpdater: { checkAndDownload: async () => {}, onDownloaded() {}, quitAndInstall() {} },
  };

  return { host, window, run };
}

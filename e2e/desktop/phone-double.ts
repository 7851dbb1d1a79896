/*
 * Makes a browser page believe it runs inside the Android shell by installing plugin doubles
 * before its own scripts. Tests push native events in through `phone.emit` and read the recorded
 * bundle and install requests from `phone.calls`. The init script runs again at each page load, so
 * listeners and calls start empty there, while session storage keeps its values.
 */
import type { Page } from '@playwright/test';
import type { PhonePlugins } from '#core/surface/phone-plugins.ts';

declare global {
  var phone: { calls: string[]; emit(event: string, payload: object): void };
}

/** Puts the page in a stand-in for the Android shell. Its keychain is the tab's session storage. */
export async function runInPhoneShell(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const events = new EventTarget();
    const calls: string[] = [];
    // Plugin listeners expect the bare payload, so it is taken out of the event's `detail`.
    const addListener = (name: string, listener: (payload: never) => void) =>
      events.addEventListener(name, (event) => Reflect.apply(listener, null, [Reflect.get(event, 'detail')]));

    const plugins: PhonePlugins = {
      Preferences: {
        get: async ({ key }) => ({ value: sessionStorage.getItem(key) }),
        set: async ({ key, value }) => sessionStorage.setItem(key, value),
        remove: async ({ key }) => sessionStorage.removeItem(key),
        clear: async () => sessionStorage.clear(),
      },
      Network: { addListener },
      App: { addListener, getInfo: async () => ({ id: 'tz.vexla.business', version: '1.0.0' }) },
      VexlaSmsOtp: {
        addListener,
        getAppHash: async () => ({ appHash: 'FA+9qCX9VSu' }),
        startSmsRetriever: async () => ({ started: true }),
      },
      BundleUpdater: {
        current: async () => ({ bundle: { version: 'active' } }),
        // One bundle is ready for use and one has failed, so a test can tell reuse from a new
        // download.
        list: async () => ({
          bundles: [
            { id: 'earlier', version: 'downloaded', status: 'pending' },
            { id: 'broken', version: 'failed', status: 'error' },
          ],
        }),
        download: async () => ({ id: 'fresh' }),
        next: async ({ id }) => calls.push(`next ${id}`),
      },
      VexlaAppUpdate: {
        addListener,
        // Never settles, so the installation stays in progress once it is recorded.
        downloadAndInstall: ({ url }) => new Promise(() => calls.push(`install ${url}`)),
      },
    };
    globalThis.VexlaShellRuntime = { getPlatform: () => 'android', isNativePlatform: () => true, plugins };
    globalThis.phone = { calls, emit: (name, detail) => events.dispatchEvent(new CustomEvent(name, { detail })) };
  });
}

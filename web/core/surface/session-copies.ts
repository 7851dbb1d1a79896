import { desktopBridge, phonePlugins } from './surface.ts';

/**
 * Carries the stored session into the desktop's vault or the phone's keychain. Call it after every
 * save, refresh and sign-out, and wait for it before leaving the page: a copy that still holds an
 * ended session would bring it back at the next start. Never rejects.
 */
export async function syncSessionCopies(): Promise<void> {
  try {
    desktopBridge().syncAuthVault?.();
    if (phonePlugins().Preferences) await (await import('./keychain.ts')).persistAuthToKeychain();
  } catch (error) {
    console.warn('[vexla-capacitor] session copy failed', error);
  }
}

/**
 * Puts a phone's kept session back into an emptied local storage, and answers whether it did.
 * The desktop shell has done so before any script of the page runs. Never rejects.
 */
export async function restoreSessionCopy(): Promise<boolean> {
  if (!phonePlugins().Preferences) return false;
  try {
    return await (await import('./keychain.ts')).restoreAuthFromKeychain();
  } catch (error) {
    console.warn('[vexla-capacitor] session restore failed', error);
    return false;
  }
}

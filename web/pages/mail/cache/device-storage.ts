export const DEVICE_MAIL_DB = 'vexla-mail';
export const INBOX_SNAPSHOT_KEY = 'vexla_mail_inbox_v1';

/** Removes every letter from this device. It needs none of the client's code, which may not have loaded. */
export function eraseDeviceMail(): void {
  for (const erase of [
    () => sessionStorage.removeItem(INBOX_SNAPSHOT_KEY),
    () => indexedDB.deleteDatabase(DEVICE_MAIL_DB),
  ]) {
    try {
      erase();
    } catch {
      // Storage that is blocked holds nothing.
    }
  }
}

export const DEVICE_MAIL_DB = 'vexla-mail';
export const INBOX_SNAPSHOT_KEY = 'vexla_mail_inbox_v1';
export const ALERT_CURSORS_KEY = 'vexla_mail_alert_cursors_v1';
export const USED_MAILBOXES_KEY = 'vexla_mail_used_v1';

/** Removes every letter and address from this device. It needs none of the client's code, which may not have loaded. */
export function eraseDeviceMail(): void {
  for (const erase of [
    () => sessionStorage.removeItem(INBOX_SNAPSHOT_KEY),
    () => localStorage.removeItem(ALERT_CURSORS_KEY),
    () => localStorage.removeItem(USED_MAILBOXES_KEY),
    () => indexedDB.deleteDatabase(DEVICE_MAIL_DB),
  ]) {
    try {
      erase();
    } catch {
      // Storage that is blocked holds nothing.
    }
  }
}

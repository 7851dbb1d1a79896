import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { dropFromAddress } from '../links/deep-link.ts';
import { notGranted } from '../links/refused-access.ts';
import { setupWizardSlot } from '../slots.ts';

/** Google's sign-in returns to whichever page it was started from, with its outcome in the query. */
export function handleBackupOAuthReturn(search: string): void {
  const query = new URLSearchParams(search);
  const error = query.get('drive_error');
  if (query.get('drive_connected') === '1') {
    toast(lang('Google Drive connected.', 'Google Drive imeunganishwa.'));
    dropFromAddress('drive_connected', 'email');
    setupWizardSlot.peek()?.refreshCompletion();
  } else if (error !== null) {
    toast(`Google Drive: ${error === 'access_denied' ? notGranted() : error}`, 'error');
    dropFromAddress('drive_error');
  }
}

/*
 * Shows a mailbox password in a sheet, or leads to the password sheet when it cannot be shown. One
 * path answers a person's request and reports errors; the other follows a password set by the
 * server and stays silent on failure. Both ask the same endpoint and show the password only when
 * the outcome is 'shown'.
 */
import { Copy } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { copyText } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { PasswordField } from '#ui/form/text-field.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { hasOpenSheet, openSheet } from '../frame/sheets.ts';
import { setError } from '../session/banner.ts';
import { mailCall } from '../session/mail-call.ts';
import { selectedServiceId, serviceIdForMailbox } from './mailboxes.ts';
import { openPasswordSheet } from './password-sheet.tsx';
import { seatFor } from './seats.ts';

export const viewPasswordLabel = () => lang('View password', 'Ona nenosiri');

/**
 * The mailbox's own service goes first; the selected one is sent only when no service is found for
 * the address.
 */
const requestPassword = (email: string) =>
  mailCall('POST /mail/mailboxes/password/reveal', {
    body: { email, whmcsServiceId: serviceIdForMailbox(email) ?? selectedServiceId.value },
  });

/** The password lives only in this sheet. */
function showPassword(email: string, password = ''): Promise<void> {
  const footer = (
    <>
      <CancelButton>{WORDS.close()}</CancelButton>
      <Button id="copyRevealPw" variant="primary" icon={Copy} onClick={() => copyText(password)}>
        {lang('Copy', 'Nakili')}
      </Button>
    </>
  );
  return openSheet(() => (
    <Dialog size="small" title={viewPasswordLabel()} description={email} footer={footer}>
      <PasswordField
        id="revealPwValue"
        label={lang('Password', 'Nenosiri')}
        autoComplete="off"
        value={password}
        readOnly
      />
    </Dialog>
  ));
}

export async function revealPassword(email: string): Promise<void> {
  const mayReveal = seatFor(email)?.revealAction !== 'connect_or_reset';
  // A seat marked 'connect_or_reset' makes this false without a request, and the code below then
  // goes straight to the password sheet. An unknown seat still asks the server. Undefined ends the
  // matter with neither a sheet nor an error.
  const result = mayReveal && (await forDialog(requestPassword(email)));
  if (result === undefined) return;
  if (result && !result.ok) setError(result);
  else if (result && result.data.outcome === 'shown') void showPassword(email, result.data.password);
  else void openPasswordSheet({ email, mode: 'existing', neverSaved: true });
}

/** Shows a password that the server has set itself. The inbox opens without it, so a failure is passed over. */
export async function revealSeededPassword(email: string): Promise<void> {
  // This runs unprompted, so it gives way to a sheet that is already open.
  if (!email || hasOpenSheet()) return;
  const result = await requestPassword(email);
  if (result.ok && result.data.outcome === 'shown') await showPassword(email, result.data.password);
}

/*
 * Handles a borrower's way into the portal from the staff side: setting a password, opening the
 * portal as the client, and copying the registration link. The three actions are independent, and
 * each reports its failures as text to the user.
 */
import { type Client, clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { PORTAL_ADDRESS } from '#contract/microfinance/portal/borrower-portal.ts';
import { lang } from '#core/language.ts';
import { failureText, withQuery } from '#core/requests/request.ts';
import { shortPasswordProblem } from '#features/microfinance/borrower/password-rule.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PasswordField } from '#ui/form/text-field.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { errorAndReason, lendingData, serverReason } from '../lending-data.ts';

export function setClientPortalPassword(client: Client) {
  return openFormDialog({
    title: lang('Portal password', 'Nenosiri la portal'),
    description: lang(
      `${clientDisplayName(client)} signs in with ${client.phoneNumber} and this password.`,
      `${clientDisplayName(client)} ataingia kwa ${client.phoneNumber} na nenosiri hili.`,
    ),
    size: 'small',
    initial: { password: '' },
    // The check gives its problem under the field's name, so the message belongs to the password
    // input.
    validate: ({ password }) => ({ password: shortPasswordProblem(password) }),
    submit: ({ password }) =>
      lendingData.call('POST /mf/client-portal/set-password', { body: { clientId: client.clientId, password } }),
    success: lang('Portal password set!', 'Nenosiri limewekwa!'),
    failure: errorAndReason(),
    body: ({ fields }) => (
      <PasswordField id="portal-pw" label={lang('New password', 'Nenosiri jipya')} field={fields.password} required />
    ),
  });
}

/**
 * The server answers with a token, which is added to the portal's address as a query parameter
 * before the page is opened. A failed request ends in a toast and opens nothing.
 */
export async function impersonateClient({ clientId }: Client): Promise<void> {
  const result = await lendingData.call('POST /mf/client-portal/impersonate', { body: { clientId } });
  if (!result.ok) return toast(failureText(result, errorAndReason()), 'error');
  if (result.data.token) openAnsweredPage(withQuery(PORTAL_ADDRESS, { token: result.data.token }));
}

export async function copyClientRegistrationLink(): Promise<void> {
  const result = await lendingData.call('GET /mf/client-portal/signup-link');
  // Shared by both failures below, so it ends in a colon and a space: a refused request adds the
  // server's reason, an answer without an address adds `missing_link`.
  const opening = lang('Could not copy link: ', 'Imeshindikana kunakili kiungo: ');
  if (!result.ok) return toast(failureText(result, serverReason(opening)), 'error');
  const { url } = result.data;
  if (!url) return toast(`${opening}missing_link`, 'error');
  if (await writeClipboard(url))
    return toast(lang('Client registration link copied.', 'Kiungo cha usajili kimenakiliwa.'));
  // Reached when the clipboard could not be written. The prompt shows the link for copying by
  // hand, and awaiting it keeps the last message back until the prompt is closed.
  await vxPrompt(lang('Copy this client registration link:', 'Nakili kiungo hiki cha usajili:'), url);
  toast(lang('Registration link ready to copy.', 'Kiungo kiko tayari kunakiliwa.'));
}

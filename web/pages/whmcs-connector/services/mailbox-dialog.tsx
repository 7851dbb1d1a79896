/*
 * Lists the mailboxes of a hosting service, sets a new password for one of them and then offers to
 * send it to the customer. Control passes through three dialogs: the list, the password form and
 * the message form. The Account given at the start goes along to each, supplying the service for
 * the reset and the client and phone for the message. The second dialog hands its submitted values
 * to the third, which is how the new password reaches the message.
 */
import type { HostingMailbox, HostingService } from '#contract/hosting/records.ts';
import { dotted } from '#core/dotted.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { sendText } from '#documents/mail/person-messages.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { Button } from '#ui/actions/button.tsx';
import { writeClipboard } from '#ui/actions/copy-text.ts';
import { WORDS } from '#ui/common-words.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { tell, warn } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';
import { characterCount, NewPasswordField, passwordProblem } from '../frame/fields.tsx';
import { generatePassword, serviceIdOf, serviceName } from '../frame/rules.ts';
import { buildMailboxResetMessage, loginDetails, type MailboxReset } from './reset-message.ts';

/**
 * What the dialogs need to know of the customer. Without a phone the message form opens with an
 * empty number, to be filled in by hand.
 */
interface Account {
  service: HostingService;
  clientId: string;
  phone?: string;
}

type Channel = 'sms' | 'whatsapp' | 'email';

/**
 * Reports both outcomes, because the clipboard can refuse. In that case the password is still on
 * screen to be copied by hand.
 */
async function copy(text: string, done: string) {
  if (await writeClipboard(text)) tell(done);
  else
    warn(
      lang(
        'Could not copy — select the password and copy it by hand.',
        'Imeshindwa kunakili — nakili nenosiri kwa mkono.',
      ),
    );
}

function offerMessage({ clientId, phone = '' }: Account, reset: MailboxReset) {
  // Ticked at the start; email is offered too, but has to be chosen.
  const channels: Channel[] = ['sms', 'whatsapp'];
  // Email goes to the client's id and ignores the number typed in the form, while the other two
  // channels send to that number.
  const send = (channel: Channel, to: string, text: string): Promise<Result> =>
    channel === 'email'
      ? connector.call('POST /whmcs-connector/clients/:clientId/email', {
          params: { clientId },
          body: { subject: 'Email password reset', text },
        })
      : sendText(channel, to, text, 'hosting-mailbox-reset');

  // By the time this opens the password is already changed, so closing it without sending undoes
  // nothing. The phone is cut down to digits and plus signs: "+12 (3) 45-6" becomes "+123456".
  return openFormDialog({
    title: lang('Send the new login', 'Tuma taarifa mpya za kuingia'),
    description: lang(`The password of ${reset.email} is changed.`, `Nenosiri la ${reset.email} limebadilishwa.`),
    columns: 1,
    submitLabel: WORDS.send(),
    initial: { to: phone.replaceAll(/[^\d+]/g, ''), text: buildMailboxResetMessage(reset), channels },
    // The copy buttons use the reset itself and not the message text, so edits to the message do
    // not change what they copy. The phone is required as long as a channel other than email is
    // ticked, so a message by email alone can go without one.
    body: ({ fields }) => (
      <>
        <Row>
          <Button
            size="small"
            onClick={() => copy(reset.newPassword, lang('Password copied.', 'Nenosiri limenakiliwa.'))}
          >
            {lang('Copy password', 'Nakili nenosiri')}
          </Button>
          <Button
            size="small"
            onClick={() => copy(loginDetails(reset), lang('Login details copied.', 'Taarifa za kuingia zimenakiliwa.'))}
          >
            {lang('Copy login details', 'Nakili taarifa za kuingia')}
          </Button>
        </Row>
        <TextField
          field={fields.to}
          label={WORDS.phone()}
          type="tel"
          required={fields.channels.value.some((channel) => channel !== 'email')}
        />
        <TextAreaField
          field={fields.text}
          label={lang('Message', 'Ujumbe')}
          rows={9}
          required
          hint={characterCount(fields.text.value)}
        />
        <CheckboxGroupField
          field={fields.channels}
          label={lang('Send by', 'Tuma kwa')}
          layout="row"
          options={[
            { value: 'sms', label: 'SMS' },
            { value: 'whatsapp', label: 'WhatsApp' },
            { value: 'email', label: WORDS.email() },
          ]}
        />
      </>
    ),
    async submit({ to, text, channels: ticked }) {
      // Stays as it is when nothing is ticked, since the loop then never runs, and is returned as
      // the reason for not sending.
      let outcome: Result | string = lang('Tick at least one way to send it.', 'Chagua angalau njia moja ya kutuma.');
      // Sends in turn and stops at the first failure, whose wording names the channel. With three
      // ticked and the second failing, the first message has gone out and the third is not tried.
      for (const channel of ticked) {
        outcome = await worded(send(channel, to, text), lang(`Not sent by ${channel}`, `Haikutumwa kwa ${channel}`));
        if (!outcome.ok) break;
      }
      // The last outcome speaks for all of them, because the loop goes on only after a success.
      return outcome;
    },
    success: lang('Message sent.', 'Ujumbe umetumwa.'),
  });
}

/**
 * Sets a new password for one mailbox. One is generated when the form opens and can be changed
 * before it is saved.
 */
function pickMailboxForReset(account: Account, email: string) {
  return openFormDialog({
    title: lang('Reset password', 'Badilisha nenosiri'),
    description: email,
    size: 'small',
    submitLabel: lang('Set password', 'Weka nenosiri'),
    initial: { email, newPassword: generatePassword() },
    // Checks typed and generated passwords alike before the request is made.
    validate: ({ newPassword }) => passwordProblem(newPassword),
    body: ({ fields }) => (
      <NewPasswordField field={fields.newPassword} label={lang('New password', 'Nenosiri jipya')} />
    ),
    // The form's values are the request body as they stand, so a field added to the form would be
    // sent as well.
    submit: (body) =>
      worded(
        connector.call('POST /whmcs-connector/services/:serviceId/mailboxes/password', {
          params: { serviceId: serviceIdOf(account.service) },
          body,
        }),
      ),
    // Runs only after a successful save. It passes on the submitted values and not the reply, so
    // the message holds the password that was just set.
    onSaved: (_saved, reset) => void offerMessage(account, reset),
  });
}

/**
 * A quota that is missing or 0 leaves out the "of" part, so the line reads as plain usage; a
 * missing usage counts as 0.
 */
function usageOf({ diskUsed = 0, diskQuota }: HostingMailbox): string {
  const quota = diskQuota ? ` ${lang('of', 'kati ya')} ${formatFileSize(diskQuota)}` : '';
  return `${formatFileSize(diskUsed)}${quota} ${lang('used', 'zimetumika')}`;
}

function MailboxDialog(account: Account) {
  const { service, clientId } = account;
  // The service picks the mailboxes through the path, and the client's id goes along in the query.
  const mailboxes = connector.useList('GET /whmcs-connector/services/:serviceId/mailboxes', 'mailboxes?', {
    params: { serviceId: serviceIdOf(service) },
    query: { whmcsClientId: clientId },
  });
  // An empty domain falls back to the service's name, and the cPanel part is given only when there
  // is a username.
  const owner = dotted(service.domain || serviceName(service), service.username && `cPanel ${service.username}`);
  return (
    <Dialog
      title={lang('Mailboxes', 'Masanduku ya barua')}
      description={`${owner} — ${lang('pick a mailbox to set a new password.', 'chagua sanduku la kuwekea nenosiri jipya.')}`}
    >
      <Loaded
        resource={mailboxes}
        failed={lang('Could not load email accounts', 'Imeshindwa kupakia masanduku ya barua')}
      >
        {(list) =>
          list.length === 0 ? (
            lang('No email accounts on this hosting yet.', 'Bado hakuna masanduku ya barua.')
          ) : (
            <ItemList>
              {list.map((mailbox) => (
                <Item
                  key={mailbox.email}
                  title={mailbox.email}
                  detail={usageOf(mailbox)}
                  trailing={
                    <Button size="small" onClick={() => void pickMailboxForReset(account, mailbox.email)}>
                      {lang('Reset password', 'Badilisha nenosiri')}
                    </Button>
                  }
                />
              ))}
            </ItemList>
          )
        }
      </Loaded>
    </Dialog>
  );
}

/**
 * Passes the whole account on, as the reset and the message need more of it than the list does.
 */
export const openMailboxModal = (account: Account) => openDialog(() => <MailboxDialog {...account} />);

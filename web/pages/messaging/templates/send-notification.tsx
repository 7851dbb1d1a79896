/*
 * Opens a dialog that sends one notification from a template to one phone number or email address.
 * The chosen key leads to the template's body, and the placeholders in that body decide which
 * further fields the form shows. The same typed values feed the live preview and, once submitted,
 * the request made by send.
 */
import type { Channel } from '#contract/documents/sending.ts';
import { extractTemplateVars, fillTemplate } from '#contract/messaging/templates.ts';
import { normalizePhone } from '#contract/phone-number.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { actingUserId, companyName } from '#core/session/session-store.ts';
import { failedWith, messagingData } from '#features/messaging-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { createMessageSave } from '#ui/form/message-save.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { channelNames, templateName } from './template-dialog.tsx';
import { notificationTemplates, templateKey } from './templates.ts';

interface Values {
  key: string;
  channel: Channel;
  phone: string;
  email: string;
  /**
   * Keyed by placeholder name. Values stay here when another template is picked, so a name that
   * both templates use keeps its text.
   */
  variables: Record<string, string>;
}

/**
 * Gives an empty string while the templates are not loaded or the key matches none, which leaves
 * the form with no variable fields and no preview.
 */
const bodyOf = (key: string) =>
  notificationTemplates.data?.find((template) => templateKey(template) === key)?.body ?? '';
/**
 * Puts a space before each capital and lowers the case, so 'customerName' is passed to inWords as
 * 'customer name'.
 */
const variableLabel = (name: string) => inWords(name.replaceAll(/(?=[A-Z])/g, ' ').toLowerCase());

/**
 * Variables are rebuilt from the placeholders in the chosen body, so values left over from another
 * template are not sent. If the body uses only 'name', a stored 'amount' is dropped; a placeholder
 * without a value goes out as an empty string.
 */
function send({ key, channel, phone, email, variables }: Values) {
  const isMail = channel === 'email';
  return messagingData.call('POST /notifications/send', {
    body: {
      templateKey: key,
      channel,
      recipientPhone: isMail ? '' : normalizePhone(phone),
      recipientEmail: isMail ? email.trim() : undefined,
      variables: Object.fromEntries(
        extractTemplateVars(bodyOf(key)).map((name) => [name, variables[name]?.trim() ?? '']),
      ),
      requestedByUserId: actingUserId(),
    },
  });
}

/**
 * The two recipient fields have different keys, so switching the channel mounts a new input and
 * does not reuse the old one. Each variable edit copies the whole record and replaces one name,
 * keeping the other values.
 */
function NotificationFields(form: FormState<Values>) {
  const { fields } = form;
  const { key, channel, variables } = form.values;
  const body = bodyOf(key);
  return (
    <>
      <Loaded resource={notificationTemplates}>
        {(templates) => (
          <SelectField
            wide
            required
            field={fields.key}
            label={lang('Template', 'Kiolezo')}
            options={templates.map((template) => ({
              value: templateKey(template),
              label: templateName(template),
            }))}
          />
        )}
      </Loaded>
      <SelectField field={fields.channel} label={lang('Channel', 'Njia')} options={channelNames.options()} />
      {channel === 'email' ? (
        <TextField key="email" required type="email" field={fields.email} label={WORDS.email()} />
      ) : (
        <TextField key="phone" required type="tel" field={fields.phone} label={WORDS.phone()} />
      )}
      {extractTemplateVars(body).map((name) => (
        <TextField
          key={name}
          required
          label={variableLabel(name)}
          value={variables[name] ?? ''}
          onChange={(value) => form.set({ variables: { ...variables, [name]: value } })}
        />
      ))}
      {body && <p class="message-preview">{fillTemplate(body, variables)}</p>}
    </>
  );
}

/**
 * The company name is filled in from the start, so a template that uses companyName opens with
 * that field already completed and still editable.
 */
export function openSendNotification() {
  return openFormDialog<Values, unknown>({
    title: lang('Send notification', 'Tuma taarifa'),
    submitLabel: WORDS.send(),
    initial: { key: '', channel: 'sms', phone: '', email: '', variables: { companyName: companyName() } },
    // The key property is false once a template is chosen, which stands for no error.
    validate: ({ key }) => ({ key: !key && lang('Choose a template', 'Chagua kiolezo') }),
    submit: createMessageSave(send),
    success: lang('Notification sent', 'Taarifa imetumwa'),
    failure: failedWith(),
    body: NotificationFields,
  });
}

/*
 * Composes and sends a single WhatsApp message through two dialogs: one where number, mode and
 * template are chosen, and one that tests a template given by the caller. Both keep their values
 * in the same Message shape, check it with problemWith and post it through send. What send returns
 * tells the outcome: a string is the failure to show, anything else is success.
 */
import { describeTemplate, needsMedia, type TemplateShape } from '#contract/social-media/whatsapp-template.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure } from '#core/requests/request.ts';
import { blankKey, blanksOf, type BlankValues, filledComponents } from '#features/whatsapp/composer/template-blanks.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { createMessageSave } from '#ui/form/message-save.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { rebuildInbox } from '../inbox/inbox-store.ts';
import { confirmedBy, connections, socialData } from '../social-data.ts';
import { failedTo, lineOrFirst, lines, useLineTemplates } from './lines.ts';
import '#features/message-preview.css';

const INBOX_AFTER_MS = 1200;

/**
 * One shape serves both modes: text counts in text mode, while template, link and blanks count in
 * template mode. Values of the mode not in use may stay filled in, since checking and sending
 * ignore them.
 */
interface Message {
  from: string;
  to: string;
  mode: string;
  text: string;
  template: TemplateShape | null;
  link: string;
  /**
   * Typed values, keyed by blankKey.
   */
  blanks: BlankValues;
}

const BLANK_MESSAGE: Message = { from: '', to: '', mode: 'text', text: '', template: null, link: '', blanks: {} };

/**
 * Strips the plus sign, spaces and dashes: “+255 712-345 678” becomes 255712345678. It adds no
 * country code, so 0712 345 678 just becomes 0712345678.
 */
const digitsOf = (typed: string) => typed.replaceAll(/\D/g, '');

/**
 * Returns the first problem found, or false when the message can go. The order matters, because
 * later checks rely on earlier ones: the template must exist before its header and blanks are
 * examined.
 */
function problemWith({ from, to, mode, text, template, link, blanks }: Message): string | false {
  if (!from) return lang('Select a number first', 'Chagua namba kwanza');
  if (!digitsOf(to))
    return lang(
      'Enter the recipient number (with country code)',
      'Andika namba ya mpokeaji (pamoja na msimbo wa nchi)',
    );
  // Text mode ends here, so a half-filled template left from the other mode cannot block the
  // message.
  if (mode === 'text') return !text.trim() && lang('Type a message', 'Andika ujumbe');
  if (!template) return lang('Choose a template…', 'Chagua kiolezo…');
  if (needsMedia(template.headerFormat) && !link.trim())
    return lang('Add the header media URL', 'Weka kiungo cha faili la kichwa');
  // A value of spaces counts as missing. Blanks are looked up by the same blankKey that Variables
  // stores them under, so the two must stay in step.
  const empty = blanksOf(template).find((blank) => !blanks[blankKey(blank)]?.trim());
  if (empty?.kind === 'header') return lang('Fill every header variable', 'Jaza kila nafasi ya kichwa');
  return !!empty && lang('Fill every body variable', 'Jaza kila nafasi ya ujumbe');
}

async function send({ from, to, mode, text, template, link, blanks }: Message) {
  // problemWith has already refused template mode without a template; testing for it again narrows
  // the type. The link is handed on only if the header needs media, so a leftover one is not sent.
  const content =
    mode === 'template' && template
      ? ({
          type: 'template',
          templateName: template.name,
          templateLanguage: template.language,
          templateComponents: filledComponents(
            template,
            blanks,
            needsMedia(template.headerFormat) ? { url: link.trim(), filename: '' } : null,
          ),
        } as const)
      : ({ type: 'text', text: text.trim() } as const);
  const body = { to: digitsOf(to), phoneNumberId: from, ...content };
  const result = await confirmedBy('success', socialData.call('POST /social-media/whatsapp/send', { body }));
  if (result.ok) return result;
  const { code } = result.data;
  // A network failure carries no answer from the server, hence no code. The type check keeps
  // anything but text or a number out of the message.
  const hasCode = !isNetworkFailure(result) && (typeof code === 'string' || typeof code === 'number');
  // A code of 12 ends the failure text with “ [12]”.
  return failureText(result, failedTo(lang('could not send', 'haikutumwa'))) + (hasCode ? ` [${code}]` : '');
}

/**
 * Draws an input for each blank of the template, plus the media link if its header needs one. Each
 * keystroke replaces the whole blanks object, because a signal notices a new reference and not a
 * change inside the old one.
 */
function Variables({ template, fields: { blanks, link } }: { template: TemplateShape; fields: Fields<Message> }) {
  const kind = template.headerFormat.toLowerCase();
  const wanted = blanksOf(template);
  // Header and body blanks are labelled by part and number, such as “Body {{2}}”; a blank of
  // another kind brings its own label.
  const parts = new Map([
    ['header', lang('Header', 'Kichwa')],
    ['body', lang('Body', 'Ujumbe')],
  ]);
  return (
    <>
      <div class="message-preview">{template.bodyText}</div>
      {needsMedia(template.headerFormat) && (
        <TextField
          type="url"
          field={link}
          label={lang(`Header ${kind} URL`, 'Kiungo cha faili la kichwa')}
          placeholder={lang(`A public link to the ${kind}`, 'Kiungo cha wazi')}
        />
      )}
      {wanted.map((blank) => (
        <TextField
          key={blankKey(blank)}
          label={parts.has(blank.kind) ? `${parts.get(blank.kind)} {{${blank.number}}}` : blank.label}
          placeholder={
            parts.has(blank.kind) ? lang(`value for {{${blank.number}}}`, `thamani ya {{${blank.number}}}`) : undefined
          }
          value={blanks.value[blankKey(blank)] ?? ''}
          onChange={(typed) => (blanks.value = { ...blanks.value, [blankKey(blank)]: typed })}
        />
      ))}
      {wanted.length === 0 && !needsMedia(template.headerFormat) && (
        <p class="muted">
          {lang(
            'This template has no variables — it will send as-is.',
            'Kiolezo hiki hakina nafasi za kujaza — kitatumwa kilivyo.',
          )}
        </p>
      )}
    </>
  );
}

/**
 * Name and language together, as one name may exist in several languages. The title doubles as the
 * option value, so choose can find the template by it.
 */
const titleOf = ({ name, language }: TemplateShape) => `${name} (${language})`;

function TemplateChoice({ fields }: { fields: Fields<Message> }) {
  const chosen = fields.template.value;
  // Shown as the placeholder when nothing can be chosen: either no number is set yet, or the
  // number has no approved template.
  const noneApproved = fields.from.value
    ? lang('No approved templates on this number', 'Namba hii haina violezo vilivyoidhinishwa')
    : lang('Select a number first', 'Chagua namba kwanza');
  return (
    <Loaded
      resource={useLineTemplates(fields.from.value)}
      loading={lang('Loading templates…', 'Inapakia violezo…')}
      failed={lang('Could not load templates', 'Imeshindwa kupakia violezo')}
    >
      {({ templates }) => {
        // Templates in any other status are left out before they are described, so only approved
        // ones can be picked here.
        const approved = templates.filter(({ status }) => status.toUpperCase() === 'APPROVED').map(describeTemplate);
        function choose(title: string) {
          fields.template.value = approved.find((template) => titleOf(template) === title) ?? null;
          // Blanks and link answer one particular template; without this reset, values typed for
          // the previous one could fill blanks with the same key.
          fields.blanks.value = {};
          fields.link.value = '';
        }
        return (
          <>
            <SelectField
              search
              id="wacTplSelect"
              label={lang('Approved template', 'Kiolezo kilichoidhinishwa')}
              placeholder={approved.length > 0 ? lang('Choose a template…', 'Chagua kiolezo…') : noneApproved}
              options={approved.map(titleOf)}
              value={chosen ? titleOf(chosen) : ''}
              onChange={choose}
            />
            {chosen && <Variables template={chosen} fields={fields} />}
          </>
        );
      }}
    </Loaded>
  );
}

function Recipient({ fields }: { fields: Fields<Message> }) {
  return (
    <TextField
      autoFocus
      type="tel"
      field={fields.to}
      label={lang('To (with country code)', 'Kwa (pamoja na msimbo wa nchi)')}
      placeholder="255 712 345 678"
    />
  );
}

export async function openWhatsAppCompose(): Promise<unknown> {
  // The connections must be loaded before the form opens, because initial reads lineOrFirst once
  // and would otherwise start without a number.
  const accounts = await forDialog(connections().load());
  if (!accounts) return undefined;
  if (!accounts.ok) return toast(failureText(accounts), 'error');
  return openFormDialog({
    title: lang('New WhatsApp message', 'Ujumbe mpya wa WhatsApp'),
    columns: 1,
    initial: { ...BLANK_MESSAGE, from: lineOrFirst('') },
    validate: problemWith,
    submit: createMessageSave(send),
    submitLabel: WORDS.send(),
    success: lang('WhatsApp message sent', 'Ujumbe wa WhatsApp umetumwa'),
    // Changing the number drops the chosen template, which belongs to the old number. The blanks
    // and link stay until choose clears them with the next pick.
    body: ({ fields }) => (
      <>
        {lines.value.length === 0 && (
          <Notice tone="warning">
            {lang('No WhatsApp number connected', 'Hakuna namba ya WhatsApp iliyounganishwa')}
          </Notice>
        )}
        <SelectField
          id="wacFrom"
          field={fields.from}
          label={lang('From', 'Kutoka')}
          options={lines.value}
          onChange={() => (fields.template.value = null)}
        />
        <Recipient fields={fields} />
        <RadioField<string>
          field={fields.mode}
          label={WORDS.type()}
          hint={lang(
            'Free text reaches only those who wrote in the last 24 hours.',
            'Maandishi huru huwafikia tu walioandika ndani ya saa 24.',
          )}
          options={[
            { value: 'text', label: lang('Free text', 'Maandishi huru') },
            { value: 'template', label: lang('Template', 'Kiolezo') },
          ]}
        />
        {fields.mode.value === 'text' ? (
          <TextAreaField rows={4} field={fields.text} label={lang('Message', 'Ujumbe')} />
        ) : (
          <TemplateChoice fields={fields} />
        )}
      </>
    ),
  });
}

async function sendTest(message: Message) {
  const outcome = await send(message);
  // The rebuild comes 1.2 seconds after a successful send and is not awaited, so the dialog gets
  // its outcome at once.
  if (typeof outcome !== 'string') setTimeout(rebuildInbox, INBOX_AFTER_MS);
  return outcome;
}

/**
 * The number and template are fixed by the caller, so the form asks just for the recipient and the
 * blanks. Setting mode to template makes problemWith and send take the template path.
 */
export function openTestSend(from: string, template: TemplateShape) {
  const initial: Message = { ...BLANK_MESSAGE, from, mode: 'template', template };
  return openFormDialog({
    id: 'smTplTest',
    title: lang('Send a test', 'Tuma jaribio'),
    description: titleOf(template),
    columns: 1,
    initial,
    validate: problemWith,
    submit: sendTest,
    submitLabel: lang('Send test', 'Tuma jaribio'),
    busyLabel: lang('Sending…', 'Inatuma…'),
    // Shows the digits that were really sent, not the number as typed.
    success: (_sent, { to }) =>
      lang(`Test message sent to ${digitsOf(to)}`, `Ujumbe wa jaribio umetumwa kwa ${digitsOf(to)}`),
    body: ({ fields }) => (
      <>
        <Recipient fields={fields} />
        <Variables template={template} fields={fields} />
      </>
    ),
  });
}

/*
 * Composes a marketing email and can send its text as SMS or WhatsApp copies too. Subject, body,
 * files and channels live in a form created with the module, while the recipients live in a signal
 * of their own, so both survive leaving the page. On submit the SMS copies are checked first, then
 * the mail goes out, then the copies. What already went through is remembered between tries, so a
 * retry does not text people again. Other pages enter through writeMailTo, which asks before
 * mixing new people into an unsent mail.
 */
import { batch } from '@preact/signals';
import { Send } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { normalizePhone } from '#contract/phone-number.ts';
import { counted } from '#contract/wording.ts';
import { draftKey, openDraft, storeDrafts, storedDrafts } from '#core/drafts/draft-store.ts';
import { keepSignals } from '#core/drafts/keep-signals.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { htmlToText, sanitizeMailHtml } from '#core/outside-text/sanitise.ts';
import { showSection } from '#core/page-navigation.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { fail, failureText, succeed } from '#core/requests/request.ts';
import { createSave } from '#core/saves/save.ts';
import { keptOnPage } from '#core/unsaved-work.ts';
import { deliverTextChannels } from '#documents/document-mail.ts';
import { Attachments } from '#documents/mail/attachments.tsx';
import { failedWith, messagingData } from '#features/messaging-data.ts';
import { ownTextOf } from '#features/sms-compose/campaign-cost.ts';
import { copiesProblem, copiesText, CopyCost, copyOf } from '#features/sms-compose/copy-cost.tsx';
import { askAboutUnsent } from '#features/unsent-message.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { RichTextField } from '#ui/form/rich-text/rich-text-field.tsx';
import { richTextTools } from '#ui/form/rich-text/rich-text-tools.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { createForm } from '#ui/form/use-form.ts';
import { Row } from '#ui/screen/layout.tsx';
import { RecipientField } from './recipient-field.tsx';
import type { Recipient } from './recipient-rules.ts';
import {
  addEmailRecipient,
  cannotReceive,
  emailRecipients,
  removeRecipients,
  runDeliverabilityCheck,
} from './recipients.ts';

interface Mail {
  subject: string;
  bodyHtml: string;
  files: File[];
  sms: boolean;
  whatsapp: boolean;
}

/**
 * This one object is both the initial value and the value of each reset, so its files array must
 * not be changed in place.
 */
const BLANK: Mail = { subject: '', bodyHtml: '', files: [], sms: false, whatsapp: false };

/** Copies go even when the mail fails. Whom this text has reached, so that another try does not text them again. */
let copied = { text: '', reached: new Set<string>() };

async function sendTextCopies(mail: Mail, recipients: Recipient[]) {
  const channels = (['sms', 'whatsapp'] as const).filter((channel) => mail[channel]);
  if (channels.length === 0) return null;
  const text = copyOf(mail.bodyHtml);
  // The record is tied to the exact text. Changing the message empties it, and everyone is then
  // due a copy of the new wording.
  if (copied.text !== text) copied = { text, reached: new Set() };
  const { reached } = copied;
  // Two recipients sharing a number get one copy, and numbers that normalise to nothing are left
  // out.
  const phones = [...new Set(recipients.map(({ phone }) => normalizePhone(phone)))].filter(Boolean);
  const failures = [];
  // Each channel is sent by its own call because failures are matched by phone alone below. In a
  // joint call, a number missed on WhatsApp could not be told from one missed by SMS.
  for (const channel of channels) {
    const waiting = phones.filter((phone) => !reached.has(channel + phone));
    const outcome = await deliverTextChannels({
      text: ownTextOf(recipients, text),
      phones: waiting,
      channels: [channel],
      messageGroup: 'messaging-marketing',
    });
    const missed = new Set(outcome.failures.map(({ phone }) => phone));
    // Only numbers without a reported failure are recorded, so a retry goes to the missed ones.
    for (const phone of waiting) if (!missed.has(phone)) reached.add(channel + phone);
    failures.push(...outcome.failures);
  }
  announceChanges('/bulk-sms', '/sms-credits', '/notifications');
  // Numbers reached on an earlier try count as sent. Ten phones on two channels with three
  // failures give 17.
  return { sent: phones.length * channels.length - failures.length, failures };
}

/**
 * A factory, because each delivery remembers the tries of one mail and a newly begun mail needs a
 * fresh memory.
 */
const createDelivery = () =>
  createTypedSave(
    async ({ subject, bodyHtml, files, addressees }: Omit<Mail, 'sms' | 'whatsapp'> & { addressees: Recipient[] }) => {
      const recipients = addressees.map(({ email, name }) => ({ email, name }));
      // One unreadable file rejects the whole batch, and null then stops the send before the
      // request. The mail never leaves with some of its files missing.
      const attachments = await Promise.all(
        files.map(async (file) => ({ filename: file.name, contentBase64: await blobToBase64(file) })),
      ).catch(() => null);
      if (!attachments) return fail(lang('An attachment could not be read.', 'Kiambatisho kimoja hakikusomeka.'));
      return messagingData.call('POST /email/send-marketing', {
        body: { recipients, subject: subject.trim(), bodyHtml, attachments },
      });
    },
  );

/** Knows what became of the earlier tries of the mail in hand. */
let deliver = createDelivery();

/** Apart from the mail, which may be corrected while the reply to a copy is still missing. */
const copying = createSave();

async function sendComposedEmail({ sms, whatsapp, ...letter }: Mail) {
  // Taken once, so the mail and its copies go to the same people even if the list is edited while
  // they are being sent.
  const addressees = emailRecipients.value;
  const text = copyOf(letter.bodyHtml);
  // Uses the same key as sendTextCopies, the channel name followed by the normalised phone. The
  // two must change together, or people already texted would be counted again.
  const hasCopy = (phone?: string) => copied.text === text && copied.reached.has(`sms${normalizePhone(phone)}`);
  const uncopied = addressees.filter(({ phone }) => !hasCopy(phone));
  // Looks only at people still waiting for an SMS, and runs before the mail is delivered, so a
  // problem here stops both the mail and the copies.
  const problem = sms && (await copiesProblem(uncopied, text));
  if (problem) return problem;
  const { result: reply, sent: delivered, warning } = await deliver({ ...letter, addressees });
  // A warning on a reply that did send mail ends the attempt here. Those whom that delivery
  // addressed leave the list, and no copies are sent in this try.
  if (warning && reply.ok && reply.data.sent > 0) {
    removeAddressees(delivered.addressees);
    return warning;
  }
  const copies = await copying.attempt(() => sendTextCopies({ ...letter, sms, whatsapp }, addressees));
  const [firstFailure] = copies?.failures ?? [];
  const said = copies
    ? lang(' · text copies: ', ' · nakala za maandishi: ') +
      copiesText(copies.sent, copies.failures) +
      (firstFailure ? ` (${firstFailure.reason})` : '')
    : '';
  // The outcome of the copies is added to the failure text as well, since they may have gone out
  // although the mail did not.
  if (!reply.ok) return failureText(reply, failedWith()) + said;
  const { sent, skipped } = reply.data;
  if (sent === 0) return lang('No email was sent', 'Hakuna barua pepe iliyotumwa') + said;
  const skippedText = skipped > 0 ? lang(`, ${skipped} skipped`, `, ${skipped} zimerukwa`) : '';
  return succeed({
    text: lang(`Sent ${counted(sent, 'email')}`, `Barua pepe ${sent} zimetumwa`) + skippedText + said,
    isWhole: !firstFailure,
    addressees,
  });
}

function removeAddressees(addressees: Recipient[]): void {
  const reached = new Set(addressees.map(({ email }) => email));
  removeRecipients(({ email }) => reached.has(email));
}

function problemWith({ bodyHtml }: Mail): string | false {
  // An empty list also passes this test, because every is true for an empty array, so having no
  // recipients needs no check of its own.
  if (emailRecipients.value.every(cannotReceive))
    return lang(
      'Add at least one recipient who can receive email.',
      'Ongeza angalau mpokeaji mmoja anayeweza kupokea barua pepe.',
    );
  // Checks the visible text, so a body made of nothing but formatting counts as empty. False means
  // there is no problem.
  return !htmlToText(bodyHtml).trim() && lang('Write a message first', 'Andika ujumbe kwanza');
}

/** Outlives the page, but for its files. */
const form = createForm<Mail, { text: string; isWhole: boolean; addressees: Recipient[] }>({
  initial: BLANK,
  validate: problemWith,
  submit: sendComposedEmail,
  // Recipients are not part of Mail, so the form is told about them separately.
  choice: () => emailRecipients.value,
  // Runs after success only. After a failed try the record of reached numbers therefore stays,
  // while here it is emptied so that a later mail with the same text can be copied to everyone.
  onSaved({ text, isWhole, addressees }) {
    toast(text, isWhole ? 'success' : 'warning');
    copied = { text: '', reached: new Set() };
    // Whatever was typed or added while it was on its way belongs to the next mail.
    if (!form.dirty.value) form.reset(BLANK);
    removeAddressees(addressees);
  },
});

/** The recipients once had a draft of their own. */
function takeFormerRecipients(): void {
  const formerKey = draftKey('email-recipients');
  const former = storedDrafts(formerKey).at(-1);
  if (!former) return;
  const mail = openDraft<object>(draftKey('email'));
  // The old recipients are laid over whatever the email draft already holds, so its other fields
  // are kept. Emptying the old draft afterwards makes this a one-time move.
  mail.write({ ...mail.read(), ...JSON.parse(former.value) });
  storeDrafts(formerKey, []);
}

// Has to run before keepSignals, so that the merged draft is in place when the signals are tied to
// it.
takeFormerRecipients();
const { subject, bodyHtml, sms, whatsapp } = form.fields;
/** Whom "Send email" has put into an empty mail. Until something is typed, that is no work to keep or to ask about. */
let begunFor: readonly Recipient[] | undefined;
/**
 * Compares the arrays by identity, not by content: any newly assigned recipient list counts as
 * work, even with the same people in it.
 */
const holdsWork = () => form.dirty.value || emailRecipients.value !== begunFor;
keepSignals('email', { subject, bodyHtml, sms, whatsapp, emailRecipients }, { holdsWork });
// Files are not among the signals kept above, so attached files are reported as unsaved work on
// their own.
keptOnPage.add(() => form.values.files.length > 0);

/** The mail in hand may have been written for others. Answers whether to add these. */
async function askWhoseMail(added: readonly Pick<Recipient, 'email'>[]): Promise<boolean> {
  const isAdded = (email: string) => added.some((person) => person.email.toLowerCase() === email.toLowerCase());
  // Only people beyond those being added matter. With Ann and Ben listed, adding Ben leaves Ann
  // and raises the question, while with Ben alone there is nothing to ask.
  const others = emailRecipients.value.filter(({ email }) => !isAdded(email)).map(({ name, email }) => name || email);
  if (form.busy.value || others.length === 0) return true;
  if (!holdsWork()) {
    emailRecipients.value = [];
    return true;
  }
  // Five others are shown as three names and an ellipsis, three others without one.
  const names = others.slice(0, 3).join(', ') + (others.length > 3 ? '…' : '');
  const answer = await askAboutUnsent({
    question: lang(
      `Your email to ${names} is not sent yet. Add to it, or write a new one in its place?`,
      `Barua pepe yako kwa ${names} bado haijatumwa. Uongeze wapokeaji humo, au uandike mpya badala yake?`,
    ),
    goOn: lang('Add to it', 'Ongeza humo'),
    anew: lang('New email', 'Barua pepe mpya'),
  });
  if (answer === 'anew') {
    // The old delivery remembers tries of the mail being dropped, so the new mail must not go
    // through it.
    deliver = createDelivery();
    form.reset(BLANK);
    emailRecipients.value = [];
  }
  // Closing the question without an answer gives undefined, hence false, and writeMailTo then adds
  // nobody and stays on the current section.
  return answer !== undefined;
}

/** Opens the composer for people who are chosen elsewhere. */
export async function writeMailTo(people: readonly Pick<Recipient, 'email'>[], add: () => unknown): Promise<void> {
  if (!(await askWhoseMail(people))) return;
  batch(() => {
    // Must be read before add runs, because afterwards the list is no longer empty. The batch lets
    // observers see the new list and begunFor together, so a list just filled in does not briefly
    // look like work.
    const isNew = emailRecipients.value.length === 0;
    add();
    if (isNew) begunFor = emailRecipients.value;
  });
  showSection('email');
}

/**
 * The address is also passed on its own, so that someone already on the list is not mistaken for
 * another person's mail.
 */
export const prefillMsgEmail = (email: string, name?: string) =>
  writeMailTo([{ email }], () => addEmailRecipient(email, name));

function BodyLength() {
  // Counts the text without its markup, as that is what a reader sees.
  const { length } = htmlToText(form.fields.bodyHtml.value);
  return (
    <>
      {lang(
        `${length} characters. Text copies carry the first 1,000.`,
        `Herufi ${length}. Nakala za maandishi hubeba 1,000 za kwanza.`,
      )}
    </>
  );
}

function SmsCopyField() {
  const { sms, bodyHtml } = form.fields;
  return (
    <CheckboxField
      field={sms}
      label={lang('Also send as SMS', 'Tuma pia kama SMS')}
      hint={sms.value && <CopyCost people={emailRecipients.value} bodyHtml={bodyHtml.value} />}
    />
  );
}

export function EmailForm() {
  const { fields } = form;
  // Runs once per mount. The void discards the promise, since an effect may return only a cleanup
  // function.
  useEffect(() => void runDeliverabilityCheck(), []);
  const footer = (
    <Row justify="end">
      <SubmitButton of={form} icon={Send} busyLabel={lang('Sending…', 'Inatuma…')}>
        {lang('Send email', 'Tuma barua pepe')}
      </SubmitButton>
    </Row>
  );
  return (
    <Form form={form} footer={footer}>
      <RecipientField />
      <TextField wide required field={fields.subject} label={lang('Subject', 'Mada')} />
      <RichTextField
        wide
        field={fields.bodyHtml}
        label={lang('Message', 'Ujumbe')}
        hint={<BodyLength />}
        sanitise={sanitizeMailHtml}
        tools={richTextTools('underline', 'bullets', 'link')}
      />
      <Attachments field={fields.files} />
      <SmsCopyField />
      <CheckboxField field={fields.whatsapp} label={lang('Also send on WhatsApp', 'Tuma pia kwa WhatsApp')} />
    </Form>
  );
}

/*
 * Sends the composed mail, then the SMS copies, then notes it on the leads concerned. sendEmail
 * directs the order: groups must have loaded before recipients are read, checks come before the
 * delivery, and copies and notes follow only when at least one mail went out. It answers a plain
 * text for a problem or warning, the failed reply itself, or a success with the text for the
 * toast.
 */
import { isEmailAddress } from '#contract/email-address.ts';
import { counted } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { blobToBase64 } from '#core/files/base64.ts';
import { lang } from '#core/language.ts';
import { announceChanges, writeInBulk } from '#core/requests/changes.ts';
import { fail, succeed } from '#core/requests/request.ts';
import { createSave } from '#core/saves/save.ts';
import { deliverTextChannels } from '#documents/document-mail.ts';
import { noteSend } from '#features/lead-view/lead-services.ts';
import { messagingData } from '#features/messaging-data.ts';
import { ownTextOf } from '#features/sms-compose/campaign-cost.ts';
import { copiesProblem, copiesText, copyOf } from '#features/sms-compose/copy-cost.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { leads } from '../records.ts';
import type { Audience, AudienceChoice } from './audience.ts';
import { addressKey, CRM_EMAIL_MAX, type Recipient, tooManyText } from './mail-rules.ts';

export interface Mail {
  to: string;
  audience: AudienceChoice;
  subject: string;
  bodyHtml: string;
  files: File[];
  alsoSms: boolean;
  /** Moves the lead for whom the composer was opened one stage on. */
  promote: boolean;
}

/**
 * Answers false when nothing is wrong. The first problem found wins: nobody, too many, then a
 * malformed address.
 */
function problemWith(recipients: Recipient[], to: string): string | false {
  if (recipients.length === 0) return lang('Add an address or pick a group.', 'Weka anwani au chagua kundi.');
  if (recipients.length > CRM_EMAIL_MAX) return tooManyText();
  // Only addresses that occur in the To text are checked for their form, since those are what the
  // user can correct there. A malformed address that came from a group does not stop the mail
  // here.
  const wrong = recipients.find(({ email }) => to.includes(email) && !isEmailAddress(email))?.email;
  return wrong !== undefined && lang(`${wrong} is not an email address.`, `${wrong} si anwani ya barua pepe.`);
}

/** Answers the name of the first file that cannot be read. */
async function readAttachments(files: File[]) {
  const attachments = [];
  for (const file of files) {
    // Files are read one after another. A failed read becomes undefined and is tested as such, so
    // an empty file, whose data may be an empty string, is not taken for a failure.
    const data = await blobToBase64(file).catch(() => undefined);
    if (data === undefined) return file.name;
    attachments.push({
      filename: file.name,
      contentType: file.type || 'application/octet-stream',
      data,
      size: file.size,
    });
  }
  return attachments;
}

async function sendSmsCopies(recipients: Recipient[], text: string) {
  // Recipients without a phone get the mail but no copy.
  const phones = recipients.flatMap(({ phone }) => phone || []);
  const outcome = await deliverTextChannels({
    text: ownTextOf(recipients, text),
    phones,
    channels: ['sms'],
    messageGroup: 'crm-email-copy',
  });
  // Announced whatever the outcome says, since even a partial sending can change the messages and
  // credits shown elsewhere.
  announceChanges('/bulk-sms', '/sms-credits');
  return outcome;
}

async function logOnLeads(recipients: Recipient[], { subject, promote }: Mail, note: string, openedLeadId?: string) {
  const addresses = new Set(recipients.map(addressKey));
  const all = await leads.load();
  // If the leads cannot be loaded the list is empty. The opened lead then counts as having no
  // address and is still noted below.
  const known = all.ok ? all.data : [];
  const reached = new Set(
    known.filter(({ emailAddress }) => addresses.has(emailAddress?.toLowerCase() ?? '')).map(({ leadId }) => leadId),
  );
  // A lead without an address on file is written to at one that was typed.
  const hasAddress = known.some(({ leadId, emailAddress }) => leadId === openedLeadId && emailAddress);
  // Suppose the opened lead has an address on file but the mail went only to another one. Then it
  // is noted just when promote is ticked. The set keeps a lead that was also found by its address
  // from being noted twice.
  if (openedLeadId && (promote || !hasAddress)) reached.add(openedLeadId);
  for (const leadId of reached) {
    await noteSend({
      leadId,
      channel: 'email',
      subject,
      note,
      autopromote: promote && leadId === openedLeadId,
    });
  }
}

/** One for each opening of the composer, since it knows what became of the earlier tries. */
export const createDelivery = () =>
  createTypedSave(async ({ mail, recipients }: { mail: Mail; recipients: Recipient[] }) => {
    // Runs inside the save, so a file that cannot be read ends the try before anything is posted.
    // A string here is the file's name; otherwise it is the list of attachments.
    const attachments = await readAttachments(mail.files);
    if (typeof attachments === 'string')
      return fail(lang(`Could not read ${attachments}`, `Imeshindwa kusoma ${attachments}`));
    const body = {
      recipients: recipients.map(({ email, name }) => ({ email, name })),
      subject: mail.subject.trim(),
      bodyHtml: mail.bodyHtml,
      attachments,
    };
    return messagingData.call('POST /email/send-marketing', { body });
  });

interface Sending {
  audience: Audience;
  deliver: ReturnType<typeof createDelivery>;
  leadId?: string | undefined;
}

/** One mail for each recipient, once every group has loaded. */
export async function sendEmail(mail: Mail, { audience, deliver, leadId }: Sending) {
  // Recipients are read only after this wait, because members of a group that is still loading
  // would be missing. If a group was left out, nothing is sent until the user has looked again.
  if (!(await audience.settle()))
    return lang(
      'A group was left out. Check the recipients and send again.',
      'Kundi moja limeachwa. Kagua wapokeaji kisha utume tena.',
    );
  const recipients = audience.recipients(mail.to);
  // The check on SMS copies is awaited only when the recipients are in order and copies are
  // wanted.
  const problem =
    problemWith(recipients, mail.to) || (mail.alsoSms && (await copiesProblem(recipients, copyOf(mail.bodyHtml))));
  if (problem) return problem;
  // delivered is what really went out, which can differ from the form's present mail. The copies'
  // text and the notes on leads are taken from it.
  const { result: reply, sent: delivered, warning } = await deliver({ mail, recipients });
  if (!reply.ok) return reply;
  const { sent, skipped } = reply.data;
  // Returns before copies and notes, so neither speaks of a mail that nobody got.
  if (sent === 0) return lang('No email was sent', 'Hakuna barua pepe iliyotumwa');

  const text = copyOf(delivered.mail.bodyHtml);
  // What was corrected too late stays in the form, for another mail.
  const copies = mail.alsoSms && !warning ? await sendSmsCopies(recipients, text) : undefined;
  // Apart from the form's save, which would repeat the mail for the sake of a note without a reply.
  const log = () => writeInBulk(() => logOnLeads(delivered.recipients, delivered.mail, text, leadId));
  // The outcome is not used, because a failed note does not undo a mail that has gone out. The
  // warning is returned after this step, so a mail with a warning is noted too.
  await createSave().attempt(log);
  if (warning) return warning;
  // Whole means that nobody was skipped and no copy failed. Without copies, copies?.sent is
  // undefined and passes the last test; copies that reached 0 phones fail it even when no failure
  // is listed.
  return succeed({
    isWhole: skipped === 0 && !copies?.failures.length && copies?.sent !== 0,
    text: dotted(
      lang(`Sent ${counted(sent, 'email')}`, `Barua pepe ${sent} zimetumwa`),
      skipped > 0 && lang(`${skipped} skipped`, `${skipped} zimerukwa`),
      copies && lang('SMS copies: ', 'Nakala za SMS: ') + copiesText(copies.sent, copies.failures),
    ),
  });
}

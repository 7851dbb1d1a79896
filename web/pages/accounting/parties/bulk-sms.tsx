/*
 * Sends one SMS text to the phone numbers of a list of parties and lets the user retry those not
 * reached. `openBulkSms` gathers the numbers, gives each its own save in `sendTo`, and opens a
 * form whose submit walks through them. `missing` and `sendTo` hold the same numbers whenever a
 * press begins, and both shrink as texts get through. A retry therefore leaves out whoever already
 * has the current text.
 */
import { signal } from '@preact/signals';
import { formatPhone, normalizePhone } from '#contract/phone-number.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import { counted, haveBeen } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { fail, failureText, succeed } from '#core/requests/request.ts';
import { deliverTextChannels } from '#documents/document-mail.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { TextAreaField } from '#ui/form/text-field.tsx';
import type { Party } from './party-details.ts';

const MOST_NAMED = 5;

const sentText = (sent: number) => lang(`Sent ${sent} SMS.`, `SMS ${sent} ${haveBeen(sent, 'tumwa')}.`);

interface Failure {
  phone: string;
  reason: string;
}

/** Not reached: +255 754 000 111, +255 754 000 222 (not enough SMS credits). */
function missedText(failures: Failure[]): string {
  // Dropping the final full stop joins reasons that differ only by it, and keeps it out of the
  // brackets.
  const byReason = Map.groupBy(failures, ({ reason }) => reason.replace(/\.$/, ''));
  const missed = [...byReason].map(([reason, group]) => {
    // With seven failures for one reason, five numbers are named and `more` is 2. With five or
    // fewer it is zero or negative, and nothing is added.
    const more = group.length - MOST_NAMED;
    const named = group.slice(0, MOST_NAMED).map(({ phone }) => formatPhone(phone));
    return `${named.join(', ')}${more > 0 ? lang(` and ${more} more`, ` na ${more} zaidi`) : ''} (${reason})`;
  });
  return lang(`Not reached: ${missed.join('; ')}.`, `Hazijafika: ${missed.join('; ')}.`);
}

/** One text to each of these customers or suppliers that has a phone number. */
export function openBulkSms(listed: readonly Party[], messageGroup: string): void {
  // A party without a usable number adds nothing here, but a shared number is still counted twice.
  // The description relies on that: of ten parties, eight with a number and two of those sharing
  // one, it reports 7 numbers and 2 without.
  const numbers = listed.flatMap(({ phone, contactPhone }) => normalizePhone(phone || contactPhone || '') || []);
  if (numbers.length === 0)
    return toast(
      lang('Nobody listed has a phone number.', 'Hakuna mwenye namba ya simu kwenye orodha hii.'),
      'warning',
    );

  /** Whom no press has reached yet. */
  const missing = signal([...new Set(numbers)]);

  // Each knows what became of its own text: who has the first one is sent the corrected one only by another press.
  const sendTo = new Map(
    missing.value.map((phone) => [
      phone,
      createTypedSave(async (text: string) => {
        // Each call carries one phone, so the first failure is the one that matters.
        const { failures } = await deliverTextChannels({ text, phones: [phone], channels: ['sms'], messageGroup });
        return failures[0] ? fail(failures[0].reason) : succeed({});
      }),
    ]),
  );

  // Texts go out one after another. Deleting the entry being visited does not disturb the loop
  // over a `Map`.
  async function send(text: string) {
    const failures: Failure[] = [];
    for (const [phone, sendOne] of sendTo) {
      const { result, warning } = await sendOne(text);
      // The warning is tested before `ok`, so this number stays in `sendTo` and the next press can
      // bring it the new text.
      if (warning) failures.push({ phone, reason: lang('has the earlier text', 'ana ujumbe wa awali') });
      else if (result.ok) sendTo.delete(phone);
      else failures.push({ phone, reason: failureText(result) });
    }
    // This must be counted before `missing` is replaced: 5 missing and 2 failures mean 3 sent by
    // this press.
    const sent = missing.value.length - failures.length;
    if (failures.length === 0) return succeed(sent);
    missing.value = failures.map(({ phone }) => phone);
    if (sent === 0) return missedText(failures);
    const next = lang('The next press sends only to them.', 'Ukibonyeza tena zitatumwa kwao tu.');
    return `${sentText(sent)} ${missedText(failures)} ${next}`;
  }

  void openFormDialog<{ text: string }, number>({
    id: 'bulkSmsModal',
    title: lang('Bulk SMS', 'SMS kwa Wingi'),
    description: lang(
      `Phone numbers: ${missing.value.length}. Listed without one: ${listed.length - numbers.length}.`,
      `Namba za simu: ${missing.value.length}. Wasio na namba: ${listed.length - numbers.length}.`,
    ),
    submitLabel: lang('Send SMS', 'Tuma SMS'),
    busyLabel: lang('Sending…', 'Inatuma…'),
    initial: { text: '' },
    submit: ({ text }) => send(text.trim()),
    success: sentText,
    body({ fields }) {
      // The meter is given the trimmed text, as `submit` sends it. Two parts to 7 missing numbers
      // make 14 in all, and the total falls once some have been reached.
      const { len, parts } = smsMeter(fields.text.value.trim());
      const total = parts * missing.value.length;
      return (
        <TextAreaField
          field={fields.text}
          label={lang('Message', 'Ujumbe')}
          rows={5}
          required
          hint={lang(
            `${counted(len, 'character')} · ${parts} SMS each · ${total} in all`,
            `Herufi ${len} · SMS ${parts} kila mmoja · jumla ${total}`,
          )}
        />
      );
    },
  });
}

import { normalizePhone } from '#contract/phone-number.ts';
import { smsMeter } from '#contract/sms-credits/sms-meter.ts';
import { counted, haveBeen } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { deliverTextChannels } from '#documents/document-mail.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import type { Party } from './party-details.ts';

type Outcome = Awaited<ReturnType<typeof deliverTextChannels>>;

/** When nobody was reached the form stays open with its text. */
async function send(text: string, phones: string[], messageGroup: string) {
  const outcome = await deliverTextChannels({
    text,
    phones,
    channels: ['sms'],
    messageGroup,
  });
  if (outcome.sent > 0) return succeed(outcome);
  return `${lang('No SMS was sent.', 'Hakuna SMS iliyotumwa.')} ${outcome.failures[0]?.reason ?? ''}`;
}

function report({ sent, failures }: Outcome): void {
  const done = lang(`Sent ${sent} SMS.`, `SMS ${sent} ${haveBeen(sent, 'tumwa')}.`);
  if (failures.length === 0) return toast(done);
  const heading = lang(`${failures.length} failed:`, `${failures.length} zimeshindwa:`);
  void vxAlert([`${done} ${heading}`, ...failures.map(({ phone, reason }) => `${phone} — ${reason}`)].join('\n'));
}

/** One text to each of these customers or suppliers that has a phone number. */
export function openBulkSms(listed: readonly Party[], messageGroup: string): void {
  const numbers = listed.flatMap(({ phone, contactPhone }) => normalizePhone(phone || contactPhone || '') || []);
  const phones = [...new Set(numbers)];
  if (phones.length === 0)
    return toast(
      lang('Nobody listed has a phone number.', 'Hakuna mwenye namba ya simu kwenye orodha hii.'),
      'warning',
    );

  void openFormDialog({
    id: 'bulkSmsModal',
    title: lang('Bulk SMS', 'SMS kwa Wingi'),
    description: lang(
      `Phone numbers: ${phones.length}. Listed without one: ${listed.length - numbers.length}.`,
      `Namba za simu: ${phones.length}. Wasio na namba: ${listed.length - numbers.length}.`,
    ),
    submitLabel: lang('Send SMS', 'Tuma SMS'),
    busyLabel: lang('Sending…', 'Inatuma…'),
    initial: { text: '' },
    submit: ({ text }) => send(text.trim(), phones, messageGroup),
    onSaved: report,
    body({ fields }) {
      const { len, parts } = smsMeter(fields.text.value.trim());
      const total = parts * phones.length;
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

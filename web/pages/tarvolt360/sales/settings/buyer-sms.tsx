/*
 * Supplies the buyer SMS settings and the log of messages sent. messageFields turns every entry of
 * BUYER_MESSAGES into a switch and a text field, and the text field is drawn by MessageEditor,
 * which fills the placeholders with sample values for a live preview. SalesSmsLog is independent
 * of that form and reads the shared notifications list.
 */
import { textIn } from '#contract/fleet/record-types.ts';
import type { Reminder } from '#contract/fleet/register-requests.ts';
import { BUYER_MESSAGES, fillPlaceholders } from '#contract/fleet/sales/buyer-messages.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { number, text, textBased, textHandle, yesNo } from '../../forms/fields.tsx';
import type { FormField, OpenForm } from '../../forms/form-spec.ts';
import { reminderTitle, statusLook } from '../../register/display.ts';
import { fleetData } from '../../register/records.ts';

/**
 * Characters counted as one SMS when the editor estimates how many a text will take.
 */
const SMS_LENGTH = 160;
const MOST_LOGGED = 12;

/**
 * The keys are the placeholder names offered to the user as well as the preview's values, so
 * adding one here also adds it to the hint. The company name is left out because the preview takes
 * it from the form.
 */
const SALES_SAMPLE_VARS = {
  name: 'Juma Ally',
  contract: 'VS-0012',
  vehicle: 'Boxer BM150',
  amount: 'TSh 70,000',
  balance: 'TSh 2,450,000',
  date: '15/03/2027',
  days: '5',
};

function MessageEditor({ form, name }: { form: OpenForm; name: string }) {
  const field = textHandle(form, name);
  // The company name is read from the form's current values, so the preview follows what is typed
  // in that field before it is saved.
  const preview = fillPlaceholders(field.value, {
    ...SALES_SAMPLE_VARS,
    company: textIn(form.values, 'notifyCompanyName'),
  });
  // The filled-in text is measured, not the template, because a placeholder and its value differ
  // in length. 160 characters give 1, 161 give 2, and an empty text is raised from 0 to 1.
  const parts = Math.max(Math.ceil(preview.length / SMS_LENGTH), 1);
  const count = lang(`${preview.length} chars · ${parts} SMS`, `herufi ${preview.length} · SMS ${parts}`);
  return (
    <TextAreaField
      aria-label={lang('Message text', 'Maneno ya ujumbe')}
      field={field}
      rows={2}
      maxLength={400}
      wide
      hint={
        <>
          <strong>{count}</strong> {preview}
        </>
      }
    />
  );
}

/**
 * Each message key yields two settings, the key followed by Enabled and by Text. The message's own
 * wording becomes the initial text.
 */
export function messageFields(): FormField[] {
  const placeholders = ['company', ...Object.keys(SALES_SAMPLE_VARS)].map((name) => `{${name}}`).join(' ');
  return [
    text('notifyCompanyName', lang('Company name in messages', 'Jina la kampuni kwenye jumbe'), {
      hint: `${lang('Texts may use', 'Unaweza kutumia')} ${placeholders}`,
    }),
    number('reminderDaysBefore', lang('Days before an instalment to remind', 'Siku za kukumbusha kabla ya rejesho'), {
      initial: 2,
      whole: true,
    }),
    ...Object.entries(BUYER_MESSAGES).flatMap(
      ([
        key,
        {
          title: [english, swahili],
          text: initial,
        },
      ]) => [
        yesNo(`${key}Enabled`, lang(english, swahili), { wide: true }),
        {
          ...textBased(`${key}Text`, '', initial),
          // The editor is given the same name as the field it draws, so typing changes the value
          // that the settings form saves.
          draw: (form: OpenForm) => <MessageEditor form={form} name={`${key}Text`} />,
        },
      ],
    ),
  ];
}

export function SalesSmsLog() {
  const outbox = fleetData.useList('GET /tarvolt360/notifications', 'notifications?');
  // Filtering comes before the cut, so up to 12 sales messages are shown even when other
  // notifications stand ahead of them. A row without an eventName is left out.
  const sent = partOf(outbox, (rows) =>
    rows.filter(({ channel, eventName }) => channel === 'sms' && eventName?.startsWith('sales.')).slice(0, MOST_LOGGED),
  );
  return (
    <RecordList<Reminder>
      heading={lang('Messages sent', 'Jumbe zilizotumwa')}
      source={sent}
      rowKey={(row) => `${row.createdAt}${row.body}`}
      search={false}
      empty={lang('No SMS sent yet.', 'Bado hakuna SMS iliyotumwa.')}
      columns={[
        textColumn(lang('Message', 'Ujumbe'), reminderTitle),
        textColumn(lang('To', 'Kwa'), (row) => formatPhone(row.metadata?.phone)),
        dateColumn(lang('Sent', 'Umetumwa'), (row) => row.createdAt, { withTime: true }),
        badgeColumn(WORDS.status(), (row) => statusLook(row.status || 'queued')),
      ]}
    />
  );
}

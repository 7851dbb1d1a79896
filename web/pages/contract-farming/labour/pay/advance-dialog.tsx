/*
 * Opens the form that issues a pay advance to one worker or one group and posts it to the advances
 * endpoint. Workers and groups share one picker, so each option's value carries a two-character
 * mark, 'w:' or 'g:', that tells the two kinds of id apart. The mark is put on when the options
 * are built and when a recipient is preset, compared during validation, and taken off on submit.
 * These places must change together.
 */
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { manageData } from '../../store/farm-requests.ts';
import { workers } from '../labour-data.ts';
import { advanceMethods, advancePurposes, FAILED, LABOUR_WORDS, MOBILE_WALLETS } from '../labour-terms.ts';
import { activeWorkers, groupOptions, suggestions, workerKind, workerOption } from '../pickers.tsx';
import { sentFields } from '../sent-fields.ts';

/**
 * Serves as both the picker's required text and the validation error, so an empty box and an
 * unknown recipient read the same.
 */
const pickRecipient = () => lang('Pick a recipient', 'Chagua mpokeaji');

/**
 * Built anew on each call, so validation checks against the lists as they are at that moment, not
 * as they were when the dialog opened. Workers must be active to appear; groups come in whatever
 * their status.
 */
function recipients(): Option[] {
  // A worker and a group that both have id 7 become 'w:7' and 'g:7', so equal ids cannot clash in
  // the one list.
  const marked = (option: Option, mark: string, kind: string) => ({
    ...option,
    value: mark + option.value,
    label: `${kind}: ${option.label}`,
  });
  return [
    ...activeWorkers().map((worker) => marked(workerOption(worker), 'w:', workerKind(worker))),
    ...groupOptions().map((group) => marked(group, 'g:', LABOUR_WORDS.group())),
  ];
}

/**
 * The worker wins when both ids are given; with neither, the picker starts empty.
 */
export function openAdvanceDialog(workerId?: string, groupId?: string) {
  const title = lang('Issue advance', 'Toa mkopo wa awali');
  return openFormDialog({
    title,
    submitLabel: title,
    description: lang(
      'Will be recovered automatically in the next weekly settlement.',
      'Utakatwa wenyewe kwenye malipo ya wiki ijayo.',
    ),
    initial: {
      recipient: (workerId && `w:${workerId}`) || (groupId && `g:${groupId}`) || '',
      amountTzs: 0,
      advanceDate: today(),
      purpose: 'food',
      typedPurpose: '',
      method: '',
      typedMethod: '',
      reference: '',
      notes: '',
    },
    // Purpose and method have two form values each: one for a picked option and one, passed as
    // nameField, for free text.
    body: ({ fields }) => (
      <>
        <PickerField
          label={LABOUR_WORDS.subject()}
          placeholder={lang('Search kibarua, worker, or group…', 'Tafuta kibarua, mfanyakazi au kikundi…')}
          required={pickRecipient()}
          options={recipients()}
          madeFrom={workers}
          ofPeople
          wide
          field={fields.recipient}
        />
        <MoneyField label={lang('Amount (TZS)', 'Kiasi (TZS)')} placeholder="5000" field={fields.amountTzs} required />
        <DateField label={lang('Advance Date', 'Tarehe ya Mkopo')} field={fields.advanceDate} />
        <PickerField
          label={lang('Purpose', 'Kusudi')}
          placeholder={lang('Search or create purpose…', 'Tafuta au andika kusudi…')}
          options={advancePurposes.options()}
          allowFreeText
          nameField={fields.typedPurpose}
          wide
          field={fields.purpose}
        />
        <PickerField
          label={WORDS.method()}
          placeholder={lang('Search or create payment method…', 'Tafuta au andika njia ya malipo…')}
          options={[...advanceMethods.options(), ...suggestions(...MOBILE_WALLETS)]}
          allowFreeText
          nameField={fields.typedMethod}
          field={fields.method}
        />
        <TextField
          label={WORDS.reference()}
          placeholder={lang('optional txn ref', 'namba ya muamala (si lazima)')}
          field={fields.reference}
        />
        <TextAreaField label={WORDS.notes()} rows={2} wide field={fields.notes} />
      </>
    ),
    // A worker who is on leave has an "Advance" button too, and would not be seen in the box.
    validate: ({ recipient, amountTzs }) => ({
      recipient: !recipients().some(({ value }) => value === recipient) && pickRecipient(),
      amountTzs: amountTzs <= 0 && lang('Amount > 0 required', 'Kiasi lazima kizidi 0'),
    }),
    // A recipient of 'g:12' is sent as groupId '12', and 'w:12' as workerId '12'; slice(2) relies
    // on both marks being two characters long. A picked purpose or method wins over typed text, a
    // purpose left blank becomes 'other', and a cleared date falls back to today.
    submit: ({ recipient, amountTzs, advanceDate, purpose, typedPurpose, method, typedMethod, ...rest }) =>
      manageData.call('POST /contract-farming/advances', {
        body: {
          ...sentFields({ ...rest, paymentMethod: method || typedMethod }),
          [recipient.startsWith('g:') ? 'groupId' : 'workerId']: recipient.slice(2),
          amountTzs,
          advanceDate: advanceDate || today(),
          purpose: purpose || typedPurpose.trim() || 'other',
        },
      }),
    failure: FAILED.action(),
    success: lang('Advance issued', 'Mkopo wa awali umetolewa'),
  });
}

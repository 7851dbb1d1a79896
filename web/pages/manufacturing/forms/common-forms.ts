/*
 * Defines the forms for receiving materials, expenses, breakdowns and repairs as plain data.
 * Titles and fields are functions, so language, today's date and suggestions are current each time
 * they are called. Suggestions are drawn from earlier records by the same field keys, and reports
 * read some of those keys too, so renaming a key cuts the form off from what was recorded before.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { actionsOf } from '#features/manufacturing-records/action-data.ts';
import { severities } from '../maintenance/tickets.ts';
import { dateField, NOTES, paymentField, textOptions } from './common-fields.ts';
import type { FormField, FormTable, PlainForm } from './plain-form.ts';
import { chargesVat } from './sale-tax.ts';
import { costName, factoryCosts } from './usual-costs.ts';

/**
 * Gives an empty list while the records have no data, so the form still opens, just without
 * suggestions. Repeats and blanks are left in for `textOptions` to remove.
 */
const usedBefore = (type: string, key: string) =>
  (actionsOf(type).data ?? []).map(({ details }) => detailText(details, key));

/**
 * Both machine forms take their suggestions from logged breakdowns, so a repair can be entered
 * under the name its breakdown was given.
 */
const equipmentField = (): FormField => ({
  key: 'Equipment',
  sw: 'Mashine',
  kind: 'suggest',
  options: textOptions(usedBefore('log-breakdown', 'Equipment')),
  required: true,
});

export const RECEIPT_FORM: PlainForm = {
  title: () => lang('Receive materials', 'Pokea malighafi'),
  // The pointer to Procurement appears only where the business charges VAT; otherwise the subtitle
  // is empty.
  subtitle: () =>
    chargesVat()
      ? lang('Goods with a VAT invoice belong in Procurement.', 'Bidhaa zenye ankara ya VAT huingizwa kwenye Manunuzi.')
      : '',
  hasCurrency: true,
  items: {
    label: () => lang('Materials', 'Malighafi'),
    hasCosts: true,
    // Shown only once a total is typed, since only then is there something to share. By this text,
    // a total of 10,000 with one row costed at 4,000 leaves 6,000, which rows of quantity 1 and 2
    // split into 2,000 and 4,000.
    hint: (typed) =>
      typed['Total cost'] &&
      lang(
        'Rows without a cost of their own share the rest of the total by quantity.',
        'Mistari isiyo na gharama yake inagawana kiasi kilichobaki cha jumla kwa kufuata idadi.',
      ),
  },
  fields: () => [
    {
      key: 'Supplier',
      sw: 'Msambazaji',
      kind: 'suggest',
      options: textOptions(usedBefore('stock-receive', 'Supplier')),
      ofPeople: true,
    },
    dateField(),
    paymentField(),
    { key: 'Total cost', sw: 'Jumla ya gharama', kind: 'money' },
    NOTES,
  ],
};

/** The forms that every mode can open. */
export const COMMON_FORMS: FormTable = {
  'stock-receive': RECEIPT_FORM,
  'expense-record': {
    title: () => lang('Record expense', 'Rekodi matumizi'),
    subtitle: () => lang('It is booked in Accounting as paid.', 'Yanaingia kwenye Uhasibu kama yaliyolipwa.'),
    hasCurrency: true,
    // Earlier types pass through `costName` before they join the usual costs, so a type that comes
    // out with the same name is offered once. Those used before come first.
    fields: () => [
      {
        key: 'Expense type',
        sw: 'Aina ya matumizi',
        kind: 'suggest',
        options: textOptions([...usedBefore('expense-record', 'Expense type').map(costName), ...factoryCosts()]),
        required: true,
      },
      { key: 'Paid to', sw: 'Aliyelipwa' },
      dateField(),
      paymentField(),
      { key: 'Amount', sw: 'Kiasi', kind: 'money', required: true },
      NOTES,
    ],
  },
  'log-breakdown': {
    title: () => lang('Log breakdown', 'Rekodi hitilafu'),
    fields: () => [
      equipmentField(),
      { key: 'Severity', sw: 'Ukubwa', kind: 'select', options: severities.options(), initial: 'stopped' },
      { key: 'Issue', sw: 'Tatizo', required: true, wide: true },
      NOTES,
    ],
  },
  'machine-fixed': {
    title: () => lang('Machine fixed', 'Mashine imerekebishwa'),
    // Here the work done is required and the issue optional, the other way round from logging a
    // breakdown, where the issue must be stated.
    fields: () => [
      equipmentField(),
      { key: 'Issue', sw: 'Tatizo' },
      { key: 'Technician', sw: 'Fundi' },
      { key: 'Downtime hours', sw: 'Saa za kusimama', kind: 'number' },
      { key: 'Work done', sw: 'Kazi iliyofanyika', kind: 'long', required: true },
    ],
  },
};

/*
 * Opens the form that records a new expense or edits a stored one, and can go straight on to
 * payment. valuesOf turns a record into form values and storedFields turns them back, so the two
 * must stay in step when a field is added. The form is submitted to the farm store first; only
 * after that does a ticked payNow lead on to markExpensePaid.
 */
import { today } from '#contract/calendar-day.ts';
import { idsOf, namesOf, placeOfNamed } from '#contract/farming/manage/farm-index.ts';
import { type FarmExpense, isExpensePaid } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { mayPay } from '../../oversight/rights.ts';
import { addRecords, changeRecord, findRecord, newRecordId } from '../../store/farm-store.ts';
import { farmIndex } from '../../store/farm-view.ts';
import { expenseCategories } from '../cost-kinds.ts';
import { PaymentMethodField, WordField } from '../fields.tsx';
import { markExpensePaid } from '../payments/mark-paid.ts';
import { PlaceField, placeWithId } from '../places/place-field.tsx';

/**
 * Values for the form, from a stored expense or, without one, from defaults: today's date and the
 * place the dialog was opened from.
 */
function valuesOf(expense: FarmExpense | undefined, placeId = '') {
  const place = expense && placeOfNamed(farmIndex(), expense);
  // The narrowest known place wins: sub-plot, then plot, then farm. If the expense has none, the
  // passed placeId is used. A missing amount is null, so that the box is empty and does not show
  // 0.
  return {
    placeId: (place?.subPlot ?? place?.plot ?? place?.farm)?.id ?? placeId,
    description: expense?.description ?? '',
    category: expense?.category ?? '',
    amount: expense?.amount ?? null,
    date: expense?.date ?? today(),
    paidBy: expense?.paidBy ?? '',
    payNow: false,
  };
}

type Values = ReturnType<typeof valuesOf>;

/**
 * Stores the place as both ids and names. payNow is left out because it is a step to take after
 * saving and not part of the record.
 */
function storedFields({ placeId, description, category, amount, date, paidBy }: Values) {
  const place = placeWithId(placeId);
  return {
    ...idsOf(place),
    ...namesOf(place),
    description: description.trim(),
    category: category.trim(),
    amount: amount ?? 0,
    date,
    paidBy: paidBy.trim(),
  };
}

/** Adds an expense, or edits an unpaid one. */
export async function openExpenseDialog(start: { placeId?: string; expenseId?: string } = {}): Promise<void> {
  const stored = findRecord('expenses', start.expenseId);
  // The id is fixed before the form opens, so the record added in submit and the payment after it
  // refer to the same expense.
  const id = stored?.id ?? newRecordId('exp');
  const initial = valuesOf(stored, start.placeId);
  const saved = await openFormDialog<Values, Values>({
    title: stored ? lang('Edit Expense', 'Hariri Matumizi') : lang('Record Expense', 'Rekodi Matumizi'),
    initial,
    body: ({ fields }) => (
      <>
        <PlaceField field={fields.placeId} />
        <TextField label={WORDS.description()} required field={fields.description} />
        <WordField label={WORDS.category()} options={expenseCategories()} field={fields.category} />
        <MoneyField label={WORDS.amount()} nullable min={1} required field={fields.amount} />
        <DateField label={WORDS.date()} required field={fields.date} />
        <PaymentMethodField field={fields.paidBy} />
        <CheckboxField
          label={
            mayPay()
              ? lang('Paid now: post it to Accounting', 'Imelipwa sasa: iingize kwenye Uhasibu')
              : lang('Request payment now', 'Omba malipo sasa')
          }
          wide
          field={fields.payNow}
        />
      </>
    ),
    submit(values) {
      // A new expense is stored as unpaid even when payNow is ticked; marking it paid is left to
      // the step after the dialog.
      if (!stored) {
        addRecords('expenses', { id, ...storedFields(values), paid: false });
        return succeed(values);
      }
      // A colleague may have paid it while the form was open.
      const current = findRecord('expenses', id);
      if (current && isExpensePaid(current)) return lang('Expense is already paid.', 'Matumizi yameshalipwa.');
      // Both sides go through storedFields, so spaces typed around a text do not count as a
      // change. If only the amount went from 500 to 700, only the amount is written, and a
      // colleague's edit to another field is not overwritten by the old value. A false result
      // means the record was not found.
      return changeRecord('expenses', id, changedFields(storedFields(initial), storedFields(values)))
        ? succeed(values)
        : lang('Expense not found.', 'Matumizi hayakupatikana.');
    },
  });
  // When the dialog is dismissed, saved is empty and neither branch runs. The saved message is
  // skipped when payment follows.
  if (saved?.payNow) await markExpensePaid(id);
  else if (saved) toast(lang('Expense saved.', 'Matumizi yamehifadhiwa.'));
}

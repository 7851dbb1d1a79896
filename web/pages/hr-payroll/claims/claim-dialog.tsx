/*
 * Opens the form for a new expense claim and posts it through hrData. The values pass a check on
 * amount and description, then are tidied and joined with the acting user's id. The employee and
 * the submitter are separate values, so a claim can be filed on a colleague's behalf.
 */
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { claimCategories } from '#features/hr/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { selectAnEmployee } from '../common-words.ts';

/**
 * Starts with today's date, the travel category and an amount of 0. No employee is preselected,
 * and the employee field carries its own message for that case.
 */
export function openClaimDialog() {
  return openFormDialog({
    id: 'newExpModal',
    messageId: 'exp-err',
    title: lang('New Claim', 'Dai Jipya'),
    submitLabel: lang('Submit Claim', 'Wasilisha Dai'),
    busyLabel: lang('Submitting…', 'Inawasilisha…'),
    initial: { employeeId: '', category: 'travel', amount: 0, description: '', expenseDate: today(), receiptUrl: '' },
    // Covers what an entered value can still get wrong: an amount of 0 or below, or a description
    // made only of spaces. The trim here matches the one in submit, so a description that passes
    // can't become empty when sent.
    validate: ({ amount, description }) =>
      (amount <= 0 || !description.trim()) &&
      lang('Amount and description are required.', 'Kiasi na maelezo vinahitajika.'),
    // Later keys replace the spread ones, so the trimmed texts win over the raw input. A blank
    // receipt link becomes undefined instead of an empty string, so no link is sent as a value.
    submit: (values) =>
      hrData.call('POST /hr-payroll/expense-claims', {
        body: {
          ...values,
          description: values.description.trim(),
          receiptUrl: values.receiptUrl.trim() || undefined,
          submittedByUserId: actingUserId(),
        },
      }),
    failure: lang('Failed to submit', 'Imeshindwa kuwasilisha'),
    success: lang('Expense claim submitted', 'Dai la matumizi limewasilishwa'),
    body: ({ fields }) => (
      <>
        <EmployeeField id="exp-emp" field={fields.employeeId} required={selectAnEmployee()} />
        <SelectField
          id="exp-cat"
          label={WORDS.category()}
          field={fields.category}
          options={claimCategories.options()}
        />
        <MoneyField id="exp-amt" label={WORDS.amount()} field={fields.amount} required />
        <DateField id="exp-date" label={WORDS.date()} field={fields.expenseDate} required />
        <TextField id="exp-desc" label={WORDS.description()} field={fields.description} required wide />
        <TextField
          id="exp-receipt"
          label={lang('Receipt link', 'Kiungo cha risiti')}
          type="url"
          placeholder="https://"
          field={fields.receiptUrl}
          wide
        />
      </>
    ),
  });
}

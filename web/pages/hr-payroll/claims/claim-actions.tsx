/*
 * Sends expense claims and the decisions on them through hrApi, and keeps the claim list in step.
 * Approval is a direct request, while rejection, reimbursement and a new claim each collect input
 * in a dialog first. The three decisions share one helper that builds the path and adds the acting
 * user. After a success the claims resource has to be refreshed, which approval does through
 * reload and the dialogs through onSaved.
 */
import { today } from '#contract/calendar-day.ts';
import type { ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { lang } from '#core/language.ts';
import { createResource } from '#core/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { readList } from '#core/session/tenant-api.ts';
import { filledIn, hrApi } from '#features/hr/hr-api.ts';
import { EmployeeField } from '#features/hr/people-fields.tsx';
import { claimCategories } from '#features/hr/terms.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { runRequest } from '#ui/run-request.ts';
import { selectAnEmployee } from '../common-words.ts';

/**
 * Module-level resource shared by the actions below. The second argument to readList is the
 * response key that holds the list.
 */
export const claims = createResource(() => readList<ExpenseClaim>('/hr-payroll/expense-claims', 'expenseClaims'));

/**
 * A function and not a constant, so the text is looked up when an action runs instead of once when
 * the module loads.
 */
const actionFailed = () => lang('Action failed', 'Kitendo kimeshindwa');

/**
 * Posts one decision on a claim; the action name is the last part of the path, so it must match
 * the server's route. The id is encoded so that a character such as a slash stays within its path
 * segment. The acting user is written after the body spread, so a body can't replace the reviewer.
 */
function review({ expenseClaimId }: ExpenseClaim, action: 'approve' | 'reject' | 'reimburse', body: object = {}) {
  return hrApi.post(`/hr-payroll/expense-claims/${encodeURIComponent(expenseClaimId)}/${action}`, {
    ...body,
    reviewedByUserId: actingUserId(),
  });
}

/**
 * Approves without a form or a confirmation text, sending only the reviewer in the body.
 */
export function approveClaim(claim: ExpenseClaim) {
  return runRequest({
    request: () => review(claim, 'approve'),
    success: lang('Claim approved', 'Dai limeidhinishwa'),
    failure: actionFailed(),
    reload: claims,
  });
}

/**
 * Asks for a reason before rejecting. Neither the field nor the dialog requires one, so the reason
 * may be left empty.
 */
export function rejectClaim(claim: ExpenseClaim) {
  return openFormDialog({
    title: lang('Reject Expense Claim', 'Kataa Dai la Matumizi'),
    size: 'small',
    danger: true,
    submitLabel: lang('Reject', 'Kataa'),
    busyLabel: lang('Rejecting…', 'Inakataa…'),
    initial: { rejectionReason: '' },
    // The form's only key, rejectionReason, is passed on under its own name, so renaming the field
    // would change the request.
    submit: (values) => review(claim, 'reject', values),
    failure: actionFailed(),
    success: lang('Claim rejected', 'Dai limekataliwa'),
    // Without this the list would go on showing the claim in its former status.
    onSaved: () => claims.invalidate(),
    body: ({ fields }) => (
      <TextAreaField
        label={lang('Reason', 'Sababu')}
        placeholder={lang('Why is this claim rejected?', 'Kwa nini dai hili linakataliwa?')}
        field={fields.rejectionReason}
      />
    ),
  });
}

/**
 * Marks a claim as paid, with an optional payment reference. This records a payment and its
 * reference; the form asks for no amount.
 */
export function reimburseClaim(claim: ExpenseClaim) {
  return openFormDialog({
    title: lang('Reimburse Claim', 'Lipa Dai'),
    description: lang('Record the payment reference', 'Rekodi kumbukumbu ya malipo'),
    size: 'small',
    submitLabel: lang('Mark Reimbursed', 'Weka Limelipwa'),
    busyLabel: lang('Saving…', 'Inahifadhi…'),
    initial: { reimbursementRef: '' },
    // The values go through filledIn here, whereas a rejection sends its reason exactly as typed.
    submit: (values) => review(claim, 'reimburse', filledIn(values)),
    failure: actionFailed(),
    success: lang('Claim reimbursed', 'Dai limelipwa'),
    onSaved: () => claims.invalidate(),
    body: ({ fields }) => (
      <TextField
        label={lang('Payment Reference', 'Kumbukumbu ya Malipo')}
        placeholder={lang('e.g. mobile-money txn / bank ref', 'mf. muamala wa simu / kumbukumbu ya benki')}
        hint={lang('The claim is also recorded in Expenses.', 'Dai pia linaingia kwenye Expenses.')}
        field={fields.reimbursementRef}
      />
    ),
  });
}

/**
 * Opens the form for a new claim. The amount starts at 0, which validate refuses, so a claim can't
 * be submitted until a positive amount is typed.
 */
export function openClaimDialog() {
  return openFormDialog({
    id: 'newExpModal',
    messageId: 'exp-err',
    title: lang('New Claim', 'Dai Jipya'),
    submitLabel: lang('Submit Claim', 'Wasilisha Dai'),
    busyLabel: lang('Submitting…', 'Inawasilisha…'),
    initial: { employeeId: '', category: 'travel', amount: 0, description: '', expenseDate: today(), receiptUrl: '' },
    // Refuses an amount of zero or less, or a description of only spaces. For example, 5000 with "
    // " gives the message, while 5000 with "Taxi" gives false and lets the form go on.
    validate: ({ amount, description }) =>
      (amount <= 0 || !description.trim()) &&
      lang('Amount and description are required.', 'Kiasi na maelezo vinahitajika.'),
    // The acting user is added as the submitter and may differ from the employee chosen in the
    // form, so one person can file a claim for another.
    submit: (values) =>
      hrApi.post('/hr-payroll/expense-claims', { ...filledIn(values), submittedByUserId: actingUserId() }),
    failure: lang('Failed to submit', 'Imeshindwa kuwasilisha'),
    success: lang('Expense claim submitted', 'Dai la matumizi limewasilishwa'),
    onSaved: () => claims.invalidate(),
    body: ({ fields }) => (
      <>
        <EmployeeField id="exp-emp" field={fields.employeeId} required={selectAnEmployee()} />
        <SelectField
          id="exp-cat"
          label={lang('Category', 'Kundi')}
          field={fields.category}
          options={claimCategories.options()}
        />
        <MoneyField id="exp-amt" label={lang('Amount', 'Kiasi')} field={fields.amount} />
        <DateField id="exp-date" label={lang('Date', 'Tarehe')} field={fields.expenseDate} />
        <TextField id="exp-desc" label={lang('Description', 'Maelezo')} field={fields.description} wide />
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

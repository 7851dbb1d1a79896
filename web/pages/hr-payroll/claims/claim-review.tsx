/*
 * Carries out the three decisions on an expense claim: approve, reject and reimburse. Each posts
 * to its own route, with the claim supplying the id for the path and the acting user added to the
 * body. Approval is sent at once, while the other two open a small dialog that names the claim and
 * asks for details. The reject dialog depends on the status of the claim it is given, so callers
 * should pass a current one.
 */
import { today } from '#contract/calendar-day.ts';
import type { ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { distinctName } from '#features/hr/people.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';

/**
 * Looked up per call, so the wording isn't fixed when the module loads.
 */
const actionFailed = () => lang('Action failed', 'Kitendo kimeshindwa');

/**
 * Reads the acting user at the moment of sending, because it is called inside the request
 * callbacks and not when a dialog opens.
 */
const reviewer = () => ({ reviewedByUserId: actingUserId() });

export function approveClaim(claim: ExpenseClaim) {
  return runRequest({
    // The whole claim is passed as params; the route names only expenseClaimId.
    request: () =>
      hrData.call('POST /hr-payroll/expense-claims/:expenseClaimId/approve', {
        params: claim,
        body: reviewer(),
      }),
    success: lang('Claim approved', 'Dai limeidhinishwa'),
    failure: actionFailed(),
  });
}

/** Also takes back an approval, or the payment of a reimbursed claim. */
export function rejectClaim(claim: ExpenseClaim) {
  // Formatted once, so the dialog's description and the warning about the books show the same
  // figure.
  const amount = formatMoney(claim.amount);
  return openFormDialog({
    title: lang('Reject Expense Claim', 'Kataa Dai la Matumizi'),
    description: dotted(claim.claimNumber, distinctName(claim), amount),
    size: 'small',
    danger: true,
    submitLabel: WORDS.reject(),
    busyLabel: lang('Rejecting…', 'Inakataa…'),
    initial: { rejectionReason: '' },
    // The reviewer is spread last, so a form value could not replace it. The reason is sent as
    // typed and may be empty.
    submit: (values) =>
      hrData.call('POST /hr-payroll/expense-claims/:expenseClaimId/reject', {
        params: claim,
        body: { ...values, ...reviewer() },
      }),
    failure: actionFailed(),
    success: lang('Claim rejected', 'Dai limekataliwa'),
    // The warning appears just for a reimbursed claim, since rejecting that one also removes an
    // expense already recorded. An outdated status would hide it.
    body: ({ fields }) => (
      <>
        {claim.status === 'reimbursed' && (
          <Notice tone="warning">
            {lang(
              `This claim is reimbursed. Rejecting it takes its expense of ${amount} out of the books.`,
              `Dai hili limeshalipwa. Ukilikataa, matumizi yake ya ${amount} yataondolewa kwenye vitabu.`,
            )}
          </Notice>
        )}
        <TextAreaField
          label={WORDS.reason()}
          placeholder={lang('Why is this claim rejected?', 'Kwa nini dai hili linakataliwa?')}
          field={fields.rejectionReason}
        />
      </>
    ),
  });
}

/**
 * Records the payment of a claim, with an optional reference and a payment date that can't be
 * later than today.
 */
export function reimburseClaim(claim: ExpenseClaim) {
  return openFormDialog({
    title: dotted(lang('Reimburse Claim', 'Lipa Dai'), claim.claimNumber, distinctName(claim)),
    description: lang('Record the payment reference', 'Rekodi kumbukumbu ya malipo'),
    size: 'small',
    submitLabel: lang('Mark Reimbursed', 'Weka Kuwa Limelipwa'),
    busyLabel: WORDS.saving(),
    initial: { reimbursementRef: '', payDate: today() },
    // The date is sent only when it differs from today at the time of submitting; otherwise the
    // spread of false adds no key. A form opened on the 4th and submitted unchanged on the 5th
    // therefore sends the 4th. A blank reference is sent as undefined.
    submit: ({ reimbursementRef, payDate }) =>
      hrData.call('POST /hr-payroll/expense-claims/:expenseClaimId/reimburse', {
        params: claim,
        body: {
          reimbursementRef: reimbursementRef.trim() || undefined,
          ...(payDate !== today() && { payDate }),
          ...reviewer(),
        },
      }),
    failure: actionFailed(),
    success: lang('Claim reimbursed', 'Dai limelipwa'),
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Payment Reference', 'Kumbukumbu ya Malipo')}
          placeholder={lang('e.g. mobile-money txn / bank ref', 'mf. muamala wa simu / kumbukumbu ya benki')}
          hint={lang('The claim is also recorded in Expenses.', 'Dai pia linaingia kwenye Matumizi.')}
          field={fields.reimbursementRef}
        />
        <DateField label={lang('Payment Date', 'Tarehe ya Malipo')} field={fields.payDate} required max={today()} />
      </>
    ),
  });
}

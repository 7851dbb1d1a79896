/*
 * Records a payment that was entered as an expense as a loan repayment instead. The active loans
 * are fetched, one is settled on, its detail is loaded, and the repayment dialog opens with the
 * expense's figures proposed. The answer tells the caller how it ended: 'saved' when a repayment
 * was recorded, 'left' when there was a loan but nothing was recorded, and undefined when no
 * active loan was found.
 */
import type { Loan } from '#contract/accounting/loan.ts';
import { sourceAccountCode } from '#contract/accounting/payment-source.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { succeed } from '#core/requests/request.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { accountingData } from '../accounting-api.ts';
import type { ExpenseValues } from '../expenses/expense-values.ts';
import { expenseTotal } from '../expenses/expense-values.ts';
import { fetchLoan } from './loan-requests.ts';
import { recordRepayment } from './repayment-dialog.tsx';

/**
 * Nothing is sent to the server here. The dialog expects a request result from submit, so the loan
 * found in the list is wrapped as a success.
 */
function chooseLoan(loans: Loan[]): Promise<Loan | undefined> {
  return openFormDialog({
    title: lang('Which loan was paid?', 'Ni mkopo upi uliolipwa?'),
    size: 'small',
    submitLabel: lang('Continue', 'Endelea'),
    initial: { loanId: loans[0]?.loanId ?? '' },
    submit: ({ loanId }) => Promise.resolve(succeed(loans.find((loan) => loan.loanId === loanId))),
    body: ({ fields }) => (
      <SelectField
        label={lang('Loan', 'Mkopo')}
        field={fields.loanId}
        options={loans.map(({ loanId, providerName, reference, principal, currencyCode }) => ({
          value: loanId,
          label: dotted(providerName, reference, formatMoney(principal, currencyCode)),
        }))}
      />
    ),
  });
}

/** Money for a loan that was begun as an expense. Answers nothing where the company has no loan to repay. */
export async function repayLoan(values: ExpenseValues): Promise<'saved' | 'left' | undefined> {
  // A branch also pays what the head office borrowed.
  const register = await accountingData.call('GET /accounting/loans', { headers: headersAt({ branchId: 'all' }) });
  // Pending, settled and cancelled loans are not offered.
  const open = register.ok
    ? register.data.loans.map(({ loan }) => loan).filter(({ status }) => status === 'active')
    : [];
  if (open.length === 0) return undefined;
  // The question is asked only when there is a choice; a single active loan is taken at once.
  const loan = open.length > 1 ? await chooseLoan(open) : open[0];
  const detail = loan && (await fetchLoan(loan));
  // Reached when no loan was chosen or its detail could not be loaded. The dialog needs the
  // schedule and progress from that detail, which the register's loan alone does not carry.
  if (!loan || !detail?.ok) return 'left';

  const account = sourceAccountCode(values.paymentMethod);
  // Maps the account the money came from to a repayment method. An account other than these two,
  // or none at all, becomes a bank transfer.
  const methods: Partial<Record<string, string>> = { [ACCOUNT.cash]: 'cash', [ACCOUNT.mobileMoney]: 'mobile_money' };
  // The total is proposed only in the loan's own currency, since 500 in one currency is not 500 in
  // another. When it is left out, or is 0, the dialog keeps the instalment it proposes itself.
  const amount = expenseTotal(values);
  const saved = await recordRepayment(detail.data, {
    ...(amount && values.currencyCode === loan.currencyCode && { amount }),
    paidOn: values.issueDate,
    paymentMethod: (account && methods[account]) ?? 'bank_transfer',
    reference: values.referenceNumber,
  });
  if (!saved) return 'left';
  toast(lang('Repayment recorded.', 'Rejesho limerekodiwa.'));
  return 'saved';
}

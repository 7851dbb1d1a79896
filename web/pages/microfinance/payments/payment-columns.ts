/*
 * Defines the table columns and row actions for payments, so that lists of them look and behave
 * alike. Columns come back by name, which lets a list choose their order and put its own between
 * them. The row actions load the dialog code only when one is run.
 */
import type { Payment } from '#contract/microfinance/loans/loan.ts';
import { lang } from '#core/language.ts';
import { paymentMethods, statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { amountColumn, badgeColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { mfCan } from '../access.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';

/**
 * Limits partColumn to amount fields, so a text field such as the method cannot be summed by
 * mistake.
 */
type Part = 'totalAmount' | 'principalApplied' | 'interestApplied' | 'penaltyApplied';

/** A reversed payment keeps its row, and adds nothing to the totals. */
function partColumn(header: string, part: Part, look?: Pick<Column<Payment>, 'strong' | 'phone' | 'saidElsewhere'>) {
  // Cell and total read differently: with 5,000 confirmed and 2,000 reversed, both rows show their
  // amount and the total is 5,000.
  const total = (payment: Payment) => (payment.status === 'reversed' ? 0 : payment[part]);
  return amountColumn<Payment>(header, (payment) => payment[part], { total, ...look });
}

export function paymentColumns() {
  return {
    number: textColumn<Payment>(lang('Payment #', 'Namba ya Malipo'), (payment) => payment.paymentNumber, {
      strong: true,
      nowrap: true,
    }),
    total: partColumn(WORDS.total(), 'totalAmount', { strong: true }),
    principal: partColumn(LOAN_WORDS.principal(), 'principalApplied', { phone: 'hidden' }),
    interest: partColumn(LOAN_WORDS.interest(), 'interestApplied', { phone: 'hidden' }),
    penalty: partColumn(LOAN_WORDS.penalty(), 'penaltyApplied', {
      phone: 'hidden',
      // Few payments have one.
      saidElsewhere: ({ penaltyApplied }) => !penaltyApplied,
    }),
    method: textColumn<Payment>(WORDS.method(), (payment) => paymentMethods.label(payment.method), { phone: 'hidden' }),
    date: dateColumn<Payment>(WORDS.date(), (payment) => payment.paymentDate?.slice(0, 10)),
    status: badgeColumn<Payment>(WORDS.status(), (payment) => statusLook(payment.status), {
      detail: (payment) => payment.reversalReason,
    }),
  };
}

const dialogs = () => import('./payment-actions.tsx');

/**
 * Editing needs only its permission, also for a reversed payment. Reversing has its own permission
 * and a confirmed status, so a payment cannot be offered for reversal twice.
 */
export function paymentActions(payment: Payment) {
  return [
    mfCan('record_payment') && {
      label: WORDS.edit(),
      // If forDialog yields nothing, the optional call skips the dialog.
      run: async () => void (await forDialog(dialogs()))?.editPayment(payment),
    },
    mfCan('reverse_payment') &&
      payment.status === 'confirmed' && {
        label: lang('Reverse', 'Batilisha'),
        danger: true,
        run: async () => void (await forDialog(dialogs()))?.reversePayment(payment),
      },
  ];
}

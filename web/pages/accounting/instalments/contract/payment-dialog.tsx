/*
 * Opens the form in which a payment against one contract is entered, and reports what came of it.
 * The debt passed in does two jobs: its figures suggest the amount, and they are shown above the
 * fields for comparison. On submit the values go to postReceipt, whose failed results already
 * carry a worded message. On success the toast depends on whether the receipt also reached the
 * books.
 */
import type { CollectionRow, Position, ReceiptInput } from '#contract/accounting/instalment-sale.ts';
import { today } from '#contract/calendar-day.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { methods } from '#features/instalments/schedule-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { postReceipt, refusalText } from '../instalment-requests.ts';
import { isOutOfBooks } from '../receipt-columns.tsx';

type Debt = Pick<CollectionRow, 'contractId' | 'contractNumber' | 'customerName' | 'currency'> & Partial<Position>;

export function receivePayment(debt: Debt) {
  // The Position half of Debt is optional, so a caller may know no more than the contract and the
  // buyer. Three figures default to 0 to keep the sum below a number; depositOutstanding may stay
  // undefined because the || chain passes over it.
  const { currency, arrearsAmount = 0, penaltyOutstanding = 0, depositOutstanding, nextDueAmount = 0 } = debt;
  const money = (amount: number | undefined) => formatMoney(amount, currency);
  // The suggested amount takes the first of overdue, deposit and next due that is not 0, then adds
  // the late fees. With 50,000 overdue, 30,000 next due and 2,000 in fees it is 52,000; with
  // nothing overdue and no deposit open it is 32,000.
  const initial: Required<ReceiptInput> = {
    amount: roundMoney((arrearsAmount || depositOutstanding || nextDueAmount) + penaltyOutstanding),
    paidAt: today(),
    method: 'cash',
    provider: '',
    reference: '',
    payerName: '',
  };

  return openFormDialog({
    title: lang('Receive payment', 'Pokea malipo'),
    description: `${debt.contractNumber} · ${debt.customerName}`,
    submitLabel: lang('Record payment', 'Rekodi malipo'),
    messageId: 'csErr2',
    initial,
    submit: (values) => postReceipt(debt.contractId, values),
    // A saved payment can still have failed to reach the books, so the receipt number is given in
    // both cases. The second toast has the error tone and adds the sync error where there is one,
    // because the payment itself must not be entered again.
    onSaved({ payment }) {
      const { receiptNumber, accountingSync } = payment;
      const recorded = lang(`Receipt ${receiptNumber} recorded.`, `Risiti ${receiptNumber} imerekodiwa.`);
      if (!isOutOfBooks(payment)) return toast(recorded);
      const notPosted = lang('It is not in the books yet.', 'Bado haijaingia kwenye hesabu.');
      toast(`${recorded} ${notPosted} ${accountingSync?.error ?? ''}`, 'error');
    },
    body: ({ fields }) => (
      <>
        <Facts
          facts={[
            { label: WORDS.balance(), value: money(debt.balance) },
            arrearsAmount && { label: lang('Overdue', 'Kilichochelewa'), value: money(arrearsAmount), tone: 'danger' },
            penaltyOutstanding && { label: lang('Late fees', 'Ada za kuchelewa'), value: money(penaltyOutstanding) },
          ]}
        />
        <MoneyField
          label={WORDS.amount()}
          field={fields.amount}
          currency={currency}
          required={refusalText('amount_required')}
        />
        <DateField label={WORDS.date()} field={fields.paidAt} max={today()} required />
        <SelectField label={WORDS.method()} field={fields.method} options={methods.options()} />
        <TextField label={lang('Network or bank', 'Mtandao au benki')} field={fields.provider} />
        <TextField label={WORDS.reference()} field={fields.reference} />
        <TextField label={lang('Paid by', 'Mlipaji')} placeholder={debt.customerName} field={fields.payerName} />
      </>
    ),
  });
}

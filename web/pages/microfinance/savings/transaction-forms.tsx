/*
 * Holds the dialogs that record, edit and reverse a savings transaction. Recording first compares
 * a given reference with earlier transactions of the account and then posts. Editing touches the
 * paperwork alone; amount, type, date and method are put right by reversing the transaction and
 * recording it again. The repeat check and the edit dialog both read the account's transactions
 * through readTransactions.
 */
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import { today } from '#contract/calendar-day.ts';
import type { PayoutMethod } from '#contract/microfinance/loans/loan.ts';
import type { SavingsAccount, SavingsTransaction } from '#contract/microfinance/office/savings.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { textsOf } from '#features/microfinance/form-values.ts';
import { paymentMethods } from '#features/microfinance/terms.ts';
import { mayRecordAgain } from '#features/repeated-payment.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { isReason, saveChanges, withEditReason } from '../ask-reason.tsx';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { clientInFull, ownName } from '../names.ts';
import { SAVINGS_WORDS } from './savings-words.ts';

/**
 * The methods offered when recording. The starting method in NO_MOVEMENT must be one of them, or
 * the field would begin with a value it does not offer.
 */
const METHODS = ['cash', 'mobile_money', 'bank_transfer'] as const;

/**
 * Starting values of the recording form. The amount of 0 does not pass validation, so a sum has to
 * be entered. The written-out type lets method hold other payout methods than 'cash'.
 */
const NO_MOVEMENT: { amount: number; method: PayoutMethod; reference: string; description: string } = {
  amount: 0,
  method: 'cash',
  reference: '',
  description: '',
};

/** Who takes all of it gets the interest until yesterday as well. */
function interestToo(credited = 0): string {
  // Interest below 1, or none in the reply, adds nothing to the message: 0.4 gives an empty
  // string, while 1250 gives a sentence with the formatted sum. The text starts with a full stop
  // because it is joined straight to the amount before it.
  const interest = formatMoney(credited);
  return credited < 1 ? '' : lang(`. Pay out ${interest} of interest too.`, `. Lipa pia riba ya ${interest}.`);
}

/**
 * Needs no more than the account id, which a transaction carries as well; isNew passes an account
 * and the edit dialog passes a transaction.
 */
async function readTransactions({ savingsAccountId }: Pick<SavingsAccount, 'savingsAccountId'>) {
  const params = { savingsAccountId };
  const read = await lendingData.call('GET /mf/savings/accounts/:savingsAccountId', { params, bare: true });
  return mapResult(read, ({ transactions = [] }) => transactions);
}

/**
 * Resolves to false when the movement should not be recorded, and the submit step then stops
 * before posting.
 */
async function isNew(
  account: SavingsAccount,
  movement: { reference: string; amount: number },
  transactionType: SavingsTransaction['transactionType'],
): Promise<boolean> {
  // Without a reference there is nothing to compare, so no request is sent. Spaces alone count as
  // none.
  if (!movement.reference.trim()) return true;
  const read = await readTransactions(account);
  // Compares with confirmed transactions of the same kind. A reversed deposit is left out, so the
  // same receipt can be entered again after a reversal, and a withdrawal does not clash with a
  // deposit. A failed read is passed on as an empty list.
  const standing = (read.ok ? read.data : []).filter(
    (one) => one.transactionType === transactionType && one.status === 'confirmed',
  );
  // Gives each entry its date under the name day as well, for mayRecordAgain.
  const earlier = standing.map((one) => ({ ...one, day: one.transactionDate }));
  return mayRecordAgain(account.accountNumber, movement, earlier);
}

/**
 * Serves both directions with one form. The kind is fixed by the caller and is not a field, so it
 * cannot be changed while the dialog is open.
 */
export function recordSavingsTransaction(account: SavingsAccount, transactionType: 'deposit' | 'withdrawal') {
  const { savingsAccountId, clientId } = account;
  const isDeposit = transactionType === 'deposit';
  return openFormDialog({
    title: isDeposit ? lang('Record Deposit', 'Rekodi Amana') : lang('Record Withdrawal', 'Rekodi Utoaji'),
    description: dotted(
      clientInFull(account),
      account.accountNumber,
      `${SAVINGS_WORDS.available()} ${formatMoney(account.availableBalance)}`,
    ),
    submitLabel: isDeposit ? lang('Save Deposit', 'Hifadhi Amana') : lang('Save Withdrawal', 'Hifadhi Utoaji'),
    initial: { ...NO_MOVEMENT, transactionDate: today() },
    // Zero and negative amounts are refused for both kinds; false stands for no error.
    validate: ({ amount }) => ({
      amount: amount <= 0 && lang('Enter an amount above zero.', 'Weka kiasi zaidi ya sifuri.'),
    }),
    // Reference and description are split off to be trimmed, leaving amount, method and date in
    // movement. The check must finish before the post: when isNew gives false, the function
    // returns undefined and nothing is sent.
    async submit({ reference, description, ...movement }) {
      if (!(await isNew(account, { reference, ...movement }, transactionType))) return undefined;
      // Blank notes go out as undefined, so "  " is not stored as text, and " A17 " is sent as
      // "A17".
      const notes = { reference: reference.trim() || undefined, description: description.trim() || undefined };
      // A deposit is sent as typed. A withdrawal passes through exactPayment with the available
      // balance from the account this dialog was opened with, not one read again at this point.
      const body = {
        ...movement,
        amount: isDeposit ? movement.amount : exactPayment(movement.amount, account.availableBalance, BASE_CURRENCY),
        ...notes,
        savingsAccountId,
        clientId,
        transactionType,
        performedByUserId: actingUserId(),
      };
      return lendingData.call('POST /mf/savings/transactions', { body });
    },
    // Interest credited is known from the reply alone, so the user learns of the extra sum to pay
    // out after saving.
    success: ({ interestCredited }, { amount }) =>
      `${isDeposit ? 'Deposit' : 'Withdrawal'} recorded! ${formatMoney(amount)}${interestToo(interestCredited)}`,
    failure: errorAndReason(),
    // The latest date offered is today, so a transaction can be dated back but not ahead.
    body: ({ fields }) => (
      <>
        <MoneyField label={lang('Amount (TZS)', 'Kiasi (TZS)')} required field={fields.amount} />
        <SelectField
          label={WORDS.method()}
          options={METHODS.map((value) => ({ value, label: paymentMethods.label(value) }))}
          field={fields.method}
        />
        <DateField label={WORDS.date()} required max={today()} field={fields.transactionDate} />
        <TextField
          label={lang('Reference (receipt / M-Pesa / bank)', 'Rejea (risiti / M-Pesa / benki)')}
          field={fields.reference}
        />
        <TextAreaField
          label={WORDS.description()}
          hint={lang(`Recorded as you (${ownName()}).`, `Inarekodiwa kama wewe (${ownName()}).`)}
          rows={2}
          wide
          field={fields.description}
        />
      </>
    ),
  });
}

/**
 * Picks the three texts that may be edited. The form's starting values and editedRecord both use
 * it, so the two have the same shape when they are compared.
 */
const paperworkOf = (transaction: SavingsTransaction) => ({
  ...textsOf(['reference', 'mobileMoneyTransactionId', 'description'], transaction),
});

/**
 * The transaction is read by way of its account's whole list, and 'transactionId' is the key that
 * tells it from the others. The body carries the paperwork and the reason, with no amount or date
 * in it.
 */
export function editSavingsTransaction(transaction: SavingsTransaction) {
  const number = transaction.transactionNumber;
  return openFormDialog({
    title: lang(`Edit ${number}`, `Hariri ${number}`),
    submitLabel: saveChanges(),
    initial: paperworkOf(transaction),
    record: editedRecord(() => readTransactions(transaction), 'transactionId', transaction, paperworkOf),
    submit: withEditReason(lang(`transaction ${number}`, `muamala ${number}`), (values, editReason) =>
      lendingData.call('PUT /mf/savings/transactions/:transactionId', {
        bare: true,
        params: transaction,
        body: { ...values, editReason },
      }),
    ),
    success: lang('Transaction updated.', 'Muamala umesasishwa.'),
    failure: errorAndReason(),
    // The mobile-money ID has a field here but not in the recording form, which offers a single
    // reference.
    body: ({ fields }) => (
      <>
        <TextField label={lang('Reference', 'Rejea')} field={fields.reference} />
        <TextField
          label={lang('Mobile-money transaction ID', 'Kitambulisho cha muamala wa simu')}
          field={fields.mobileMoneyTransactionId}
        />
        <TextAreaField
          label={WORDS.description()}
          hint={lang(
            'Amount, type, date and method are part of the books — Reverse and record again to change them.',
            'Kiasi, aina, tarehe na njia ni sehemu ya hesabu — Batilisha na urekodi upya kuzibadilisha.',
          )}
          rows={2}
          wide
          field={fields.description}
        />
      </>
    ),
  });
}

/**
 * By the time this runs the reversal itself has been accepted. A glError means that just the
 * ledger entry failed, so the message says both things and is shown as an error; reported as a
 * plain failure, it would invite a second reversal.
 */
function announceReversal({ glError }: { glError?: string }): void {
  if (!glError) return toast(lang('Transaction reversed.', 'Muamala umebatilishwa.'));
  toast(
    lang(
      `Reversed — but the ledger entry failed: ${glError}`,
      `Imebatilishwa — lakini kiingilio cha hesabu kimeshindwa: ${glError}`,
    ),
    'error',
  );
}

/**
 * Asks for a reason and nothing else, and does not send an amount: the transaction id in the path
 * says what is to be reversed.
 */
export function reverseSavingsTransaction(transaction: SavingsTransaction) {
  return openFormDialog({
    title: lang(`Reverse ${transaction.transactionNumber}`, `Batilisha ${transaction.transactionNumber}`),
    size: 'small',
    danger: true,
    submitLabel: lang('Reverse', 'Batilisha'),
    initial: { reason: '' },
    validate: ({ reason }) => ({ reason: !isReason(reason) && lang('Enter a reason.', 'Andika sababu.') }),
    // The form values are the request body as they stand, so a field added to this form would be
    // posted as well.
    submit: (body) =>
      lendingData.call('POST /mf/savings/transactions/:transactionId/reverse', {
        bare: true,
        params: transaction,
        body,
        updates: true,
      }),
    onSaved: announceReversal,
    failure: errorAndReason(),
    body: ({ fields }) => (
      <TextField
        label={lang('Reason (e.g. entered twice)', 'Sababu (mf. iliingizwa mara mbili)')}
        hint={lang(
          'The balance is put back and the opposite ledger entry is posted. Both stay on record.',
          'Salio linarudishwa na kiingilio kinyume kinawekwa kwenye hesabu. Vyote vinabaki kwenye kumbukumbu.',
        )}
        required
        field={fields.reason}
      />
    ),
  });
}

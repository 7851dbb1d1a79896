/*
 * Opens the three dialogs that change payments: recording one, correcting its paperwork and
 * reversing it. Recording first compares a referenced payment with those already confirmed on the
 * loan, and sends the request only if that check agrees. Editing reaches only the reference,
 * transaction id, receiver and notes; a wrong amount, date or method calls for a reversal and a
 * new record. What was last saved is kept in a module variable, so it lasts across dialogs until
 * the page is reloaded.
 */
import { signal } from '@preact/signals';
import { today } from '#contract/calendar-day.ts';
import { type Loan, type Payment, PAYMENT_METHODS, type PaymentMethod } from '#contract/microfinance/loans/loan.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { headersAt } from '#core/session/fetch/request-headers.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { paymentMethods } from '#features/microfinance/terms.ts';
import { mayRecordAgain } from '#features/repeated-payment.ts';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { isReason, saveChanges, withEditReason } from '../ask-reason.tsx';
import { errorAndReason, lendingData, payments, serverReason } from '../lending-data.ts';
import { LOAN_WORDS } from '../loans/loan-words.ts';
import { repaymentPosition } from '../loans/repayment-position.ts';
import { staffOptions } from '../names.ts';
import { LoanField, StaffField } from '../pickers/record-pickers.tsx';

/** A cashier enters a day's payments one after another, so these three stay as they were last saved; the date, that day. */
let lastEntry: { paymentDate: string; method: PaymentMethod; receivedByUserId: string; enteredOn: string } | undefined;

const receivedBy = () => lang('Received by', 'Alipokea');

/**
 * The chosen loan and the form's loanId are held separately and can differ for a while, for
 * instance after the field is cleared. Comparing the ids keeps the hint from showing one
 * borrower's name and balance beside another loan.
 */
function standing(loan: Loan | undefined, loanId: string): string | undefined {
  return loan?.loanId === loanId
    ? dotted(loan.clientName, formatPhone(loan.clientPhone), repaymentPosition(loan)?.line)
    : undefined;
}

/**
 * Answers whether the payment may be sent. Without a reference there is nothing to recognise a
 * repeat by, so it passes at once and no list is loaded.
 */
async function isNew({ loanId, ...payment }: Pick<Payment, 'loanId' | 'reference'> & { amount: number }, loan?: Loan) {
  if (!payment.reference?.trim()) return true;
  payments.renew(60_000);
  // The load has to finish before payments.data is read, or the comparison would run on the list
  // as it stood before, missing a payment entered a moment ago.
  await payments.load();
  // Reversed payments are left out, so recording a payment again after reversing it does not count
  // as a repeat.
  const standing = (payments.data ?? []).filter((one) => one.loanId === loanId && one.status === 'confirmed');
  const earlier = standing.map((one) => ({ ...one, amount: one.totalAmount, day: one.paymentDate }));
  // The loan number is for naming the loan: first from the picked loan, then from an earlier
  // payment on it, and as a last resort the bare id.
  return mayRecordAgain(loan?.loanNumber ?? standing[0]?.loanNumber ?? loanId, payment, earlier);
}

/**
 * Started from a loan, the form begins with today's date; started without one, it reuses the last
 * date if that entry was made today. A payment dated Monday and saved on Wednesday makes the next
 * form start at Monday, but on Thursday it starts at Thursday. Method and receiver carry over in
 * both cases and on later days too.
 */
export function recordPayment(loan?: Loan) {
  // Holds the whole loan, while the form keeps only its id. The hint, the shown loan number and
  // the repeat check need the rest, and as a signal it redraws the form body when another loan is
  // picked.
  const picked = signal(loan);
  return openFormDialog({
    id: 'modal-record-payment',
    title: LOAN_WORDS.recordPayment(),
    submitLabel: LOAN_WORDS.recordPayment(),
    initial: {
      loanId: loan?.loanId ?? '',
      amount: 0,
      paymentDate: (!loan && lastEntry?.enteredOn === today() && lastEntry.paymentDate) || today(),
      method: lastEntry?.method ?? 'cash',
      receivedByUserId: lastEntry?.receivedByUserId ?? actingUserId(),
      reference: '',
      notes: '',
    },
    // Rejects the starting amount of 0 as well as negative ones.
    validate: ({ amount }) => ({ amount: amount <= 0 && lang('Enter a valid amount.', 'Weka kiasi sahihi.') }),
    // A refusal from isNew ends in undefined, and no payment request goes out. Otherwise blank
    // reference and notes are left undefined instead of being stored as spaces, and an empty
    // receiver is sent as "system".
    async submit({ reference, notes, ...received }) {
      if (!(await isNew({ reference, ...received }, picked.value))) return undefined;
      return lendingData.call('POST /mf/payments', {
        body: {
          ...received,
          receivedByUserId: received.receivedByUserId || 'system',
          reference: reference.trim() || undefined,
          notes: notes.trim() || undefined,
        },
        bare: true,
      });
    },
    failure: errorAndReason(),
    // Number and balance come from the server's answer, so the balance shown is the one after this
    // payment.
    success: (saved) =>
      [
        `${lang('Payment received! Number:', 'Malipo yamepokelewa! Namba:')} ${saved.payment.paymentNumber}`,
        `${lang('Loan balance:', 'Mkopo umebaki:')} ${formatMoney(saved.loan.outstandingPrincipal)}`,
      ].join('\n'),
    // enteredOn is the day of saving, not the payment date. Recorded only after a save, so an
    // abandoned form does not change the next one's start.
    onSaved: (_saved, values) => (lastEntry = { ...values, enteredOn: today() }),
    body: ({ fields }) => (
      <>
        <LoanField
          id="rp-loan-search"
          label={LOAN_WORDS.loan()}
          valueLabel={picked.value?.loanNumber}
          hint={standing(picked.value, fields.loanId.value)}
          onSelect={(option) => (picked.value = option.loan)}
          field={fields.loanId}
          required={lang('Pick the loan.', 'Chagua mkopo.')}
          wide
        />
        <MoneyField id="rp-amount" label={WORDS.amount()} field={fields.amount} autoFocus={Boolean(loan)} required />
        <DateField id="rp-date" label={WORDS.date()} field={fields.paymentDate} max={today()} required />
        <SelectField
          id="rp-method"
          label={WORDS.method()}
          field={fields.method}
          options={PAYMENT_METHODS.map((value) => ({ value, label: paymentMethods.label(value) }))}
        />
        <TextField id="rp-reference" label={WORDS.reference()} field={fields.reference} />
        <StaffField
          label={receivedBy()}
          noMatch={lang(
            'No matching user - enter a User ID directly',
            'Hakuna mtumiaji - andika User ID moja kwa moja',
          )}
          field={fields.receivedByUserId}
          wide
        />
        <TextAreaField id="rp-notes" label={WORDS.notes()} field={fields.notes} rows={2} wide />
      </>
    ),
  });
}

/**
 * Serves as the starting values and as the mapping for the re-read record, so both sides are
 * compared in one shape. Null texts become empty strings there, which keeps an absent note from
 * looking like a change.
 */
const paperworkOf = (payment: Payment) => ({
  reference: payment.reference ?? '',
  mobileMoneyTransactionId: payment.mobileMoneyTransactionId ?? '',
  receivedByUserId: payment.receivedByUserId || 'system',
  notes: payment.notes ?? '',
});

/**
 * The edit reason is asked for by withEditReason and travels in the body beside the four fields;
 * the payment itself supplies the paymentId for the path.
 */
export function editPayment(payment: Payment) {
  const { paymentNumber } = payment;
  return openFormDialog({
    title: lang(`Edit payment ${paymentNumber}`, `Hariri malipo ${paymentNumber}`),
    size: 'small',
    submitLabel: saveChanges(),
    initial: paperworkOf(payment),
    record: editedRecord(
      () => lendingData.rows('GET /mf/payments', 'payments?', { headers: headersAt(payment) }),
      'paymentId',
      payment,
      paperworkOf,
    ),
    submit: withEditReason(lang(`payment ${paymentNumber}`, `malipo ${paymentNumber}`), (paperwork, editReason) =>
      lendingData.call('PUT /mf/payments/:paymentId', {
        params: payment,
        body: { ...paperwork, editReason },
        bare: true,
      }),
    ),
    failure: errorAndReason(),
    success: lang('Payment updated.', 'Malipo yamesasishwa.'),
    // The receiver passes through paperworkOf here, so a payment without one offers "system" as a
    // choice. Handing over the raw empty value could make staffOptions fall back to the acting
    // user, who would not match the selected value.
    body: ({ fields }) => (
      <>
        <TextField label={lang('Reference number', 'Namba ya rejea')} field={fields.reference} />
        <TextField
          label={lang('Mobile-money transaction ID', 'Kitambulisho cha muamala wa simu')}
          field={fields.mobileMoneyTransactionId}
        />
        <SelectField
          label={receivedBy()}
          field={fields.receivedByUserId}
          options={staffOptions(paperworkOf(payment).receivedByUserId)}
        />
        <TextAreaField
          label={WORDS.notes()}
          hint={lang(
            'Amount, date and method are part of the books — to change them, Reverse this payment and record it again.',
            'Kiasi, tarehe na njia ni sehemu ya hesabu — kuzibadilisha, Batilisha malipo haya na uyarekodi upya.',
          )}
          field={fields.notes}
          rows={2}
        />
      </>
    ),
  });
}

/**
 * The reason is the only input, since the payment is identified by the path. Its own validation
 * and request are used instead of withEditReason, because here the reason is the form.
 */
export function reversePayment(payment: Payment) {
  const reverse = lang('Reverse payment', 'Batilisha malipo');
  return openFormDialog({
    title: `${reverse} ${payment.paymentNumber}`,
    size: 'small',
    danger: true,
    submitLabel: reverse,
    initial: { reason: '' },
    // isReason decides what is enough of a reason; the text is trimmed only when it is sent.
    validate: ({ reason }) => ({ reason: !isReason(reason) && lang('Enter a reason.', 'Andika sababu.') }),
    submit: ({ reason }) =>
      lendingData.call('POST /mf/payments/:paymentId/reverse', {
        params: payment,
        body: { reason: reason.trim() },
        updates: true,
      }),
    failure: serverReason(),
    success: lang('Payment reversed and the loan updated.', 'Malipo yamebatilishwa na mkopo umesasishwa.'),
    body: ({ fields }) => (
      <TextField
        label={lang('Reason (e.g. entered twice)', 'Sababu (mf. yaliingizwa mara mbili)')}
        field={fields.reason}
      />
    ),
  });
}

/*
 * Opens the dialogs that take a deposit, take a payment on a folio, or give money back. A deposit
 * and a payment each describe themselves as a Receiving and share receiveMoney, which records the
 * money through recordOnce and hands it to Payments only after it was saved. recordOnce compares
 * totals first, so money taken by someone else meanwhile is noticed before more is recorded. A
 * refund has its own form, with a hint on how the sum divides between guest and company.
 */
import type { HandedPayment } from '#contract/hotel/hotel-requests.ts';
import { refundSides, surplusOf } from '#contract/hotel/refund-sides.ts';
import type { Folio, PaymentInput, ReceiptInput, Reservation } from '#contract/hotel/stays.ts';
import { roundMoney } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { fail, mapResult, type Result } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { reportHandOff } from '../hand-offs.ts';
import { hotelData } from '../hotel-data.ts';
import { addFolioPayment, paymentsRecordPayment, refundGuest, takeDeposit } from '../hotel-writes.ts';
import { failedElsewhere, HOTEL_WORDS, paymentMethods } from '../terms.ts';

/**
 * Holds what differs between a deposit and a folio payment. The figures in paid and readPaid must
 * come from the same total, or recordOnce would report a difference that nobody paid.
 */
interface Receiving {
  title: string;
  payer: string;
  amount: number;
  isFromCompany: boolean;
  success: string;
  /** As the form opens on it, and as it stands when the form is saved. */
  paid: number;
  readPaid: () => Promise<Result<number>>;
  record: (payment: ReceiptInput) => Promise<Result>;
  /**
   * The amount and method are left out because they are known only once the form is saved, and are
   * added then.
   */
  handOff: Omit<HandedPayment, keyof PaymentInput>;
}

/**
 * Serves refunds as well as receipts. A form that opens with 0 therefore cannot be saved until a
 * sum is typed.
 */
function checkPayment({ amount }: PaymentInput) {
  return { amount: amount <= 0 && lang('Amount must be > 0', 'Kiasi kiwe zaidi ya 0') };
}

function PaymentFields({ fields, hint }: { fields: Fields<PaymentInput>; hint?: string | undefined }) {
  return (
    <>
      <MoneyField label={WORDS.amount()} field={fields.amount} hint={hint} required />
      <SelectField label={WORDS.method()} field={fields.method} options={paymentMethods.options()} />
    </>
  );
}

/** A colleague may have taken the same money meanwhile. That is told once: saved again, it is another payment. */
function recordOnce({ paid, readPaid, record }: Receiving): Receiving['record'] {
  // Kept for as long as the dialog is open. Say it opens at 100 and a colleague takes 50: the
  // first save reads 150, reports 50 and moves this to 150. The second save reads 150 again, finds
  // nothing new and records the payment.
  let seen = paid;
  return async (payment) => {
    const now = await readPaid();
    // A failed read does not hold the payment back, and neither does a total that went down.
    if (now.ok && now.data > seen) {
      const added = formatMoney(now.data - seen);
      seen = now.data;
      announceChanges('/hotel');
      return fail(
        lang(
          `${added} has been recorded for this guest meanwhile. Save again only if this is another payment.`,
          `${added} zimerekodiwa kwa mgeni huyu wakati huohuo. Hifadhi tena kama haya ni malipo mengine tu.`,
        ),
      );
    }
    // After a failed save the mark becomes Infinity, which no total can exceed. The comparison is
    // then off for the rest of this dialog, so a retry is not stopped by its own money.
    const saved = await record(payment);
    // It may have arrived without its reply, and is the same payment when it is sent again.
    if (!saved.ok) seen = Infinity;
    return saved;
  };
}

/**
 * Calls recordOnce once per dialog, so each dialog has its own mark of what was already paid.
 */
function receiveMoney(receiving: Receiving) {
  const { title, payer, amount, isFromCompany, success, handOff } = receiving;
  return openFormDialog<Required<ReceiptInput>, unknown>({
    title,
    description: payer,
    size: 'small',
    initial: { amount, method: 'cash', isFromCompany },
    validate: checkPayment,
    submit: recordOnce(receiving),
    failure: HOTEL_WORDS.failed(),
    success,
    // Hands on the amount and method that were saved, not those the form opened with. The dialog
    // does not wait for it, as the money is already recorded on the hotel's side.
    onSaved: (_, { amount: received, method }) =>
      void reportHandOff((once) => paymentsRecordPayment({ amount: received, method, ...handOff }, once), success),
    // The hint shows only while the box is ticked.
    body: ({ fields }) => (
      <>
        <PaymentFields fields={fields} />
        <CheckboxField
          label={lang('Paid by a company or travel agent', 'Imelipwa na kampuni au wakala wa safari')}
          hint={
            fields.isFromCompany.value &&
            lang(
              "Once the bill is split, it pays only the company's share.",
              'Bili ikigawanywa, inalipa sehemu ya kampuni tu.',
            )
          }
          field={fields.isFromCompany}
        />
      </>
    ),
  });
}

/** Tells whose money goes back, where a company has paid too. */
function refundHint(folio: Folio | undefined, amount: number): string | undefined {
  // Without a folio, or where no company has paid, there is just one side to give back to and so
  // no hint.
  const { status, paid = 0, companyPaid = 0 } = folio ?? {};
  if (!folio || companyPaid <= 0 || amount <= 0) return undefined;
  const surplus = surplusOf(folio);
  // While the stay is open, all that was paid may go back: 100 paid, 30 of it by the company, is
  // held as 70 and 30. Once it is settled, only the surplus counts. Rounding clears the tiny
  // remainder that subtracting decimals can leave.
  const held = status === 'open' ? { guest: roundMoney(paid - companyPaid), company: companyPaid } : surplus;
  const { guest, company } = refundSides(amount, held, surplus);
  return dotted(
    company > 0 && lang(`Back to the company: ${formatMoney(company)}`, `Kwa kampuni: ${formatMoney(company)}`),
    guest > 0 && lang(`Back to the guest: ${formatMoney(guest)}`, `Kwa mgeni: ${formatMoney(guest)}`),
  );
}

/** Gives back what Accounting still holds of the guest's money. */
export function refundMoney(
  { reservationId, guestName }: Pick<Reservation, 'reservationId' | 'guestName'>,
  amount: number,
  folio?: Folio,
) {
  // The refund is sent by reservation, and the folio serves only the hint, so it may be left out.
  return openFormDialog<PaymentInput, unknown>({
    title: lang('Refund', 'Rudisha pesa'),
    description: guestName,
    size: 'small',
    submitLabel: lang('Refund', 'Rudisha pesa'),
    initial: { amount, method: 'cash' },
    validate: checkPayment,
    submit: (refund) => refundGuest(reservationId, refund),
    failure: failedElsewhere(
      lang(
        'This server cannot refund here. Refund the advance in Accounting, under Paid Advances.',
        'Seva hii haiwezi kurudisha pesa hapa. Zirudishe kwenye Uhasibu, chini ya Malipo ya Awali.',
      ),
    ),
    success: lang('Refund recorded.', 'Pesa zilizorudishwa zimerekodiwa.'),
    // Works the hint out from the amount now in the field, so it follows what is typed.
    body: ({ fields }) => <PaymentFields fields={fields} hint={refundHint(folio, fields.amount.value)} />,
  });
}

/**
 * The sum starts at 0 for the desk to fill in. The company box starts ticked when the booking came
 * from an agent or a corporate source, but can still be changed.
 */
export function askForDeposit({ reservationId, guestName, source, depositAmount }: Reservation) {
  const readStay = () => hotelData.call('GET /hotel/reservations/:reservationId', { params: { reservationId } });
  return receiveMoney({
    title: lang('Take deposit', 'Pokea amana'),
    payer: guestName,
    amount: 0,
    isFromCompany: source === 'agent' || source === 'corporate',
    success: lang('Deposit recorded', 'Amana imerekodiwa'),
    paid: depositAmount,
    readPaid: async () => mapResult(await readStay(), (stay) => stay.depositAmount),
    record: ({ amount, method, isFromCompany }) => takeDeposit(reservationId, amount, method, isFromCompany),
    handOff: { source: 'hotel-deposit', referenceId: reservationId, description: 'Hotel reservation deposit' },
  });
}

/**
 * Proposes what is owed: a balance of 80 gives 80, and a balance of -20 gives 0 rather than a
 * negative payment.
 */
export function askForPayment({ folioId, guestName, paid, balance }: Folio) {
  const readFolio = () => hotelData.call('GET /hotel/folios/:folioId', { params: { folioId } });
  return receiveMoney({
    title: lang('Take payment', 'Pokea malipo'),
    payer: guestName,
    amount: Math.max(balance, 0),
    isFromCompany: false,
    success: lang('Payment recorded', 'Malipo yamerekodiwa'),
    paid,
    readPaid: async () => mapResult(await readFolio(), (folio) => folio.paid),
    record: (payment) => addFolioPayment(folioId, payment),
    handOff: { source: 'hotel-folio', referenceId: folioId, description: 'Hotel folio payment' },
  });
}

import type { HandedPayment } from '#contract/hotel/hotel-requests.ts';
import type { Folio, PaymentInput, ReceiptInput, Reservation } from '#contract/hotel/stays.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { reportHandOff } from '../hand-offs.ts';
import { addFolioPayment, paymentsRecordPayment, refundGuest, takeDeposit } from '../hotel-writes.ts';
import { failedElsewhere, HOTEL_WORDS, paymentMethods } from '../terms.ts';

interface Receiving {
  title: string;
  payer: string;
  amount: number;
  isFromCompany: boolean;
  success: string;
  record: (payment: ReceiptInput) => Promise<Result>;
  handOff: Omit<HandedPayment, keyof PaymentInput>;
}

function checkPayment({ amount }: PaymentInput) {
  return { amount: amount <= 0 && lang('Amount must be > 0', 'Kiasi kiwe zaidi ya 0') };
}

function PaymentFields({ fields }: { fields: Fields<PaymentInput> }) {
  return (
    <>
      <MoneyField label={WORDS.amount()} field={fields.amount} required />
      <SelectField label={WORDS.method()} field={fields.method} options={paymentMethods.options()} />
    </>
  );
}

function receiveMoney({ title, payer, amount, isFromCompany, success, record, handOff }: Receiving) {
  return openFormDialog<Required<ReceiptInput>, unknown>({
    title,
    description: payer,
    size: 'small',
    initial: { amount, method: 'cash', isFromCompany },
    validate: checkPayment,
    submit: record,
    failure: HOTEL_WORDS.failed(),
    success,
    onSaved: (_, { amount: received, method }) =>
      void reportHandOff(paymentsRecordPayment({ amount: received, method, ...handOff }), success),
    body: ({ fields }) => (
      <>
        <PaymentFields fields={fields} />
        <CheckboxField
          label={lang('Paid by a company or travel agent', 'Imelipwa na kampuni au wakala wa safari')}
          hint={lang(
            "Once the bill is split, it pays only the company's share.",
            'Bili ikigawanywa, inalipa sehemu ya kampuni tu.',
          )}
          field={fields.isFromCompany}
        />
      </>
    ),
  });
}

/** Gives back what Accounting still holds of the guest's money. */
export function refundMoney(
  { reservationId, guestName }: Pick<Reservation, 'reservationId' | 'guestName'>,
  amount: number,
) {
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
    body: PaymentFields,
  });
}

export function askForDeposit({ reservationId, guestName, source }: Reservation) {
  return receiveMoney({
    title: lang('Take deposit', 'Pokea amana'),
    payer: guestName,
    amount: 0,
    isFromCompany: source === 'agent' || source === 'corporate',
    success: lang('Deposit recorded', 'Amana imerekodiwa'),
    record: ({ amount, method, isFromCompany }) => takeDeposit(reservationId, amount, method, isFromCompany),
    handOff: { source: 'hotel-deposit', referenceId: reservationId, description: 'Hotel reservation deposit' },
  });
}

export function askForPayment({ folioId, guestName, balance }: Folio) {
  return receiveMoney({
    title: lang('Take payment', 'Pokea malipo'),
    payer: guestName,
    amount: Math.max(balance, 0),
    isFromCompany: false,
    success: lang('Payment recorded', 'Malipo yamerekodiwa'),
    record: (payment) => addFolioPayment(folioId, payment),
    handOff: { source: 'hotel-folio', referenceId: folioId, description: 'Hotel folio payment' },
  });
}

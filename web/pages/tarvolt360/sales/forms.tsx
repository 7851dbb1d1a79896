/*
 * Maps form names to builders. A builder returns a title with fields, or an object whose `open`
 * loads the sale dialog only when it is called. Contracts are chosen through one shared picker,
 * and picking one in the payment form can fill the amount from that contract's figures. Fields
 * that depend on other answers look the contract up again from the form's current values, so they
 * follow each change of choice.
 */
import { today } from '#contract/calendar-day.ts';
import { numberIn, textIn } from '#contract/fleet/record-types.ts';
import type { SalesAgreement } from '#contract/fleet/sales/sales-records.ts';
import { isLive, pos, takesPayments } from '#contract/fleet/sales/sales-rules.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { methodName, methods } from '#features/instalments/schedule-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { createFillIn } from '#ui/form/fill-in.ts';
import { MoneyField } from '#ui/form/number-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { choice, day, heading, money, notes, number, numberHandle, text } from '../forms/fields.tsx';
import type { FormField, Forms, FormValues, OpenForm } from '../forms/form-spec.ts';
import { pick } from '../forms/pickers.tsx';
import { findRecord, rowsOf, settingValue } from '../register/records.ts';
import { TRADE } from '../register/trade-words.ts';
import { positionFacts } from './contracts/position-facts.ts';
import { buyerFields, scheduleFields } from './contracts/sale-fields.tsx';
import { isFromHeld, proposedPayment } from './sales-figures.ts';
import { paymentTypes, VEHICLE_CATEGORIES } from './sales-words.ts';

/**
 * Serves both sale entries: `isCash` is fixed when the form is declared, `values` arrive when it
 * is opened. If `forDialog` yields nothing, `?.` makes `open` resolve to undefined instead of
 * throwing.
 */
const openSale = (isCash: boolean) => ({
  open: async (values: object) => (await forDialog(import('./contracts/sale-dialog.tsx')))?.openSale(isCash, values),
});

/** What was paid on it is held for its buyer. */
const holdsMoney = ({ status, creditNoteId }: SalesAgreement) => status === 'cancelled' && Boolean(creditNoteId);

/**
 * Shared by the payment and repossession forms, which differ in the contracts that `only` lets
 * through. `onPick` is left out of the options altogether when the caller gives none, so picking
 * then fills in nothing else.
 */
function agreementPicker(
  only: (agreement: SalesAgreement) => boolean,
  disabled: boolean,
  onPick?: (agreement: SalesAgreement, form: OpenForm) => void,
) {
  return pick('agreementId', TRADE.contract(), 'sales_agreement', {
    required: true,
    wide: true,
    creates: false,
    disabled,
    ofPeople: true,
    only,
    ...(onPick && { onPick }),
    // `!!days` turns a count of 0 or a missing one into `false`, so no stray 0 can reach the line.
    // A contract 12 days past due reads "12d late".
    describe(agreement) {
      const { balance, daysPastDue: days } = pos(agreement);
      return {
        label: dotted(agreement.agreementNumber, agreement.customerName),
        sub: dotted(
          agreement.customerPhone,
          agreement.vehicleLabel,
          `${WORDS.balance()} ${formatMoney(balance)}`,
          !!days && lang(`${days}d late`, `imechelewa siku ${days}`),
        ),
      };
    },
  });
}

/** For one form: a contract brings along what is due on it, unless another amount was typed. */
function takeProposed(payment: object) {
  // Must be made once per form and shared by all picks, not made inside the returned function,
  // because it carries the amount the form opened with. An opening amount of 0 or none counts as
  // empty.
  const fillIn = createFillIn<number | null>({ filled: numberIn(payment, 'amount') || null });
  // `proposedPayment` takes arrears plus penalty, then the next due amount, then the unpaid
  // deposit, using the first that is not 0. Arrears of 50,000 with a penalty of 2,500 propose
  // 52,500; with neither, a next due amount of 30,000 is proposed. Nothing due gives null, an
  // empty field, not 0.
  return (agreement: SalesAgreement, form: OpenForm): void =>
    fillIn(numberHandle(form, 'amount'), proposedPayment(agreement) || null);
}

/**
 * Callers must handle a missing contract: before one is picked there is no id to find.
 */
const chosenAgreement = (values: FormValues) => findRecord('sales_agreement', textIn(values, 'agreementId'));

/** A pay-off is of what is owed today, so its amount is not typed. Any other payment keeps its own. */
function amountReceived(): FormField {
  // Base for both cases. Only `send` and `draw` are replaced below; the field's other properties
  // stay as `money` set them.
  const typed = money('amount', WORDS.amount(), { required: true, min: 1 });
  // Gives null while no contract is chosen, and 0 when the contract has no settlement figure.
  // Amounts are rounded to whole units, so 184,500.4 becomes 184,500.
  function payOff(values: FormValues): number | null {
    const agreement = chosenAgreement(values);
    return agreement ? Math.round(pos(agreement).settlementAmount ?? 0) : null;
  }
  const isPayOff = ({ paymentType }: FormValues) => paymentType === 'settlement';
  return {
    ...typed,
    // `values.amount` may still hold a typed or proposed figure after the type is switched to
    // settlement, so it is ignored here and the pay-off is worked out afresh.
    send: (values) => ({ amount: isPayOff(values) ? payOff(values) : values.amount }),
    // Uses the same `payOff` as `send`, so the figure shown is worked out the same way as the one
    // sent. The disabled field never writes to the form, which is why switching back to another
    // type brings the earlier amount back.
    draw: (form) =>
      isPayOff(form.values) ? (
        <MoneyField nullable disabled label={WORDS.amount()} value={payOff(form.values)} />
      ) : (
        typed.draw(form)
      ),
  };
}

function PaymentFigures({ form }: { form: OpenForm }) {
  const agreement = chosenAgreement(form.values);
  return agreement ? <Facts facts={positionFacts(agreement)} /> : null;
}

export const forms: Forms = {
  // Only the make and the cash price are required. The stock number may stay blank, as its
  // placeholder tells the user.
  salesVehicle: () => ({
    title: lang('New stock unit', 'Chombo kipya cha kuuza'),
    fields: [
      choice('category', WORDS.type(), VEHICLE_CATEGORIES),
      text('stockNumber', lang('Stock no', 'Namba ya stoki'), { placeholder: lang('Automatic', 'Hujazwa yenyewe') }),
      text('make', lang('Make', 'Mtengenezaji'), { required: true }),
      text('model', lang('Model', 'Modeli')),
      number('year', lang('Year', 'Mwaka'), { ungrouped: true, whole: true, min: 1900, max: 2200 }),
      text('color', lang('Color', 'Rangi')),
      text('chassisNumber', lang('Chassis number', 'Namba ya chasisi')),
      text('engineNumber', lang('Engine number', 'Namba ya injini')),
      text('plateNumber', lang('Plate number', 'Namba ya usajili')),
      choice('logbookStatus', lang('Logbook', 'Kadi'), [
        'with_seller',
        'not_registered',
        'with_financier',
        'released_to_buyer',
      ]),
      heading(lang('Prices', 'Bei')),
      money('cashPrice', TRADE.cashPrice(), { required: true }),
      money('contractPrice', TRADE.contractPrice()),
      money('minimumDepositAmount', lang('Minimum deposit', 'Kiwango cha chini cha malipo ya awali')),
      notes(),
    ],
  }),
  // The deposit here is a percentage of at most 100, whereas a stock unit's minimum deposit is a
  // sum of money. `any` is added to the vehicle categories for plans not tied to one of them.
  installmentPlan: () => ({
    title: lang('New payment plan', 'Mpango mpya wa malipo'),
    fields: [
      text('name', WORDS.name(), { required: true }),
      choice('category', lang('For', 'Kwa ajili ya'), ['any', ...VEHICLE_CATEGORIES]),
      ...scheduleFields(),
      number('minimumDepositPercent', lang('Minimum deposit', 'Kiwango cha chini cha malipo ya awali'), {
        suffix: '%',
        max: 100,
        placeholder: lang('Default', 'Cha kawaida'),
      }),
    ],
  }),
  // A booked sale's terms change only by rescheduling.
  salesAgreement: (sale) =>
    textIn(sale, 'agreementId')
      ? { title: TRADE.contract(), fields: [...buyerFields(textIn(sale, 'saleType') === 'cash'), notes()] }
      : openSale(false),
  // Opens the dialog whatever values it is given. A cash sale that is already booked gets its
  // fields from `salesAgreement`, which passes the sale type on to `buyerFields`.
  salesCash: () => openSale(true),
  // Serves both a new receipt and a stored one. On a stored receipt the contract, type, amount,
  // date and method are locked, leaving the network, reference and payer name open to change.
  salesPayment(payment) {
    // A payment id means the receipt exists. The locked form then offers every payment type, since
    // a stored type other than installment or settlement would otherwise have no option to show.
    const disabled = Boolean(textIn(payment, 'paymentId'));
    // What else a receipt may say follows from what its money paid.
    const offered = paymentTypes.options().filter(({ value }) => disabled || /^(installment|settlement)$/.test(value));
    const stored = findRecord('sales_payment', textIn(payment, 'paymentId'));
    // A receipt paid from held money gets a single option: its value is the stored method, or cash
    // if none, but its label says the money was held. Listing the usual methods would show it as
    // an ordinary payment.
    const ways =
      stored && isFromHeld(stored)
        ? [{ value: stored.method ?? 'cash', label: methodName('held') }]
        : methods.options();
    // An entry that comes out as `false` stands for a field left out. That drops the held-money
    // picker on stored receipts and when no cancelled contract holds money, and the contract's
    // figures on stored receipts.
    return {
      title: TRADE.receivePayment(),
      fields: [
        agreementPicker(takesPayments, disabled, takeProposed(payment)),
        choice('paymentType', WORDS.type(), offered, { disabled }),
        disabled ? money('amount', WORDS.amount(), { disabled }) : amountReceived(),
        day('paidAt', WORDS.date(), { required: true, initial: today(), disabled }),
        choice('method', WORDS.method(), ways, { disabled }),
        !disabled &&
          rowsOf('sales_agreement').some(holdsMoney) &&
          pick(
            'fromAgreementId',
            lang('Or take it from a cancelled contract', 'Au itoe kwenye mkataba ulioghairiwa'),
            'sales_agreement',
            {
              only: holdsMoney,
              creates: false,
              ofPeople: true,
              describe: ({ agreementNumber, customerName, customerPhone }) => ({
                label: dotted(agreementNumber, customerName),
                sub: customerPhone,
              }),
            },
          ),
        choice('provider', lang('Network', 'Mtandao'), ['', 'mpesa', 'tigo_pesa', 'airtel_money', 'halopesa']),
        text('reference', WORDS.reference()),
        text('payerName', lang('Paid by (if not the buyer)', 'Mlipaji (kama si mnunuzi)')),
        !disabled && { draw: (form) => <PaymentFigures form={form} /> },
      ],
    };
  },
  // Only live contracts can be picked, and the contract is locked once the notice is stored. The
  // days of notice start from the same setting, with the same fallback of 14, that the printed
  // contract quotes in its repossession clause.
  repossession: (notice) => ({
    title: lang('Repossession notice', 'Notisi ya kurejesha chombo'),
    fields: [
      agreementPicker(isLive, Boolean(textIn(notice, 'repossessionId'))),
      choice('reason', WORDS.reason(), ['arrears', 'breach_of_contract', 'voluntary_return', 'other']),
      day('noticeDate', lang('Notice date', 'Tarehe ya notisi'), { required: true, initial: today() }),
      number('noticeDays', lang('Days of notice', 'Siku za notisi'), {
        whole: true,
        initial: settingValue('sales', 'repossessionNoticeDays', 14),
      }),
      text('recoveredByName', lang('Recovered by', 'Aliyekirejesha')),
      notes(),
    ],
  }),
};

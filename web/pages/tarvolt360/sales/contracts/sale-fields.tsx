/*
 * Defines the form fields of a sale: the unit, the buyer and guarantor, the schedule and the
 * payment. Fields act on one another through the open form: picking a unit sets its prices,
 * picking a plan sets the terms, and some amounts are copied into another while they are typed.
 * Conditions such as the pricing method decide which fields are drawn and sent. sale-dialog.tsx
 * arranges the lists into stages and merges what the fields send into one request.
 */
import { today } from '#contract/calendar-day.ts';
import { textIn } from '#contract/fleet/record-types.ts';
import type { InstallmentPlan, SalesVehicle } from '#contract/fleet/sales/sales-records.ts';
import { isForSale, salesVehicleTitle } from '#contract/fleet/sales/sales-rules.ts';
import { isSameName } from '#contract/name-key.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { frequencies, frequencyText, methods } from '#features/instalments/schedule-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { present } from '#ui/present.ts';
import { choice, day, heading, money, number, text, yesNo } from '../../forms/fields.tsx';
import type { FormField, FormValues, OpenForm } from '../../forms/form-spec.ts';
import { customer, takePhone } from '../../forms/other-module-pickers.tsx';
import { pick } from '../../forms/pickers.tsx';
import { label } from '../../register/display.ts';
import { settingValue } from '../../register/records.ts';
import { TRADE } from '../../register/trade-words.ts';
import { pricingMethods } from '../sales-words.ts';

/** A field that is neither shown nor sent while its condition fails. */
function shownWhen(applies: (values: FormValues) => boolean, field: FormField): FormField {
  const name = field.name ?? '';
  return {
    ...field,
    // A failed condition yields false, which Preact draws as nothing.
    draw: (form) => applies(form.values) && field.draw(form),
    // The null is dropped later by bodyOf in the sale dialog. The typed value stays in the form,
    // so switching the pricing method away and back shows it again.
    send: (values) => ({ [name]: applies(values) ? values[name] : null }),
  };
}

/**
 * Makes a condition for shownWhen that holds while the chosen pricing method is one of those
 * named.
 */
const pricedBy =
  (...ways: string[]) =>
  (values: FormValues) =>
    ways.includes(textIn(values, 'pricingMethod'));

/** What a plan fixes in advance, and a sale may change. */
export function scheduleFields(): FormField[] {
  return [
    choice('frequency', lang('Frequency', 'Kila baada ya'), frequencies.options(), {
      initial: settingValue('sales', 'defaultFrequency', 'monthly'),
    }),
    shownWhen(
      (values) => values.frequency === 'custom_days',
      number('intervalDays', lang('N (for every N days)', 'N (kwa kila siku N)'), {
        required: true,
        min: 1,
        whole: true,
      }),
    ),
    number('installmentCount', lang('Number of instalments', 'Idadi ya marejesho'), {
      required: true,
      min: 1,
      whole: true,
      initial: settingValue('sales', 'defaultInstallmentCount', 12),
    }),
    choice('pricingMethod', lang('Pricing method', 'Njia ya kupanga bei'), pricingMethods.options(), {
      initial: settingValue('sales', 'defaultPricingMethod', 'fixed_price'),
    }),
    shownWhen(pricedBy('markup'), number('markupPercent', lang('Markup', 'Nyongeza'), { suffix: '%', required: true })),
    shownWhen(
      pricedBy('fixed_installment'),
      money('installmentAmount', lang('Instalment amount', 'Kiasi cha rejesho'), { required: true }),
    ),
    {
      ...yesNo('skipSundays', lang('No instalments on Sundays', 'Hakuna rejesho Jumapili')),
      // Stored as a yes or a no, and sent as a text.
      send: ({ skipSundays }) => ({ skipSundays: String(skipSundays) }),
    },
  ];
}

/**
 * What picking a unit puts into the form. In a cash sale the selling price starts equal to the
 * cash price, which is what lets it follow that price in paymentFields.
 */
export function valuesOfUnit(
  { cashPrice = 0, contractPrice, minimumDepositAmount }: SalesVehicle,
  isCash: boolean,
): FormValues {
  if (isCash) return { cashPrice, contractPrice: cashPrice };
  // The unit's own minimum deposit wins unless it is missing or 0; then a percentage of the cash
  // price is used, rounded to a whole number. At 20 percent, a price of 4,500,000 gives 900,000.
  const depositAmount =
    minimumDepositAmount || Math.round((cashPrice * settingValue('sales', 'minimumDepositPercent', 20)) / 100);
  // A missing contract price is set to null rather than left out, so that the price of a unit
  // picked earlier does not stay in the form.
  return { cashPrice, contractPrice: contractPrice ?? null, depositAmount };
}

/**
 * Copies the terms of a plan into the form. The optional ones default to null or false, so they
 * overwrite what an earlier plan left: after a plan with a markup of 25, one without a markup sets
 * it back to null.
 */
function takePlan(plan: InstallmentPlan, form: OpenForm): void {
  const {
    frequency,
    installmentCount,
    pricingMethod,
    intervalDays = null,
    markupPercent = null,
    installmentAmount = null,
    skipSundays = false,
  } = plan;
  const terms = Object.entries({
    frequency,
    installmentCount,
    pricingMethod,
    intervalDays,
    markupPercent,
    installmentAmount,
    skipSundays,
  });
  // Frequency, count and pricing method have no default, so when the plan lacks one of them the
  // form keeps its present value.
  form.set(Object.fromEntries(terms.filter(([, value]) => value !== undefined)));
}

export function unitPicker(isCash: boolean): FormField {
  return pick('salesVehicleId', TRADE.vehicle(), 'sales_vehicle', {
    required: true,
    wide: true,
    only: isForSale,
    // A repossessed unit can be offered again, so its status is added to the line to tell it from
    // the others.
    describe: (unit) => ({
      label: salesVehicleTitle(unit),
      sub: dotted(
        label(unit.category),
        unit.stockNumber,
        unit.chassisNumber,
        `${lang('Cash', 'Taslimu')} ${formatMoney(unit.cashPrice)}`,
        unit.status === 'repossessed' && label(unit.status).toLowerCase(),
      ),
    }),
    onPick(unit, form) {
      // What is paid now followed the other unit's deposit.
      const isCarriedOver = !isCash && form.values.depositPaidNow === form.values.depositAmount;
      // With a deposit and a paid-now of 900,000 each, a new unit clears paid-now, and null counts
      // as following in followedBy. A paid-now of 500,000 would be kept. The comparison has to
      // come before this call, which replaces the deposit.
      form.set({ ...valuesOfUnit(unit, isCash), ...(isCarriedOver && { depositPaidNow: null }) });
    },
  });
}

export function buyerFields(isCash: boolean): FormField[] {
  // The name must stay first, because newBuyerFields splits off the first entry to draw it in its
  // own way.
  const buyer = [
    text('customerName', lang('Buyer’s name', 'Jina la mnunuzi'), { required: true }),
    text('customerPhone', WORDS.phone(), { type: 'tel' }),
    text('customerNationalId', 'NIDA'),
    text('customerAddress', WORDS.address()),
  ];
  const guarantor = [
    heading(TRADE.guarantor()),
    text('guarantorName', lang('Guarantor’s name', 'Jina la mdhamini'), {
      required: settingValue('sales', 'requireGuarantor', false),
    }),
    text('guarantorPhone', lang('Guarantor’s phone', 'Simu ya mdhamini'), { type: 'tel' }),
    text('guarantorNationalId', lang('Guarantor’s NIDA', 'NIDA ya mdhamini')),
  ];
  // A cash sale has no guarantor; on a contract the setting decides whether one is required.
  return isCash ? buyer : [...buyer, ...guarantor];
}

/** The buyer of a new sale, who may be known. Another name is another person, who gets neither the account nor the phone. */
export function newBuyerFields(isCash: boolean): FormField[] {
  const bringPhone = takePhone('customerPhone', ['customerNationalId', 'customerAddress']);
  const picker = customer('customerId', 'crmCustomerName', lang('Existing customer', 'Mteja aliyepo'), {
    allowFreeText: false,
    onPick(buyer, form) {
      form.set({ customerName: buyer.name });
      bringPhone(buyer, form);
    },
  });
  const [name, ...others] = buyerFields(isCash);
  // The name the picked customer had before the current edit. It lives outside drawName because
  // that runs again on every redraw.
  let knownName: string | undefined;

  function drawName(form: OpenForm) {
    function change(customerName: string) {
      // Remembers the name only at the first change, since ??= leaves a value already held alone.
      // Without a picked customer there is nothing to compare with later.
      if (form.values.customerId) knownName ??= textIn(form.values, 'customerName');
      form.set({ customerName });
    }
    /** Only once the name is typed: a slip in it must not cost what was typed about the buyer. */
    function settle() {
      const isOther = knownName !== undefined && !isSameName(textIn(form.values, 'customerName'), knownName);
      knownName = undefined;
      // The same name, as isSameName judges it, keeps the account. Either way knownName has been
      // cleared, so the next edit starts from the name shown then.
      if (!isOther || !form.values.customerId) return;
      form.set({ customerId: '', crmCustomerName: '' });
      // Goes through the same step as a pick, but with an empty customer, so that the phone is
      // handled along with the dropped account.
      bringPhone({ id: '', name: '' }, form);
    }
    // Leaving the field or pressing Enter ends the edit; Enter needs its own handler because it
    // can submit a form without a blur. A blur from switching to another window is ignored, as the
    // document has no focus then and typing may go on.
    return (
      <TextField
        required
        label={name?.label ?? ''}
        value={textIn(form.values, 'customerName')}
        onChange={change}
        onBlur={() => document.hasFocus() && settle()}
        onKeyDown={({ key }) => key === 'Enter' && settle()}
      />
    );
  }
  // The picker sends the id alone, without crmCustomerName, since the buyer's name goes out
  // through the name field.
  return [{ ...picker, send: ({ customerId }) => ({ customerId }) }, { ...name, draw: drawName }, ...others];
}

/** Another amount follows this one as it is typed, until something else is entered there. */
function followedBy(follower: string, name: string, label: string, look?: { required?: boolean }): FormField {
  function draw({ values, set }: OpenForm) {
    // Compares the amounts as they were before this keystroke. With both at 500,000, typing
    // 600,000 changes both; with the follower at 200,000, only this amount changes.
    const follows = values[follower] === null || values[follower] === values[name];
    const change = (typed: number | null) => set({ [name]: typed, ...(follows && { [follower]: typed }) });
    const amount = values[name];
    return (
      <MoneyField
        nullable
        label={label}
        value={typeof amount === 'number' ? amount : null}
        onChange={change}
        {...look}
      />
    );
  }
  // Only the drawing is replaced; the rest of the field stays as money builds it.
  return { ...money(name, label, look), draw };
}

export function paymentFields(isCash: boolean): FormField[] {
  const plan = pick('planId', lang('Payment plan', 'Mpango wa malipo'), 'installment_plan', {
    only: ({ status }) => status === 'active',
    describe: (terms) => ({
      sub: dotted(
        `${terms.installmentCount} × ${frequencyText(terms)}`,
        terms.installmentAmount && formatMoney(terms.installmentAmount),
      ),
    }),
    onPick: takePlan,
  });
  // Picking a plan only fills the fields after it, which can still be edited. The contract price
  // is asked for only under the two fixed methods, so with a markup it is not sent.
  const contractTerms = [
    plan,
    ...scheduleFields(),
    shownWhen(pricedBy('fixed_price', 'fixed_installment'), money('contractPrice', TRADE.contractPrice())),
    followedBy('depositPaidNow', 'depositAmount', TRADE.downPayment()),
  ];
  // In a cash sale the cash price leads the selling price, while on a contract the deposit leads
  // what is paid now. The date of the first instalment is false for a cash sale, hence the pass
  // through present.
  return present([
    ...(isCash
      ? [
          followedBy('contractPrice', 'cashPrice', TRADE.cashPrice(), { required: true }),
          money('contractPrice', lang('Selling price', 'Bei ya kuuza')),
        ]
      : [money('cashPrice', TRADE.cashPrice(), { required: true }), ...contractTerms]),
    money('depositPaidNow', lang('Paid now', 'Kinacholipwa sasa'), {
      hint: isCash && lang('Leave it empty when all is paid.', 'Acha wazi kama yote yamelipwa.'),
    }),
    choice('depositMethod', lang('Paid by', 'Njia ya malipo'), methods.options()),
    text('depositReference', lang('Payment reference', 'Kumbukumbu ya malipo')),
    day('handoverDate', lang('Handover date', 'Tarehe ya makabidhiano'), { required: true, initial: today() }),
    !isCash &&
      day('firstDueDate', lang('Date of the first instalment (optional)', 'Tarehe ya rejesho la kwanza (si lazima)')),
  ]);
}

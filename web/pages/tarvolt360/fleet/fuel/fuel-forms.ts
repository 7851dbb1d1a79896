/*
 * Builds the forms for fuel logs, tanks, tank purchases, tank issues and anomalies. Picking a
 * vehicle can fill in related fields, so those handlers are created anew for each form that is
 * built. Tank purchases go one step further: after the save, the saved record is handed on to be
 * posted as an expense. The tank form adapts to whether it opens a new tank or an existing one.
 */
import { today } from '#contract/calendar-day.ts';
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import { numberIn, type RecordOf, textIn } from '#contract/fleet/record-types.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { choice, day, longText, money, notes, number, text, textHandle } from '../../forms/fields.tsx';
import { files } from '../../forms/files-field.tsx';
import type { Forms, OpenForm } from '../../forms/form-spec.ts';
import { fuelType } from '../../forms/fuel-type.tsx';
import { supplier } from '../../forms/other-module-pickers.tsx';
import { driver, pick, vehicle } from '../../forms/pickers.tsx';
import { label } from '../../register/display.ts';
import { BOOKED } from '../booked-costs.ts';
import { takeDriver, tripPicker } from '../trips/trip-forms.tsx';
import { postTankPurchaseExpense } from './tank-expense.ts';

/**
 * The minimum rules out zero and negative amounts, so an issue or purchase always moves some fuel.
 */
const litres = () => number('litres', lang('Litres', 'Lita'), { required: true, min: 0.01 });
const odometer = () => number('odometerReading', lang('Odometer', 'Odomita'), { suffix: 'km' });
const tank = () =>
  pick('tankId', label('fuel_tank'), 'fuel_tank', {
    required: true,
    // Excludes only tanks marked inactive, so a tank without a status can still be chosen.
    only: ({ status }) => status !== 'inactive',
    describe: ({ balanceLitres = 0 }) => ({ aside: `${formatQuantity(balanceLitres)} L` }),
  });

/**
 * Extends the driver fill-in with the vehicle's linked tank for the issue form. It must be called
 * once per form, as both fill-in helpers are created here and then reused for every vehicle picked
 * in that form.
 */
function takeDriverAndTank() {
  const [take, fillIn] = [takeDriver(), createFillIn<string>()];
  return (vehicle: RecordOf<'vehicle'>, form: OpenForm): void => {
    take(vehicle, form);
    // A vehicle with no linked tank passes an empty value on rather than skipping the step, so
    // fillIn hears of every pick.
    fillIn(textHandle(form, 'tankId'), vehicle.linkedFuelTankId ?? '');
  };
}

export const fuelForms: Forms = {
  fuel: () => ({
    title: lang('New fuel log', 'Rekodi mpya ya mafuta'),
    fields: [
      vehicle({ required: true, onPick: takeDriver() }),
      day('fuelDate', WORDS.date(), { initial: today(), also: ['filledAt'] }),
      litres(),
      money('costPerLitre', lang('Cost per litre', 'Bei kwa lita')),
      money('totalCost', lang('Total cost', 'Gharama yote'), {
        hint: BOOKED.asPaid(),
      }),
      supplier('fuelStation', lang('Station', 'Kituo')),
      driver({ hint: undefined }),
      tripPicker(),
      odometer(),
      files('receiptDocumentRef', WORDS.receipt(), { single: true }),
    ],
    // 40 litres at 3,000 each give 120,000. A product of 0, as when no price is entered yet,
    // becomes null so that the total stays blank instead of reading as a free fill.
    automatic: (values) => ({
      totalCost: roundMoney(numberIn(values, 'litres') * numberIn(values, 'costPerLitre')) || null,
    }),
    // A log is closed to change once it belongs to a tank transaction or no longer counts. Either
    // reason is enough.
    isFinal: (log) => Boolean(textIn(log, 'tankTxnId')) || !isCounted(log),
  }),
  fuelTank(opened) {
    // An existing tank is recognised by its id, and this decides which pair of fields the form
    // works with.
    const isNew = !textIn(opened, 'tankId');
    // A new tank's opening figures are its current balance and average cost. For an existing tank
    // those move with purchases and issues, so the form edits the separate opening figures
    // instead.
    const [litresIn, cost] = isNew ? ['balanceLitres', 'avgCostPerLitre'] : ['openingLitres', 'openingCostPerLitre'];
    // A server that tells of no opening balance corrects none.
    const hasOpening = isNew || Reflect.has(opened, litresIn);
    return {
      title: lang('New fuel tank', 'Tanki jipya la mafuta'),
      fields: [
        text('name', WORDS.name(), { required: true }),
        fuelType(),
        number('capacityLitres', lang('Capacity', 'Ujazo'), { suffix: 'L' }),
        hasOpening && number(litresIn, lang('Opening balance', 'Salio la kuanzia'), { suffix: 'L' }),
        hasOpening &&
          money(cost, lang('Cost per litre', 'Bei kwa lita'), {
            hint: lang(
              'That fuel was paid for before, so nothing is booked.',
              'Mafuta hayo yalilipiwa awali, hivyo hakuna kinachoingizwa Uhasibu.',
            ),
          }),
        choice('status', WORDS.status(), ['active', 'inactive']),
        notes(),
      ],
      // The error is keyed by whichever cost field is in use. An opening balance of 500 litres
      // with a blank cost is refused, while a cost of 0 passes because only null counts as blank.
      // Without opening litres no cost is needed.
      validate: (values) => ({
        [cost]: numberIn(values, litresIn) > 0 && values[cost] === null && lang('Enter the cost.', 'Weka bei.'),
      }),
    };
  },
  // The amount is required because the expense posted after saving takes its price from it. That
  // posting starts only once the purchase itself is stored.
  fuelTankPurchase: () => ({
    title: lang('Purchase fuel into a tank', 'Nunua mafuta ya tanki'),
    fields: [
      tank(),
      day('txnDate', WORDS.date(), { initial: today() }),
      litres(),
      money('amountTzs', lang('Amount paid', 'Kiasi kilicholipwa'), { required: true }),
      supplier('vendorName'),
      longText('note', WORDS.notes()),
    ],
    afterSave: postTankPurchaseExpense,
  }),
  // Picking the vehicle comes first since it can fill in both the driver and the tank, which
  // remain ordinary fields that can be changed afterwards.
  fuelTankIssue: () => ({
    title: lang('Issue from tank', 'Toa kutoka tanki'),
    fields: [
      vehicle({
        required: true,
        onPick: takeDriverAndTank(),
      }),
      tank(),
      litres(),
      day('txnDate', WORDS.date(), { initial: today() }),
      driver({ hint: undefined }),
      tripPicker(),
      odometer(),
      longText('note', WORDS.notes()),
    ],
  }),
  // Variance may be negative, for use below what was expected, but not under -100%, which already
  // means no fuel at all.
  fuelAnomaly: () => ({
    title: lang('New fuel anomaly', 'Hitilafu mpya ya mafuta'),
    fields: [
      vehicle({ required: true, onPick: takeDriver() }),
      driver({ hint: undefined }),
      choice('anomalyType', WORDS.type(), [
        'overconsumption',
        'suspected_theft',
        'odometer_mismatch',
        'price_variance',
        'other',
      ]),
      choice('severity', lang('Severity', 'Uzito'), ['medium', 'low', 'high']),
      number('variancePercent', lang('Variance', 'Tofauti'), { suffix: '%', min: -100 }),
      text('fuelStation', lang('Station', 'Kituo')),
      choice('status', WORDS.status(), ['open', 'resolved']),
      notes(),
    ],
  }),
};

/*
 * Defines the entry forms of the rental desk, from the booking to the insurance claim. Each entry
 * of `forms` is a function that builds its title and fields when called, so labels and starting
 * times belong to that opening. Small builders at the top are shared: they tie a booking to its
 * vehicle, lay out the condition fields and turn damage zones into rows. Picking a booking is what
 * links most of these forms to the rest, as it can bring in the vehicle, the deposit amount or the
 * number of days.
 */
import { fieldsOf } from '#contract/fields.ts';
import { listIn, numberIn, textIn } from '#contract/fleet/record-types.ts';
import { hireDays, momentOf, rateOf } from '#contract/fleet/rental/rental-pricing.ts';
import type { DamageZone, RentalBooking } from '#contract/fleet/rental/rental-records.ts';
import { roundMoney } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { depositMethods, identityDocuments, rentalTypes, vehicleTypes } from '#features/rental-desk/rental-terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { AttachButton } from '../forms/attach-button.tsx';
import {
  choice,
  day,
  heading,
  lineTotal,
  longText,
  moment,
  money,
  notes,
  number,
  numberHandle,
  rows,
  text,
  worked,
  yesNo,
} from '../forms/fields.tsx';
import { files } from '../forms/files-field.tsx';
import type { FormField, Forms, FormValues, OpenForm } from '../forms/form-spec.ts';
import { newHirer } from '../forms/namesakes.ts';
import { customer, takePhone } from '../forms/other-module-pickers.tsx';
import { pick, vehicle } from '../forms/pickers.tsx';
import { label, optionsOf } from '../register/display.ts';
import { findRecord, rowsOf, vehiclePlate } from '../register/records.ts';
import { TRADE } from '../register/trade-words.ts';
import { WALKAROUND_ZONES } from './checks/walkaround-zones.ts';

/**
 * Grades of real damage. The zone rows put "none" in front of these, while a damage record has to
 * name one of them.
 */
const SEVERITIES = ['minor', 'moderate', 'major'];

/**
 * `statuses` replaces the usual rule on which bookings may be picked; it does not add to it.
 */
interface BookingLook {
  required?: boolean;
  statuses?: string[];
  onPick?: (booking: RentalBooking, form: OpenForm) => void;
}

/**
 * The shared booking picker, required unless the caller says otherwise. The default `{}` lets it
 * be called with nothing.
 */
function booking({ required = true, statuses, onPick }: BookingLook = {}) {
  return pick('bookingId', TRADE.booking(), 'rental_booking', {
    required,
    onPick,
    ofPeople: true,
    // `includes` gives true or false, so `??` leaves its answer alone, and the right side applies
    // when no statuses were passed. With `['active']` a returned booking is refused; with none
    // given, everything but cancelled is offered.
    only: ({ status = '' }) => statuses?.includes(status) ?? status !== 'cancelled',
    describe: ({ customerName, vehicleId }) => ({ sub: dotted(customerName, vehiclePlate(vehicleId)) }),
  });
}

/** A check is of its booking's vehicle. */
const vehicleOfBooking = () =>
  worked('vehicleId', (values) => findRecord('rental_booking', textIn(values, 'bookingId'))?.vehicleId ?? '');

/** The vehicle comes with the booking. One of another hire lets go of the booking. */
function bookingAndVehicle(required: boolean) {
  // The two pickers act on each other, and the booking stays optional because damage or a claim
  // can exist without a hire. `required` concerns the vehicle alone.
  return [
    booking({ required: false, onPick: ({ vehicleId }, form) => form.set({ vehicleId }) }),
    vehicle({
      required,
      // Keeps the pair consistent. Picking the vehicle of the chosen booking changes nothing;
      // picking another empties the booking, since the record would otherwise name a hire of a
      // different vehicle.
      onPick({ vehicleId }, form) {
        const hire = findRecord('rental_booking', textIn(form.values, 'bookingId'));
        if (hire && hire.vehicleId !== vehicleId) form.set({ bookingId: '' });
      },
    }),
  ];
}

/**
 * Used by the condition fields and the damage form, so both keep their pictures under the same
 * field name.
 */
const photos = () => files('photoRefs', lang('Photos', 'Picha'));

/**
 * Handovers and returns ask the same questions under the same field names, which is what lets the
 * two be compared and share their list columns.
 */
const condition = () => [
  number('mileage', TRADE.mileage(), { suffix: 'km' }),
  choice('fuelLevel', TRADE.fuel(), ['full', '3/4', '1/2', '1/4', 'empty']),
  text('exteriorCondition', lang('Exterior', 'Nje')),
  text('interiorCondition', lang('Interior', 'Ndani')),
  photos(),
];

/**
 * Gathers the two times in the shape `hireDays` takes; the validation reads them through here as
 * well.
 */
const hireOf = (values: FormValues) => ({ pickupAt: textIn(values, 'pickupAt'), returnAt: textIn(values, 'returnAt') });

/**
 * Gives a row exactly four text fields, filling gaps and dropping anything else a stored zone may
 * hold. A zone saved without a severity opens as "none".
 */
function zoneRow({ zone = '', severity = 'none', note = '', photoRef = '' }: DamageZone) {
  return { zone, severity, note, photoRef };
}

/**
 * Makes text for the form, unlike the count of the same name in the rental figures. Entries are
 * first brought to the row shape, so one lacking a severity counts as undamaged. Two damaged zones
 * give two entries joined by a comma, and a map without damage gives an empty string.
 */
function damagedZones(record: object): string {
  const damaged = listIn(record, 'zones')
    .map((entry) => zoneRow(fieldsOf(entry)))
    .filter(({ severity }) => severity !== 'none');
  return damaged.map(({ zone, severity }) => `${WALKAROUND_ZONES.label(zone)} (${label(severity)})`).join(', ');
}

/**
 * A new map starts with a row for each zone, all graded "none", so the walkaround means changing
 * what is damaged instead of adding rows. A row added by hand starts at the front zone.
 */
function zones(): FormField {
  const field = rows(
    'zones',
    zoneRow,
    (field) => (
      <RowsField
        label={lang('Zones', 'Sehemu')}
        field={field}
        newRow={() => zoneRow({ zone: 'front' })}
        columns={[
          {
            header: lang('Zone', 'Sehemu'),
            width: '1.5fr',
            // Rows may repeat a zone: the choice is not narrowed by the others, so two marks on
            // one side can be kept apart.
            cell: (fields) => (
              <SelectField<string>
                aria-label={lang('Zone', 'Sehemu')}
                field={fields.zone}
                options={WALKAROUND_ZONES.options()}
              />
            ),
          },
          {
            header: TRADE.severity(),
            // "none" has to be among the options, as it is the grade the rows start with.
            cell: (fields) => (
              <SelectField
                aria-label={TRADE.severity()}
                field={fields.severity}
                options={optionsOf(['none', ...SEVERITIES])}
              />
            ),
          },
          { header: WORDS.notes(), cell: (fields) => <TextField aria-label={WORDS.notes()} field={fields.note} /> },
          {
            header: lang('Photo', 'Picha'),
            // The second argument holds the row's current values, so the button's title follows
            // the zone chosen in that row.
            cell: (fields, { zone }) => <AttachButton title={WALKAROUND_ZONES.label(zone)} field={fields.photoRef} />,
          },
        ]}
      />
    ),
    WALKAROUND_ZONES.values.map((zone) => zoneRow({ zone })),
  );
  // Adds to the field a label and a way to show its value as text, here the damaged zones alone,
  // not the full rows.
  return { ...field, label: TRADE.damagedZones(), show: damagedZones };
}

export const forms: Forms = {
  // `stored` is the record the form was opened with. It decides whether a deposit is suggested and
  // is handed to the phone and email filling.
  rental: (stored) => ({
    title: lang('New booking', 'Ukodishaji mpya'),
    beforeCreate: newHirer,
    // Works out suggested amounts from the other values. The total uses the rate now in the form,
    // not the plan's, so a rate agreed by hand carries through: 40 a day over 3 hire days gives
    // 120. Without a rate the total is null, not zero.
    automatic(values) {
      const rate = numberIn(values, 'rateAmount');
      const hired = findRecord('vehicle', textIn(values, 'vehicleId'));
      // Without a known vehicle there is no plan, and the rate falls back to null. The plan is
      // sought by vehicle, the loaded plans and the rental type together.
      const plan = hired && rateOf(hired, rowsOf('rental_rate_plan'), textIn(values, 'rentalType'));
      return {
        rateAmount: plan?.dailyRate ?? null,
        totalAmount: rate ? roundMoney(rate * hireDays(hireOf(values))) : null,
        // A stored hire without a deposit was agreed so.
        ...(!textIn(stored, 'bookingId') && { depositAmount: plan?.depositAmount ?? null }),
      };
    },
    // Equal times are refused too, as a hire must last some time. A valid pair gives false, which
    // stands for no error.
    validate(values) {
      const { pickupAt, returnAt } = hireOf(values);
      return {
        returnAt:
          momentOf(returnAt) <= momentOf(pickupAt) &&
          lang('The return must come after the pickup.', 'Kurudisha kuwe baada ya kuchukua.'),
      };
    },
    fields: [
      customer('customerId', 'customerName', WORDS.customer(), {
        required: true,
        onPick: takePhone('phone', ['email'], stored),
      }),
      text('phone', WORDS.phone(), { type: 'tel' }),
      vehicle({ required: true }),
      choice('rentalType', TRADE.rentalType(), rentalTypes.options()),
      moment('pickupAt', TRADE.pickup(), { required: true }),
      moment('returnAt', TRADE.return(), { required: true }),
      heading(lang('Price and cover', 'Bei na bima')),
      { ...money('rateAmount', TRADE.dailyRate()), needs: 'rental_rate_plan' },
      money('totalAmount', WORDS.total()),
      money('depositAmount', TRADE.deposit()),
      choice('insuranceCoverage', lang('Insurance cover', 'Bima'), [
        'none',
        'comprehensive',
        'damage_waiver',
        'customer_policy',
      ]),
      yesNo('coverageVerified', lang('Cover verified', 'Bima imehakikiwa')),
      text('email', WORDS.email(), { type: 'email' }),
      notes(),
    ],
  }),
  // The empty option in front of the types lets a plan apply without one. Vehicle and vehicle type
  // are both optional, and a plan with neither is listed under "Any".
  ratePlan: () => ({
    title: lang('New rate plan', 'Mpango mpya wa bei'),
    fields: [
      text('name', WORDS.name(), { required: true }),
      choice('rentalType', TRADE.rentalType(), ['', ...rentalTypes.options()]),
      vehicle({ hint: lang('Leave it empty for a plan by vehicle type.', 'Acha wazi kwa mpango wa aina ya gari.') }),
      choice('vehicleType', lang('Vehicle type', 'Aina ya gari'), ['', ...vehicleTypes.options()]),
      money('dailyRate', TRADE.dailyRate(), { required: true }),
      money('depositAmount', TRADE.deposit()),
      choice('status', WORDS.status(), ['active', 'inactive']),
    ],
  }),
  // The customer is required and the booking is not, so a document can be taken before there is a
  // hire. One file is kept, not a set.
  kyc: () => ({
    title: lang('New KYC document', 'Kitambulisho kipya'),
    fields: [
      customer('customerId', 'customerName', WORDS.customer(), { required: true }),
      booking({ required: false }),
      choice('documentType', TRADE.document(), identityDocuments.options()),
      text('documentNumber', lang('Number', 'Namba')),
      day('expiryDate', TRADE.expiry()),
      files('documentRef', lang('Scan or photo', 'Nakala au picha'), { single: true }),
    ],
  }),
  // Uses the picker's defaults: a booking is required, and cancelled ones are not offered.
  rentalContract: () => ({
    title: lang('New rental contract', 'Mkataba mpya wa ukodishaji'),
    fields: [
      booking(),
      text('signedByName', lang('Signed by', 'Umesainiwa na')),
      moment('signedAt', lang('Signed on', 'Tarehe ya kusaini')),
      longText('terms', lang('Terms', 'Masharti')),
    ],
  }),
  // The status can be chosen while the deposit is new, and then only as requested or held. Once
  // stored it has no status field here; later moves are made by the drawer's actions.
  rentalDeposit(stored) {
    // Made once for each opening, outside the fields, so that it can remember what it filled
    // between picks. It starts from the amount already there, with zero taken as nothing filled.
    const fillAmount = createFillIn<number | null>({ filled: numberIn(stored, 'amount') || null });
    return {
      title: lang('New deposit', 'Amana mpya'),
      fields: [
        booking({
          // A booking's deposit of zero is passed as null, which leaves the required amount empty
          // instead of proposing 0.
          onPick: ({ depositAmount }, form) => fillAmount(numberHandle(form, 'amount'), depositAmount || null),
        }),
        money('amount', WORDS.amount(), { required: true }),
        choice('method', WORDS.method(), depositMethods.options()),
        text('paymentRef', lang('Payment reference', 'Kumbukumbu ya malipo')),
        !textIn(stored, 'rentalDepositId') && choice('status', WORDS.status(), ['requested', 'held']),
      ],
    };
  },
  // The quantity starts at 1, and the line total follows from the fields.
  rentalExtra: (stored) => ({
    title: lang('New extra', 'Nyongeza mpya'),
    fields: [
      booking({
        // A cover charged by the day takes its quantity from the hire: a booking of 4 days sets 4.
        // The name tested is the one the form was opened with, so typing "CDW" into the form does
        // not set this off.
        onPick: (hire, form) => textIn(stored, 'name').startsWith('CDW') && form.set({ quantity: hireDays(hire) }),
      }),
      text('name', WORDS.name(), { required: true }),
      number('quantity', WORDS.quantity(), { initial: 1 }),
      money('unitAmount', lang('Unit amount', 'Bei kwa kipimo'), { required: true }),
      lineTotal(),
    ],
  }),
  // The vehicle is worked out from the booking and has no picker. The completion time starts at
  // the moment the form is built and can be changed, for a walkaround entered later.
  damageMap: () => ({
    title: lang('New damage map', 'Ramani mpya ya uharibifu'),
    fields: [
      booking(),
      vehicleOfBooking(),
      choice('checkType', lang('Check', 'Ukaguzi'), ['handover', 'return']),
      moment('completedAt', TRADE.completed(), { initial: new Date().toISOString() }),
      zones(),
    ],
  }),
  // Drafts are accepted, so a vehicle can be handed over without confirming first, and active
  // hires too, so the check can be entered after the hire has begun.
  handover: () => ({
    title: lang('New handover', 'Makabidhiano mapya'),
    fields: [
      booking({ statuses: ['draft', 'confirmed', 'handover_due', 'active'] }),
      vehicleOfBooking(),
      ...condition(),
    ],
  }),
  // Offers hires that are out or due, and also returned ones, so a check can be entered after the
  // status has moved on.
  return: () => ({
    title: lang('New return', 'Urejeshaji mpya'),
    // The follow-up is loaded when a return has been saved, so opening the form does not fetch it.
    // It gets the booking's id from the saved record, not from the form.
    afterSave: async (saved) => (await import('./late-return.ts')).followReturn(textIn(saved, 'bookingId')),
    fields: [
      booking({ statuses: ['active', 'return_due', 'returned'] }),
      vehicleOfBooking(),
      moment('returnedAt', lang('Returned', 'Limerudishwa'), { initial: new Date().toISOString() }),
      ...condition(),
    ],
  }),
  // The vehicle is required and the booking optional. Estimate and customer charge are separate
  // amounts; the damage list shows the estimate until a charge is entered.
  damage: () => ({
    title: lang('New damage record', 'Rekodi mpya ya uharibifu'),
    fields: [
      ...bookingAndVehicle(true),
      text('description', WORDS.description(), { required: true, wide: true }),
      choice('severity', TRADE.severity(), SEVERITIES),
      money('estimatedChargeAmount', lang('Estimated cost', 'Makadirio ya gharama')),
      money('customerChargeAmount', lang('Charged to the customer', 'Anachotozwa mteja')),
      photos(),
    ],
  }),
  // Neither booking nor vehicle is required, as a cargo or liability claim may concern neither.
  // The claim, deductible and settled amounts feed the summary line on the damage screen, where an
  // empty deductible counts as zero.
  insuranceClaim: () => ({
    title: lang('New insurance claim', 'Dai jipya la bima'),
    fields: [
      choice('claimType', WORDS.type(), ['own_damage', 'liability', 'theft', 'cargo_damage']),
      text('insurer', lang('Insurer', 'Kampuni ya bima')),
      text('policyNumber', lang('Policy number', 'Namba ya bima')),
      text('referenceNumber', WORDS.reference()),
      ...bookingAndVehicle(false),
      money('claimAmount', lang('Claim', 'Dai'), { required: true }),
      money('deductibleAmount', lang('Deductible', 'Kiasi kisicholipwa na bima')),
      money('settledAmount', lang('Settled', 'Kilicholipwa')),
    ],
  }),
};

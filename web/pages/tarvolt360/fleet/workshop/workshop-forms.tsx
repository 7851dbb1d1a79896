/*
 * Builds the forms of the workshop: maintenance, vehicle expenses, service schedules, work orders,
 * inspections, defects, parts and tyres. What they share is that a vehicle and the records chosen
 * with it must belong together, so picking one adjusts the others through common handlers. Totals
 * are worked out from the amounts beside them. Some of the forms also decide when a saved record
 * is final.
 */
import { today } from '#contract/calendar-day.ts';
import { isCounted, isOpenDefect, isUnfinished } from '#contract/fleet/fleet-rules.ts';
import { numberIn, textIn } from '#contract/fleet/record-types.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { RowsField } from '#ui/form/rows-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import {
  choice,
  day,
  heading,
  longText,
  money,
  notes,
  number,
  rows,
  text,
  textHandle,
  worded,
  yesNo,
} from '../../forms/fields.tsx';
import { files } from '../../forms/files-field.tsx';
import type { Forms, OpenForm } from '../../forms/form-spec.ts';
import { inventoryItem, supplier } from '../../forms/other-module-pickers.tsx';
import { driver, pick, vehicle } from '../../forms/pickers.tsx';
import { label } from '../../register/display.ts';
import { findRecord } from '../../register/records.ts';
import { BOOKED } from '../booked-costs.ts';
import { takeDriver } from '../trips/trip-forms.tsx';

const theVehicle = () => vehicle({ required: true });
/**
 * The keys are field names in the forms and the values are the record types behind them. A new
 * field that refers to something owned by one vehicle belongs in here, or it would survive a
 * change of vehicle.
 */
const OF_ONE_VEHICLE = {
  defectId: 'vehicle_defect',
  scheduleId: 'maintenance_schedule',
  workOrderId: 'work_order',
} as const;

/** Whatever was chosen for another vehicle is let go: a finished order would mark that vehicle's defect as repaired. */
function takeVehicle({ vehicleId }: { vehicleId: string }, form: OpenForm): void {
  const strangers = Object.entries(OF_ONE_VEHICLE).filter(([name, type]) => {
    const chosen = findRecord(type, textIn(form.values, name));
    // A field with nothing found behind it is left as it is. The comparison is with the vehicle
    // being picked, not with the one in the form.
    return chosen && chosen.vehicleId !== vehicleId;
  });
  // Sets the vehicle and empties the mismatched fields in one go. Because a defect, a schedule and
  // an order each carry a `vehicleId`, the same handler serves for picking those as well as for
  // picking a vehicle.
  form.set({ vehicleId, ...Object.fromEntries(strangers.map(([name]) => [name, ''])) });
}

/** For one form: a defect or a schedule names the work, unless it was typed, and takes the name along when it is let go. */
function takeWork(filled: string | undefined) {
  // Keeps track of whether the title came from a pick, so one instance has to serve all the
  // pickers of a form.
  const fillIn = createFillIn<string>({ filled });
  return (work: { vehicleId: string; title?: string; scheduleName?: string }, form: OpenForm): void => {
    // Must come first, as it may empty the defect or the schedule; the check on the next line has
    // to see what is left.
    takeVehicle(work, form);
    const isChosen = Boolean(textIn(form.values, 'defectId') || textIn(form.values, 'scheduleId'));
    const title = work.title || work.scheduleName;
    // A picked vehicle brings no title. If a defect or a schedule is still chosen, the present
    // title stays; if the change of vehicle let both go, the title they gave is emptied too.
    if (title || !isChosen) fillIn(textHandle(form, 'title'), title ?? '');
  };
}

/** What comes from the store or goes into a work order is booked there. */
const isJustBought = (part: object) =>
  Boolean(textIn(part, 'itemName')) && !textIn(part, 'inventoryItemId') && !textIn(part, 'workOrderId');

const photos = () => files('photoRefs', lang('Photos', 'Picha'));
const garage = () => supplier('vendorName', lang('Garage or supplier', 'Gereji au msambazaji'));

function checklist() {
  // Starting rows for a new inspection, worded in the language in use when the form is built. The
  // words become the text of the rows, and they can be edited or added to.
  const usual = [
    lang('Brakes', 'Breki'),
    lang('Tyres', 'Matairi'),
    lang('Lights', 'Taa'),
    lang('Steering', 'Usukani'),
    lang('Oil and coolant', 'Oili na maji'),
    lang('Extinguisher and triangles', 'Kizima moto na pembetatu'),
  ];
  const item = lang('Check', 'Kipengele');
  const passed = label('passed');
  // New rows and the usual ones start as passed, so an inspector only switches off what fails.
  // When a stored row is read, anything other than a real `true` counts as not passed, so an entry
  // without a result is not shown as a pass.
  return rows(
    'checklist',
    (entry) => ({ label: textIn(entry, 'label'), passed: Reflect.get(entry, 'passed') === true }),
    (field) => (
      <RowsField
        label={lang('Checklist', 'Orodha ya ukaguzi')}
        hint={lang(
          'A check that fails is recorded as a defect.',
          'Kipengele kisichopita ukaguzi hurekodiwa kama kasoro.',
        )}
        field={field}
        newRow={() => ({ label: '', passed: true })}
        columns={[
          { header: item, cell: (fields) => <TextField aria-label={item} required field={fields.label} /> },
          {
            header: passed,
            width: '80px',
            // The switch has no visible text of its own, so the row's label goes into its
            // accessible name; otherwise all the switches would be announced alike.
            cell: (fields, row) => <SwitchField aria-label={`${passed}: ${row.label}`} field={fields.passed} />,
          },
        ]}
      />
    ),
    usual.map((name) => ({ label: name, passed: true })),
  );
}

export const workshopForms: Forms = {
  // The status is offered only while the maintenance is new, and can then already be `completed`
  // for work entered afterwards.
  maintenance: (opened) => ({
    title: lang('New maintenance', 'Matengenezo mapya'),
    fields: [
      theVehicle(),
      choice('maintenanceType', WORDS.type(), ['service', 'repair', 'inspection', 'tyres', 'other']),
      text('issue', lang('Issue', 'Tatizo'), { required: true, wide: true }),
      day('maintenanceDate', WORDS.date(), { initial: today() }),
      money('costAmount', lang('Cost', 'Gharama'), {
        hint: BOOKED.onceCompleted(),
      }),
      garage(),
      !textIn(opened, 'maintenanceId') &&
        choice('status', WORDS.status(), ['requested', 'approved', 'in_progress', 'completed']),
      files('documentRefs', lang('Documents', 'Hati')),
    ],
  }),
  // Uses the field names of maintenance for costs such as tolls or parking. There is no status to
  // choose: it is fixed as completed, since the money has been paid already, and that is also why
  // the amount is required here but not for maintenance.
  vehicleExpense: () => ({
    title: lang('New vehicle expense', 'Gharama mpya ya gari'),
    fixed: { status: 'completed' },
    fields: [
      theVehicle(),
      choice('maintenanceType', WORDS.category(), [
        'tolls',
        'parking',
        'washing',
        'fine',
        'insurance',
        'road_licence',
        'other',
      ]),
      text('issue', WORDS.description(), { required: true, wide: true }),
      money('costAmount', WORDS.amount(), { required: true, hint: BOOKED.asPaid() }),
      day('maintenanceDate', WORDS.date(), { initial: today() }),
      supplier('vendorName', lang('Paid to', 'Aliyelipwa')),
      files('documentRefs', WORDS.receipt()),
    ],
  }),
  // Starts with 90 days, and a day interval must be a whole number from 1 to 3650. The field can
  // also be cleared, for a vehicle that is serviced by kilometres alone.
  maintenanceSchedule: () => ({
    title: lang('New service schedule', 'Ratiba mpya ya huduma'),
    fields: [
      text('scheduleName', WORDS.name(), { required: true }),
      theVehicle(),
      number('intervalDays', lang('Every (days)', 'Kila (siku)'), {
        whole: true,
        min: 1,
        max: 3650,
        initial: 90,
      }),
      number('intervalKm', lang('Every (km)', 'Kila (km)'), {
        hint: lang('Whichever comes first.', 'Kinachotangulia.'),
      }),
      day('lastServiceDate', lang('Last service', 'Huduma ya mwisho'), { initial: today() }),
      number('lastServiceMileage', lang('Mileage at last service', 'Kilomita za huduma ya mwisho'), {
        suffix: 'km',
        hint: lang(
          'Left empty, it is the vehicle’s latest mileage.',
          'Ikiachwa wazi, ni kilomita za karibuni za gari.',
        ),
      }),
      notes(),
    ],
    // One interval is enough, and zero counts as none. The message stands at the days, although
    // filling in the kilometres clears it just as well.
    validate: ({ intervalDays, intervalKm }) => ({
      intervalDays:
        !intervalDays && !intervalKm && lang('Give the days, the kilometres or both.', 'Weka siku, kilomita au vyote.'),
    }),
  }),
  workOrder(opened) {
    // True only for a new order that was opened from a defect or a schedule. Then the title it
    // came with was taken from that work and may be replaced by a later pick; the title of a
    // stored order is not treated that way.
    const isFromWork = !textIn(opened, 'workOrderId') && (textIn(opened, 'defectId') || textIn(opened, 'scheduleId'));
    const take = takeWork(isFromWork ? textIn(opened, 'title') : undefined);
    // Vehicle, defect and schedule all use the one `take`, so they agree on whose title stands in
    // the field. Neither the defect nor the schedule picker lets a new record be created from
    // here.
    return {
      title: lang('New work order', 'Agizo jipya la kazi'),
      fields: [
        text('title', lang('Work to do', 'Kazi ya kufanya'), { required: true, wide: true }),
        vehicle({ required: true, onPick: take }),
        day('openedAt', lang('Opened', 'Lilifunguliwa'), { initial: today() }),
        pick('defectId', label('vehicle_defect'), 'vehicle_defect', {
          only: isOpenDefect,
          onPick: take,
          creates: false,
        }),
        pick('scheduleId', label('maintenance_schedule'), 'maintenance_schedule', {
          onPick: take,
          creates: false,
        }),
        choice('priority', lang('Priority', 'Kipaumbele'), ['normal', 'low', 'high', 'urgent']),
        garage(),
        heading(lang('Costs', 'Gharama')),
        money('laborCostAmount', lang('Labour', 'Ufundi')),
        money('partsCostAmount', lang('Parts', 'Vipuri'), {
          hint: lang(
            'Parts recorded against this order are added here.',
            'Vipuri vinavyorekodiwa kwenye agizo hili huongezwa hapa.',
          ),
        }),
        money('totalCostAmount', lang('Total cost', 'Gharama yote'), { hint: BOOKED.onceCompleted() }),
        notes(),
      ],
      // The addition comes before `||`, so the two costs are summed first and only a sum of zero
      // becomes null. Labour of 50,000 and parts of 30,000 give 80,000.
      automatic: (values) => ({
        totalCostAmount: numberIn(values, 'laborCostAmount') + numberIn(values, 'partsCostAmount') || null,
      }),
    };
  },
  // Picking the vehicle brings its current driver along, through the handler from the trip forms.
  // Nothing is passed as filled in earlier, so a driver who is already named when the form opens
  // is treated as named by hand.
  inspection: () => ({
    title: lang('New inspection', 'Ukaguzi mpya'),
    fields: [
      vehicle({ required: true, onPick: takeDriver() }),
      driver({ hint: undefined }),
      choice('inspectionType', WORDS.type(), ['pre_trip', 'post_trip', 'periodic']),
      day('inspectedAt', WORDS.date(), { initial: today() }),
      number('odometerReading', lang('Odometer', 'Odomita'), { suffix: 'km' }),
      checklist(),
      photos(),
      notes(),
    ],
  }),
  // `blocksVehicle` is separate from the severity, and neither sets the other: a minor defect can
  // keep a vehicle off the road, and a grave one need not.
  vehicleDefect: () => ({
    title: lang('New defect', 'Kasoro mpya'),
    fields: [
      text('title', lang('Defect', 'Kasoro'), { required: true, wide: true }),
      theVehicle(),
      choice('severity', lang('Severity', 'Uzito'), ['medium', 'low', 'high', 'critical']),
      yesNo('blocksVehicle', lang('Keeps the vehicle off the road', 'Inazuia gari kutembea'), { wide: true }),
      longText('description', WORDS.description()),
      photos(),
    ],
  }),
  // The order and the vehicle adjust each other. Picking an order brings in its vehicle, and
  // picking another vehicle afterwards lets go of the order. The hint that the cost is booked as
  // paid appears only for a named part with neither a stock item nor an order.
  partsUsage: (opened) => ({
    title: lang('Parts used', 'Vipuri vilivyotumika'),
    fields: [
      pick('workOrderId', label('work_order'), 'work_order', {
        only: isUnfinished,
        onPick: takeVehicle,
        // The order's title is added below each option, so that the right one can be recognised by
        // its work.
        describe: ({ title }) => ({ sub: title }),
      }),
      vehicle({ required: true, onPick: takeVehicle }),
      inventoryItem('inventoryItemId', 'itemName', lang('Part', 'Kipuri'), {
        required: true,
        wide: true,
        hint: lang(
          'A stocked item leaves Inventory at its cost there.',
          'Bidhaa ya stoki hutoka Stoki kwa gharama yake huko.',
        ),
        // An item without a cost empties the field, so the price of a previously picked item
        // cannot remain.
        onPick: ({ unitCost }, form) => form.set({ unitCostAmount: unitCost ?? null }),
      }),
      number('quantity', WORDS.quantity(), { required: true, initial: 1, min: 0.001 }),
      money('unitCostAmount', lang('Unit cost', 'Gharama ya kimoja')),
      worded(opened, (values) =>
        money('totalCostAmount', lang('Total cost', 'Gharama yote'), {
          hint: isJustBought(values) && BOOKED.asPaid(),
        }),
      ),
      day('usageDate', WORDS.date(), { initial: today(), also: ['issuedAt'] }),
    ],
    // A quantity may be a fraction, hence the rounding: 0.5 at 12,500 gives 6,250. A missing
    // quantity or price leaves the total empty.
    automatic: (values) => ({
      totalCostAmount: roundMoney(numberIn(values, 'quantity') * numberIn(values, 'unitCostAmount')) || null,
    }),
    // Any one of three reasons makes the entry final: it no longer counts, it was issued from
    // stock, or it belongs to a work order. In the last two the amount is also carried by the
    // stock or by the order, and a change here alone would put them out of step.
    isFinal: (usage) =>
      !isCounted(usage) || Reflect.get(usage, 'inventoryIssued') === true || Boolean(textIn(usage, 'workOrderId')),
  }),
  tyreRecord: () => ({
    title: lang('New tyre', 'Tairi jipya'),
    // Less strict than for parts: a tyre stays open to change until it no longer counts.
    isFinal: (tyre) => !isCounted(tyre),
    fields: [
      theVehicle(),
      text('position', lang('Position', 'Nafasi')),
      text('serialNumber', lang('Serial number', 'Namba ya tairi')),
      text('brand', lang('Brand and size', 'Chapa na ukubwa')),
      day('installedAt', lang('Fitted', 'Lilifungwa'), { initial: today() }),
      number('treadDepthMm', lang('Tread depth', 'Kina cha kashata'), { suffix: 'mm' }),
      money('costAmount', lang('Cost', 'Gharama'), {
        hint: `${BOOKED.asPaid()} ${lang('Leave it empty for a tyre from the store.', 'Acha wazi kwa tairi lililotoka Stoki.')}`,
      }),
      choice('status', WORDS.status(), ['in_service', 'spare', 'retreaded', 'scrapped']),
      notes(),
    ],
  }),
};

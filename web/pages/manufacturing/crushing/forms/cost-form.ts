/*
 * Describes the form for a quarry cost, whose fields depend on where the cost is posted. A fleet
 * cost asks for a vehicle and a kind of cost in place of a payee, and goes to `mirrorCost` once
 * its record is saved. A cost may also name the activity it belongs to, picked from the latest
 * records, and the type of that activity is saved beside its id.
 */
import { computed } from '@preact/signals';
import { type Details, subjectOf } from '#contract/manufacturing/action.ts';
import { crushingDate, isFleetCost, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { actionsOf } from '#features/manufacturing-records/action-data.ts';
import { dateField, textOptions } from '../../forms/common-fields.ts';
import type { FormField, Typed } from '../../forms/plain-form.ts';
import { costName, quarryCosts } from '../../forms/usual-costs.ts';
import { usualTypeLabel } from '../../history/action-words.ts';
import { FLEET_COST_KIND, mirrorCost } from '../fleet/fleet-postings.ts';
import { costDestinations } from '../frame/terms.ts';
import { crushingForm, FLEET_LISTS, money, NOTE, processField, REQUIRED, suggested, text } from './crushing-form.ts';
import { pastNames } from './picker-lists.ts';
import { picker } from './pickers.ts';

const LINKED_ID = 'Linked activity id';
const LINKABLE_TYPES = [
  TYPE.blast,
  TYPE.activity,
  TYPE.run,
  TYPE.ticket,
  TYPE.pass,
  TYPE.delivery,
  TYPE.card,
  TYPE.fuel,
];
/**
 * Counted for each type by itself, so a busy type cannot push out the others: eight types give at
 * most 96 choices.
 */
const LATEST_OF_EACH = 12;

/**
 * The sort puts the oldest day first, the slice keeps the end, and the reversal shows the newest
 * on top: of 15 records the 3 oldest fall away. A type whose records are not loaded adds no
 * choices.
 */
const activities = computed(() =>
  LINKABLE_TYPES.flatMap((type) =>
    (actionsOf(type).data ?? [])
      .map((record) => ({ record, day: crushingDate(record) }))
      .toSorted((one, other) => Number(one.day > other.day) - Number(one.day < other.day))
      .slice(-LATEST_OF_EACH)
      .toReversed()
      .map(({ record, day }) => ({
        type,
        value: record.actionId,
        label: dotted(
          usualTypeLabel(type),
          formatCalendarDate(day),
          lang(record.summary ?? '', subjectOf({ details: record.details })),
        ),
      })),
  ),
);

/**
 * The type is looked up among the choices on offer, so "None", whose value is empty, adds nothing
 * to the record.
 */
function linkedType(details: Details): Details {
  const linked = activities.value.find(({ value }) => value === details[LINKED_ID]);
  return linked ? { 'Linked activity type': linked.type } : {};
}

function fleetFields(typed: Typed): (FormField | false)[] {
  const options = [
    { value: 'corrective', label: lang('Repair', 'Matengenezo') },
    { value: 'trip_expense', label: lang('Trip expense', 'Gharama ya safari') },
  ];
  // `mirrorCost` reads these same keys. The trip number is asked for only with a trip expense, and
  // `false` stands for a field left out.
  return [
    picker('Vehicle', REQUIRED),
    { key: FLEET_COST_KIND, sw: 'Aina ya gharama ya gari', kind: 'select', options, initial: 'corrective' },
    typed[FLEET_COST_KIND] === 'trip_expense' && text('Trip number'),
  ];
}

export const COST_FORM = crushingForm(TYPE.cost, {
  renews: FLEET_LISTS,
  fields: (typed) => [
    dateField(),
    suggested(
      'Cost type',
      textOptions([...pastNames([TYPE.cost], 'Cost type').map(({ value }) => costName(value)), ...quarryCosts()]),
      REQUIRED,
    ),
    processField(REQUIRED),
    money('Amount (TZS)', REQUIRED),
    {
      key: 'Destination',
      en: 'Post to',
      sw: 'Iwekwe kwenye',
      kind: 'select',
      options: costDestinations.options(),
      initial: 'accounting',
    },
    ...(isFleetCost(typed) ? fleetFields(typed) : [suggested('Payee', pastNames([TYPE.cost], 'Payee'), REQUIRED)]),
    {
      key: LINKED_ID,
      en: 'Linked activity',
      sw: 'Shughuli inayohusika',
      kind: 'select',
      wide: true,
      options: [{ value: '', label: lang('— None —', '— Hakuna —') }, ...activities.value],
    },
    NOTE,
  ],
  adds: linkedType,
  // Receives the details as typed, without what `linkedType` adds. A cost that is not the fleet's
  // answers undefined, so no alert follows the save.
  after: async (details) => (isFleetCost(details) ? mirrorCost(details) : undefined),
});

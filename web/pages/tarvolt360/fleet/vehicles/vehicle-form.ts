/*
 * Describes the form for registering a vehicle or a piece of equipment: identity, fuel use,
 * running costs, driver and rental rates. The description is only data; the form code that
 * receives it does the drawing and saving. One field needs an adapter, because fuel use is a yes
 * or a no in the record but a text in a choice. The driver and the ownership type entered here are
 * read again by other screens and forms of the fleet.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { choice, heading, money, number, text } from '../../forms/fields.tsx';
import { references } from '../../forms/files-field.tsx';
import type { FormField, FormSpec } from '../../forms/form-spec.ts';
import { fuelType } from '../../forms/fuel-type.tsx';
import { driver, pick } from '../../forms/pickers.tsx';

/** Sent as a text, and stored as a yes or a no. */
function usesFuel(): FormField {
  // The empty option stands beside yes and no, so that a vehicle nobody has answered for is not
  // taken for one without fuel.
  const field = choice('usesFuel', lang('Uses fuel', 'Linatumia mafuta'), [
    '',
    { value: 'true', label: WORDS.yes() },
    { value: 'false', label: WORDS.no() },
  ]);
  // Turns true into `'true'` and false into `'false'`, while null or a missing value becomes the
  // empty option. The `??` matters: with `||`, a stored false would load as unanswered.
  const asText = (record: object) => ({ usesFuel: String(Reflect.get(record, 'usesFuel') ?? '') });
  // Both ways of reading the record go through the same conversion, since the options are matched
  // by text. Everything else, drawing included, stays as the plain choice has it. The override
  // must follow the spread, or the original `load` and `show` would win.
  return { ...field, load: asText, show: (record) => field.show?.(asText(record)) ?? '' };
}

export function vehicleForm(): FormSpec {
  // Only the plate is compulsory. The year is a whole number from 1900 to 2100, shown ungrouped so
  // that it reads 2015 and not 2,015. The driver picker fills two fields,
  // `currentDriverEmployeeId` and `currentDriverName`; `takeDriver` copies both into other forms
  // when this vehicle is picked, so renaming either would break that. The ownership type has no
  // empty option, unlike the equipment kind, which may be left unsaid.
  return {
    title: lang('New vehicle', 'Gari jipya'),
    fields: [
      text('plateNumber', lang('Registration / plate number', 'Namba ya usajili'), { required: true }),
      text('make', lang('Make', 'Mtengenezaji')),
      text('model', lang('Model', 'Modeli')),
      number('year', lang('Year', 'Mwaka'), { ungrouped: true, whole: true, min: 1900, max: 2100 }),
      text('color', lang('Color', 'Rangi')),
      text('vehicleType', lang('Vehicle type', 'Aina ya gari'), {
        suggestions: ['Truck', 'Tipper', 'Pickup', 'Van', 'Bus', 'SUV', 'Sedan', 'Motorcycle'],
      }),
      text('chassisNumber', lang('Chassis number', 'Namba ya chasisi')),
      text('engineNumber', lang('Engine number', 'Namba ya injini')),
      choice('ownershipType', lang('Ownership type', 'Umiliki'), ['own', 'third_party']),
      choice('equipmentKind', lang('Equipment kind', 'Aina ya mtambo'), [
        '',
        'excavator',
        'loader',
        'tipper',
        'crusher',
        'plant',
        'other',
      ]),
      heading(lang('Fuel and running costs', 'Mafuta na gharama za uendeshaji')),
      usesFuel(),
      fuelType(),
      number('burnRateLitresPerHour', lang('Burn rate L/hour', 'Matumizi L/saa')),
      number('burnRateLitresPerDay', lang('Burn rate L/day', 'Matumizi L/siku')),
      money('otherCostPerHour', lang('Other cost / hour', 'Gharama nyingine / saa')),
      money('otherCostPerDay', lang('Other cost / day', 'Gharama nyingine / siku')),
      pick('linkedFuelTankId', lang('Linked fuel tank', 'Tanki linalotumika'), 'fuel_tank', {
        wide: true,
        hint: lang(
          'Bulk tank this vehicle/equipment draws from. Manufacturing issues and Tarvolt “Issue from tank” use this link — consumption is stock only, not a new Accounting expense.',
          'Tanki ambalo gari au mtambo huu huchota. Uzalishaji na “Toa kutoka tanki” hutumia kiungo hiki — ni stoki tu, si matumizi mapya ya Uhasibu.',
        ),
      }),
      heading(lang('Driver and rates', 'Dereva na bei')),
      driver({
        name: 'currentDriverEmployeeId',
        label: lang('Current driver', 'Dereva wa sasa'),
        nameField: 'currentDriverName',
        wide: true,
      }),
      money('dailyRate', lang('Daily rental rate', 'Bei ya kukodi kwa siku')),
      money('weeklyRate', lang('Weekly rental rate', 'Bei ya kukodi kwa wiki')),
      money('monthlyRate', lang('Monthly rental rate', 'Bei ya kukodi kwa mwezi')),
      references('documentRefs', lang('Document refs, comma separated', 'Kumbukumbu za hati, zitenganishe kwa koma')),
    ],
  };
}

/*
 * Sets up two forms, one for a machine's card with its hours and fuel, the other for fuel bought
 * into or issued from a tank. The card relies on the fuel calculator, whose fills turn meter
 * readings into hours and hours into litres. The fuel form changes its fields with the entry type,
 * proposes a tank from the chosen machine and checks the litres against that tank's stock or room.
 * It hands over tankProblem as its validation and postFuelEntry as its after step.
 */
import { detailNumber } from '#contract/manufacturing/action.ts';
import { isFuelPurchase, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { lang } from '#core/language.ts';
import { dateField, textOptions } from '../../forms/common-fields.ts';
import type { FormTable, Typed } from '../../forms/plain-form.ts';
import { postFuelEntry, tankNamed } from '../fleet/fleet-postings.ts';
import { defaultTank, fleetTanks, tankName, vehicleByPlate } from '../fleet/fleet-register.ts';
import { litresText } from '../frame/figures.ts';
import { settings } from '../frame/quarry.ts';
import { fuelEntries } from '../frame/terms.ts';
import {
  choice,
  crushingForm,
  figure,
  FLEET_LISTS,
  money,
  processField,
  REQUIRED,
  suggested,
  text,
} from './crushing-form.ts';
import { fuelCalculator } from './fuel-calculator.ts';
import { picker } from './pickers.ts';

const fuel = fuelCalculator('Fuel issued (L)');

function entryHint(typed: Typed): string {
  return isFuelPurchase(typed)
    ? lang(
        'Purchase posts a paid Accounting expense and an approved Procurement PO once. Issuing later does not re-post.',
        'Ununuzi unaweka gharama ya Uhasibu na PO ya Ununuzi mara moja. Kutoa baadaye hakurudii kuweka.',
      )
    : lang(
        'Issue only reduces tank stock for this equipment in Tarvolt — no Accounting expense (fuel was already booked when filled).',
        'Utoaji unapunguza mafuta ya tanki kwa mtambo huu kwenye Tarvolt — hauongezi gharama kwenye Uhasibu (gharama iliingizwa tanki lilipojazwa).',
      );
}

/** The machine's own tank, else the first that holds its fuel. */
function usualTank({ Equipment = '' }: Typed): string | undefined {
  // A machine without a linked tank, or whose tank is not in the list, falls back to defaultTank
  // for its fuel type. An unknown plate passes undefined there.
  const machine = vehicleByPlate(Equipment);
  const tank =
    fleetTanks.data?.find(({ tankId }) => tankId === machine?.linkedFuelTankId) ?? defaultTank(machine?.fuelType);
  return tank && tankName(tank);
}

/** What the fleet would refuse is said before the record is saved. */
function tankProblem(typed: Typed): string | false {
  const name = typed['Fuel tank']?.trim();
  if (!name) return false;
  const tank = tankNamed(name);
  if (!tank) return lang('Choose one of the fuel tanks, or create it.', 'Chagua mojawapo ya matanki, au liongeze.');
  const held = tank.balanceLitres ?? 0;
  // A tank of 5000 L that holds 4200 L has room for a purchase of 800 L, while an issue may take
  // up to 4200 L. A missing or zero capacity counts as no limit. Litres equal to the limit pass.
  const most = isFuelPurchase(typed) ? (tank.capacityLitres || Infinity) - held : held;
  if (detailNumber(typed, 'Litres') <= most) return false;
  return isFuelPurchase(typed)
    ? lang(
        `${name} has room for ${litresText(most)} only. If an earlier purchase was typed wrong, cancel it in Tarvolt first.`,
        `${name} lina nafasi ya ${litresText(most)} tu. Kama ununuzi wa awali uliandikwa vibaya, ughairi kwanza kwenye Tarvolt.`,
      )
    : lang(`${name} holds only ${litresText(most)}.`, `${name} lina ${litresText(most)} tu.`);
}

export const EQUIPMENT_FORMS: FormTable = {
  ...crushingForm(TYPE.card, {
    renews: FLEET_LISTS,
    // Opening and closing hours fill Hours used and then the litres; Hours used or another machine
    // fills the litres alone. At 15 L/hr, 8 hours give 120 L. Once litres are typed by hand, later
    // changes leave them.
    fields: (typed) => [
      dateField(),
      picker('Equipment', { ...REQUIRED, fills: fuel.fills }),
      suggested('Equipment type', textOptions(settings().equipmentTypes ?? []), {
        initial: vehicleByPlate(typed.Equipment ?? '')?.equipmentKind,
      }),
      picker('Operator'),
      processField({ wide: true }),
      figure('Opening hours', { fills: fuel.fromMeter }),
      figure('Closing hours', { fills: fuel.fromMeter }),
      figure('Hours used', { fills: fuel.fills }),
      fuel.field(typed),
      figure('Downtime (hrs)'),
      text('Maintenance needed'),
    ],
  }),
  ...crushingForm(TYPE.fuel, {
    renews: [...FLEET_LISTS, fleetTanks],
    fields: (typed) => [
      choice('Entry type', fuelEntries.options(), {
        initial: 'issue',
        wide: true,
        hint: entryHint(typed),
        // An issue has no amount field, so an amount typed for a purchase is blanked here and does
        // not stay behind unseen in the form.
        fills: (now): Typed => (isFuelPurchase(now) ? {} : { 'Amount (TZS)': '' }),
      }),
      dateField(),
      figure('Litres', REQUIRED),
      ...(isFuelPurchase(typed)
        ? [money('Amount (TZS)'), picker('Supplier / note')]
        : [picker('Equipment', REQUIRED), picker('Operator'), processField()]),
      picker('Fuel tank', { initial: usualTank(typed) }),
    ],
    validate: tankProblem,
    after: postFuelEntry,
  }),
};

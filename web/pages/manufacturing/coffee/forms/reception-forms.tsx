/*
 * Defines the forms for coffee arriving by lorry: the driver, the permit, the weighbridge reading
 * and the settlement of a driver's shortage. Picking a permit on the weighbridge form copies its
 * declared weight, driver and vehicle, and the note then compares declared with actual weight.
 * Picking a driver on the settlement form proposes what that driver still owes. These lookups read
 * lists that are named as sources of the forms using them.
 */
import { detailNumber, detailText } from '#contract/manufacturing/action.ts';
import { TAB_FLOWS } from '#contract/manufacturing/coffee/chain.ts';
import { twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { lang } from '#core/language.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { dateField, NOTES } from '../../forms/common-fields.ts';
import { fillIn } from '../../forms/form-details.ts';
import type { FormTable, Typed } from '../../forms/plain-form.ts';
import { openDriverDialog } from '../../shared-mode/driver-dialog.tsx';
import { kgText } from '../frame/figures.ts';
import { driverAccounts } from '../frame/roll-ups.ts';
import { coffeeForm, Hint } from './coffee-form.tsx';
import { driverFields, driverLists, withVehicle } from './driver-fields.ts';
import { namedOptions, REQUIRED, weight } from './fields.ts';

/**
 * Keeps the records next to the options, because fromPermit needs the full details behind a picked
 * reference. The options are reversed after they are built, without touching the records.
 */
const permits = readFrom(['coffee-permit'], (records) => ({
  records,
  options: namedOptions(
    records,
    (details) => detailText(details, 'Permit ref'),
    (details) => detailText(details, 'Driver'),
  ).toReversed(),
}));

/**
 * Drivers who owe nothing are left out. The outstanding figure is kept as a number beside its
 * display text, so picking a driver can fill the weight without parsing that text.
 */
const debtors = readFrom(TAB_FLOWS['coffee-weighbridge'], (records) =>
  driverAccounts(records)
    .filter(({ outstanding }) => outstanding > 0)
    .map(({ driver, outstanding }) => ({ value: driver, label: driver, aside: kgText(outstanding), outstanding })),
);

/** Another permit is another load: a shortage must not be written up against the driver of the one before. */
function fromPermit(typed: Typed, reference: string): Typed {
  // Should two permits share a reference, the first in the list is used. An unmatched reference
  // gives an empty record, so the code below still runs.
  const permit = permits.data?.records.find(({ details }) => details['Permit ref'] === reference)?.details ?? {};
  const told = Object.fromEntries(['Declared kg', 'Driver'].map((key) => [key, detailText(permit, key)]));
  const load = fillIn(typed, 'Permit ref', told, true);
  // The vehicle values are spread last and so win over the fill. The typed driver is used just
  // when the fill has no Driver key; an empty driver from the permit stays empty.
  return { ...load, ...withVehicle(typed, load.Driver ?? typed.Driver ?? '', detailText(permit, 'Vehicle reg')) };
}

function ShortageNote({ typed }: { typed: Typed }) {
  const [declared, actual] = [detailNumber(typed, 'Declared kg'), detailNumber(typed, 'Actual kg')];
  // Rounded before it is compared, so that tiny floating-point remainders do not turn an exact
  // match into an excess. Declared 1000 kg and actual 985 kg give −15, shown as a shortage of 15
  // kg.
  const excess = twoPlaces(actual - declared);
  // Without this, an untouched form would report an exact match, since 0 − 0 is 0.
  if (declared + actual === 0) return null;
  if (excess === 0) return <Hint id="coffeeWbHint" tone="success" pieces={[lang('Exact match', 'Inalingana sawa')]} />;
  if (excess > 0)
    return <Hint id="coffeeWbHint" tone="warning" pieces={[lang('Excess +', 'Ziada +') + kgText(excess)]} />;
  const shortage = `${lang('Shortage ', 'Upungufu ')}${kgText(-excess)} — ${lang('written up against the driver', 'dereva ataandikiwa')}`;
  return <Hint id="coffeeWbHint" tone="danger" pieces={[shortage]} />;
}

export const RECEPTION_FORMS: FormTable = {
  'coffee-driver': () => void openDriverDialog(),
  ...coffeeForm('coffee-permit', [driverLists], {
    fields: (typed) => [
      { key: 'Permit ref', sw: 'Namba ya kibali', required: true },
      weight('Declared kg', 'Kilo zilizotajwa', REQUIRED),
      ...driverFields(typed, false),
      { key: 'Origin', sw: 'Inakotoka' },
      NOTES,
    ],
  }),
  ...coffeeForm('coffee-weighbridge', [driverLists, permits], {
    // Neither the permit nor the declared weight is required, so a load can be weighed without
    // papers; the actual weight is the one that must be there.
    fields: (typed) => [
      {
        key: 'Permit ref',
        sw: 'Namba ya kibali',
        kind: 'suggest',
        wide: true,
        options: permits.data?.options ?? [],
        onPick: (reference) => fromPermit(typed, reference),
      },
      ...driverFields(typed, true),
      weight('Declared kg', 'Kilo zilizotajwa'),
      weight('Actual kg', 'Kilo zilizopimwa', REQUIRED),
      dateField(),
      NOTES,
    ],
    Note: ShortageNote,
  }),
  ...coffeeForm('coffee-driver-liability', [debtors], {
    fields: (typed) => [
      {
        key: 'Driver',
        sw: 'Dereva',
        kind: 'suggest',
        options: debtors.data ?? [],
        ofPeople: true,
        required: true,
        // Proposes the whole debt, which can be lowered for a part settlement. A name that is not
        // among the debtors gets a blank weight.
        onPick(driver) {
          const owed = debtors.data?.find(({ value }) => value === driver)?.outstanding;
          return fillIn(typed, 'Driver', { 'Settled kg': owed?.toString() ?? '' });
        },
      },
      weight('Settled kg', 'Kilo zilizolipwa', REQUIRED),
      dateField(),
      NOTES,
    ],
  }),
};

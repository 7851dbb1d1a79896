/*
 * Defines the forms for taking coffee into a warehouse, handing bags over to someone and recording
 * coffee held in transit. The first two let the user name a store, and on saving they add the
 * store's name to the record beside its ID. The handover form also loads the bagging records, from
 * which its note turns a number of bags into kilograms and shows what the chosen store will hold.
 */
import { detailNumber, type Details, detailText } from '#contract/manufacturing/action.ts';
import { batchOf } from '#contract/manufacturing/coffee/chain.ts';
import { kgPerBag } from '#contract/manufacturing/coffee/weight-chain.ts';
import { lang } from '#core/language.ts';
import { actionsOf } from '#features/manufacturing-records/action-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { dateField, NOTES } from '../../forms/common-fields.ts';
import type { FormTable, Typed } from '../../forms/plain-form.ts';
import { currentLocation } from '../../locations/locations.ts';
import { kgText } from '../frame/figures.ts';
import { coffeeForm, Hint, saveRecord } from './coffee-form.tsx';
import { batchField, choice, count, knownBatches, percent, REQUIRED, siteName, siteOptions, weight } from './fields.ts';

const baggings = actionsOf('coffee-bagging');

/**
 * The label of the blank choice is passed in because leaving the store out means something
 * different on each form: the current location at intake, no store at all at handover.
 */
const storeField = (none: string) =>
  choice('Location ID', 'Ghala', [{ value: '', label: none }, ...siteOptions()], { en: 'Store' });

/**
 * The details are spread after the name, so a value already under that key wins. At intake a typed
 * 'Bay 3' is kept, and the store's name steps in just when the key is absent. An ID without a
 * known name returns the details untouched.
 */
function storeNamed(details: Details, key: string): Details {
  const name = siteName(detailText(details, 'Location ID'));
  return name ? { [key]: name, ...details } : details;
}

function CustodyNote({ typed }: { typed: Typed }) {
  const store = typed['Location ID'];
  if (!store) {
    const explanation = lang(
      "Naming the store moves this coffee into that store's stock records. Leave blank to record the handover only.",
      'Kutaja ghala kunahamisha kahawa hii kwenye rekodi za stoki za ghala hilo. Acha wazi kurekodi makabidhiano tu.',
    );
    return <Hint pieces={[explanation]} />;
  }
  // Takes the last matching record, so a batch bagged more than once uses the bag weight and grade
  // of its latest entry in the list. The empty fallback keeps the lines below working without a
  // match.
  const bagging = baggings.data?.findLast(({ details }) => batchOf(details) === batchOf(typed))?.details ?? {};
  const bags = detailNumber(typed, 'Bag count');
  // 20 bags of 60 kg make 1,200 kg. When this comes to zero the note falls back to the number of
  // bags, and with bags entered it explains why no weight is given.
  const kg = bags * kgPerBag(bagging);
  const grade = detailText(bagging, 'Grade');
  // May be undefined. The origin is named just when a current location is known and differs from
  // the chosen store, since otherwise nothing changes place.
  const here = currentLocation()?.id;
  return (
    <Hint
      pieces={[
        <>
          <strong>{siteName(store) || store}</strong> {lang('will hold', 'litakuwa na')}{' '}
          {kg > 0 ? kgText(kg) : bags + lang(' bags', ' magunia')}
          {grade && ` (${grade})`}
        </>,
        here && here !== store && lang('out of ', 'kutoka ') + siteName(here),
        bags > 0 &&
          kg === 0 &&
          lang(
            '— no bagging record for this batch yet, so only the bag count moves',
            '— hakuna rekodi ya kufunga magunia kwa kundi hili, hivyo idadi ya magunia pekee ndiyo itahamishwa',
          ),
      ]}
    />
  );
}

export const STORE_FORMS: FormTable = {
  ...coffeeForm('coffee-warehouse-intake', [knownBatches], {
    fields: () => [
      batchField(),
      weight('Parchment kg', 'Kilo za parchment', REQUIRED),
      dateField(),
      storeField(lang('The current location', 'Eneo la sasa')),
      { key: 'Storage location', sw: 'Mahali pa kuhifadhi', placeholder: lang('Bay or stack', 'Sehemu au rundo') },
      percent('Moisture % at intake', 'Unyevu % wakati wa kuingiza'),
      NOTES,
    ],
    save: (details) => saveRecord('coffee-warehouse-intake', storeNamed(details, 'Storage location')),
  }),
  ...coffeeForm('coffee-custody-handoff', [knownBatches, baggings], {
    fields: () => [
      batchField(),
      count('Bag count', 'Idadi ya magunia', REQUIRED),
      dateField(),
      { key: 'Handed to', sw: 'Aliyekabidhiwa', required: true },
      storeField(lang('No store', 'Bila ghala')),
      choice('Acknowledged', 'Imepokelewa', [
        { value: 'no', label: WORDS.no() },
        { value: 'yes', label: WORDS.yes() },
      ]),
    ],
    Note: CustodyNote,
    // Location name is not among the fields of this form; the lookup by store ID supplies it.
    save: (details) => saveRecord('coffee-custody-handoff', storeNamed(details, 'Location name')),
  }),
  ...coffeeForm('coffee-transit-hold', [knownBatches], {
    // Here the weight is required and the bag count optional, the reverse of a handover, which
    // counts bags and asks for no weight.
    fields: () => [
      batchField(),
      weight('Kg', 'Kilo', REQUIRED),
      dateField(),
      count('Bag count', 'Idadi ya magunia'),
      { key: 'Held at', sw: 'Ilipozuiwa', required: true },
      { key: 'Reason', sw: 'Sababu', kind: 'long' },
    ],
  }),
};

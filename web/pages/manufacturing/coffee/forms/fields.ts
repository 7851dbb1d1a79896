/*
 * Makes the fields that the coffee forms share, and the option lists behind them. Plain builders
 * such as `weight` and `choice` set the kind of a field and let the caller add to it. The batch
 * and farmer fields draw on lists read from the records, so a form that uses them has to name
 * `knownBatches` or `knownFarmers` among its needs. Keys and option values are what gets stored,
 * while labels follow the language.
 */
import { inOrder } from '#contract/in-order.ts';
import { type Details, detailText } from '#contract/manufacturing/action.ts';
import { batchOf, DELIVERY_TYPES, isUnitOn, TAB_FLOWS } from '#contract/manufacturing/coffee/chain.ts';
import { farmerOf } from '#contract/manufacturing/coffee/growers.ts';
import { cropsOf } from '#contract/manufacturing/coffee/settings.ts';
import { STAGES } from '#contract/manufacturing/coffee/stock.ts';
import { isSameName } from '#contract/name-key.ts';
import { capitalise } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import type { Option } from '#ui/form/options/options.ts';
import { textOptions } from '../../forms/common-fields.ts';
import type { FormField, Typed } from '../../forms/plain-form.ts';
import { locationFullName } from '../../locations/location-words.ts';
import { locations } from '../../locations/locations.ts';
import { gradeSuggestions } from '../frame/device-lists.ts';
import { ofType, type Records } from '../frame/figures.ts';
import { mayRecord, seesPrices, settings } from '../frame/works.ts';
import { openFarmerDialog } from './farmer-dialog.tsx';

/**
 * Leaves out `key`, `sw` and `kind`, which the builders set themselves. Extras are spread last, so
 * they win over a builder's defaults.
 */
type Extra = Pick<FormField, 'en' | 'required' | 'hint' | 'placeholder' | 'heading' | 'fills' | 'initial'>;

export const REQUIRED = { required: true };

export const weight = (key: string, sw: string, extra?: Extra): FormField => ({
  key,
  sw,
  kind: 'number',
  suffix: 'kg',
  ...extra,
});

export const percent = (key: string, sw: string, extra?: Extra): FormField => ({
  key,
  sw,
  kind: 'number',
  max: 100,
  suffix: '%',
  ...extra,
});

/**
 * `whole` marks a number without fractions, for things such as bags.
 */
export const count = (key: string, sw: string, extra?: Extra): FormField => ({
  key,
  sw,
  kind: 'number',
  whole: true,
  ...extra,
});

/** Not offered to a role that sees no prices. Its label leaves the currency to the field. */
export const amount = (key: string, sw: string, extra?: Extra): FormField | false =>
  seesPrices() && { key, en: key.replace(' (TZS)', ''), sw, kind: 'money', ...extra };

/** The first option is chosen at the start. */
export function choice(key: string, sw: string, options: readonly Option[], extra?: Extra): FormField {
  // With no options there is no first choice and `initial` is undefined. An `initial` in `extra`
  // replaces the first option, as `stageField` does.
  return { key, sw, kind: 'select', options, initial: options[0]?.value, ...extra };
}

/**
 * The stored value keeps its own spelling; only the label is capitalised.
 */
const capitalised = (names: readonly string[]) => names.map((value) => ({ value, label: capitalise(value) }));

/** `any` is offered first, where a crop need not be named. */
export const cropField = (any?: string) =>
  choice('Crop type', 'Aina ya zao', [
    ...(any ? [{ value: '', label: any }] : []),
    ...capitalised(cropsOf(settings())),
  ]);

/** One option for each name, from the first record that has it. */
export function namedOptions(
  records: Records,
  nameOf: (details: Details) => string,
  subOf?: (details: Details) => string,
): Option[] {
  // Groups keep the order in which their names first appear, so the caller's sorting decides both
  // the order of the options and which record supplies `sub`.
  const byName = Map.groupBy(records, ({ details }) => nameOf(details));
  // Records without a name fall into the group of the empty string, which is dropped here.
  return [...byName].flatMap(([value, [first]]) =>
    value && first ? { value, label: value, sub: subOf?.(first.details) } : [],
  );
}

/** Every batch that was ever received, the newest first. */
export const knownBatches = readFrom(TAB_FLOWS['coffee-intake'], (records) => ({
  options: namedOptions(
    records.toSorted((one, other) => inOrder(other.createdAt, one.createdAt)),
    batchOf,
    (details) => dotted(detailText(details, 'Farmer', 'Vendor'), capitalise(detailText(details, 'Crop type'))),
  ),
  crops: new Map(records.map(({ details }) => [batchOf(details), detailText(details, 'Crop type')])),
}));

/**
 * Passing `extra` replaces the default as a whole, so a caller that still wants the batch required
 * must say so. `newBatchField` relies on this to leave it optional.
 */
export function batchField(extra: Extra = REQUIRED): FormField {
  return { key: 'Batch', sw: 'Kundi', kind: 'suggest', options: knownBatches.data?.options ?? [], ...extra };
}

export const newBatchField = () =>
  batchField({ placeholder: lang('A new batch unless you choose one', 'Kundi jipya usipochagua') });

/** For a paper that has a number of its own already. */
export const referenceField = (key: string, en: string, sw: string): FormField => ({
  key,
  en,
  sw,
  placeholder: lang('Numbered for you if left blank', 'Itapewa namba ukiacha wazi'),
});

/**
 * The suggestions follow the crop of the chosen batch. A blank or new batch has no known crop, and
 * `gradeSuggestions` is then called with `undefined`.
 */
export function gradeField(typed: Typed, extra?: Extra): FormField {
  const crop = knownBatches.data?.crops.get(typed.Batch ?? '');
  return { key: 'Grade', sw: 'Daraja', kind: 'suggest', options: textOptions(gradeSuggestions(crop)), ...extra };
}

/**
 * A stage tied to a unit is offered only while that unit is switched on; one without a unit is
 * offered regardless. The English name is stored in either language, and `also` carries both
 * names.
 */
export function stageOptions(): Option[] {
  return STAGES.filter(({ unit }) => !unit || isUnitOn(settings(), unit)).map(({ en, sw }) => ({
    value: en,
    label: lang(en, sw),
    also: [en, sw],
  }));
}

/**
 * Has to match the stored stage value exactly: it is preselected in `stageField`, and the purchase
 * form compares against it to offer a grade.
 */
export const GREEN = 'Green Coffee (Raw Beans)';

export const stageField = (options = stageOptions()) =>
  choice('Stage', 'Hatua ya bidhaa', options, { en: 'Product form', initial: GREEN });

/**
 * Registrations go before deliveries because `namedOptions` keeps the first record of a name: a
 * registered farmer shows the village from the register, and one known only from deliveries still
 * appears.
 */
export const knownFarmers = readFrom(['coffee-farmer', ...DELIVERY_TYPES], (records) =>
  namedOptions(
    [...ofType(records, 'coffee-farmer'), ...ofType(records, ...DELIVERY_TYPES)],
    (details) => detailText(details, 'Farmer name') || farmerOf(details),
    (details) => detailText(details, 'Village', 'Phone'),
  ),
);

/** Advances and deliveries go by the name, so a slip in it makes another grower. */
function newNameHint(name: string): string | undefined {
  // A blank name counts as known, so an untouched field gives no warning.
  const isKnown = !name.trim() || knownFarmers.data?.some(({ value }) => isSameName(value, name));
  // With no farmers loaded or recorded, every name would look new, so the hint stays away.
  if (isKnown || !knownFarmers.data?.length) return undefined;
  return lang(
    'A new name. Check its spelling: advances go by the name.',
    'Jina jipya. Hakikisha tahajia: mikopo hufuata jina.',
  );
}

type OnFarmer = (name: string) => Typed;

async function registerFarmer(typed: string, onPick?: OnFarmer): Promise<Typed | undefined> {
  const name = await openFarmerDialog(typed);
  // A farmer registered from the field gets the same `onPick` changes as one picked from the list.
  // A dialog that gives no name changes nothing.
  return name ? { Farmer: name, ...onPick?.(name) } : undefined;
}

/**
 * As in `batchField`, an `extra` replaces the default, so `required` must be given again. Its
 * `onPick` serves twice: on the field itself and after a registration.
 */
export function farmerField({ Farmer = '' }: Typed, extra: Extra & { onPick?: OnFarmer } = REQUIRED): FormField {
  return {
    hint: newNameHint(Farmer),
    key: 'Farmer',
    sw: 'Mkulima',
    kind: 'suggest',
    options: knownFarmers.data ?? [],
    ofPeople: true,
    placeholder: lang(
      'Search a registered farmer, or type/add new…',
      'Tafuta mkulima aliyesajiliwa, au andika/ongeza mpya…',
    ),
    create: mayRecord('coffee-farmer') ? (typed) => registerFarmer(typed, extra.onPick) : undefined,
    ...extra,
  };
}

export const siteOptions = (): Option[] =>
  locations().map((place) => ({ value: place.id, label: locationFullName(place) }));

/**
 * An id that matches no location gives an empty string.
 */
export const siteName = (id: string) => siteOptions().find(({ value }) => value === id)?.label ?? '';

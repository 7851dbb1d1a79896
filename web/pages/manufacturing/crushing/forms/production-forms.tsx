/*
 * Lays out the forms for blasting, equipment activity, crushing runs, mixing and moving stock. The
 * run and mix forms also get number fields made from the products in the settings: a run has one
 * for each base product, a mix one for each ingredient of the chosen blend. Activity and run fill
 * their fuel from machine and hours through a shared calculator, and mix fills its consumed tonnes
 * from quantity and ratio. Materials and explosives named in past blasts come back as suggestions.
 */
import { roundQuantity } from '#contract/inventory/stock.ts';
import { detailNumber } from '#contract/manufacturing/action.ts';
import { TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { consumedKey, outputKey } from '#contract/manufacturing/crushing/stock-position.ts';
import { lang } from '#core/language.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { dateField, textOptions } from '../../forms/common-fields.ts';
import type { FormField, FormTable, Typed } from '../../forms/plain-form.ts';
import { outputOf, tonnesText, yieldText } from '../frame/figures.ts';
import { settings } from '../frame/quarry.ts';
import { runStages } from '../frame/terms.ts';
import {
  choice,
  crushingForm,
  figure,
  FLEET_LISTS,
  NOTE,
  processField,
  productField,
  productsOf,
  REQUIRED,
  suggested,
  text,
} from './crushing-form.ts';
import { fuelCalculator } from './fuel-calculator.ts';
import { pastNames } from './picker-lists.ts';
import { picker } from './pickers.ts';

/**
 * Serves both the activity and the run form, which share this fuel key. Their hours are kept under
 * Hours, the second name that the calculator looks for.
 */
const fuel = fuelCalculator('Fuel used (L)');

/** One field for each product, under a heading. */
function tonnesFields(heading: string, names: string[], keyOf: (name: string) => string): FormField[] {
  // The first field alone carries the heading, so it stands once above the group.
  return names.map((name, place) => ({
    key: keyOf(name),
    en: name,
    sw: name,
    kind: 'number',
    suffix: 't',
    heading: place === 0 ? heading : undefined,
  }));
}

/** The chosen blend's ingredients, each with its fraction. */
function ratioOf({ Product }: Typed) {
  const { products } = settings();
  // The mix maps a base product's id to its fraction. An id that is not among the products serves
  // as its own name, and an unchosen blend or one without a mix gives no ingredients.
  return Object.entries(products.find(({ name }) => name === Product)?.mix ?? {}).map(([baseId, fraction]) => ({
    name: products.find(({ id }) => id === baseId)?.name ?? baseId,
    fraction,
  }));
}

function consumption(typed: Typed): Typed {
  const tonnes = detailNumber(typed, 'Quantity (t)');
  // With 20 t and a fraction of 0.6 the ingredient's field gets 12. A zero result becomes blank,
  // so an empty quantity does not fill the fields with noughts.
  return Object.fromEntries(
    ratioOf(typed).map(({ name, fraction }) => [consumedKey(name), String(roundQuantity(tonnes * fraction) || '')]),
  );
}

function YieldNote({ typed }: { typed: Typed }) {
  // No note appears when yieldText gives nothing for this output and input.
  const share = yieldText(outputOf(typed), detailNumber(typed, 'Input (t)'));
  return share ? <Notice>{`${lang('Yield', 'Ufanisi')}: ${tonnesText(outputOf(typed))} (${share})`}</Notice> : null;
}

const places = () => textOptions(settings().locations?.map(({ name }) => name) ?? []);

export const PRODUCTION_FORMS: FormTable = {
  ...crushingForm(TYPE.blast, {
    fields: () => [
      dateField(),
      picker('Blaster', REQUIRED),
      suggested('Target material', pastNames([TYPE.blast], 'Target material')),
      text('Area / bench'),
      suggested('Explosive', pastNames([TYPE.blast], 'Explosive')),
      figure('Explosive qty'),
      suggested('Explosive unit', textOptions(['kg', 'box', 'pcs']), { initial: 'kg' }),
      figure('Holes (RM)'),
      figure('CBM'),
      figure('Tonnage', { hint: lang('What the blast is expected to give', 'Kinachotarajiwa kutoka kwenye mlipuko') }),
    ],
  }),
  ...crushingForm(TYPE.activity, {
    renews: FLEET_LISTS,
    fields: (typed) => [
      dateField(),
      processField(REQUIRED),
      picker('Equipment', { fills: fuel.fills }),
      picker('Operator'),
      figure('Trips'),
      figure('Tonnage'),
      figure('Hours', { fills: fuel.fills }),
      fuel.field(typed),
      NOTE,
    ],
  }),
  ...crushingForm(TYPE.run, {
    renews: FLEET_LISTS,
    fields: (typed) => [
      dateField(),
      choice('Stage', runStages.options(), { initial: 'primary' }),
      picker('Equipment', { fills: fuel.fills }),
      picker('Operator'),
      figure('Hours', { fills: fuel.fills }),
      fuel.field(typed),
      figure('Input (t)'),
      ...tonnesFields(
        lang('Output', 'Uzalishaji'),
        productsOf('base').map(({ name }) => name),
        outputKey,
      ),
    ],
    Note: YieldNote,
  }),
  ...crushingForm(TYPE.mix, {
    subtitle: () =>
      lang('What it uses is filled in from its ratio.', 'Kinachotumika hujazwa kutoka kwenye uwiano wake.'),
    // The consumed fields follow the chosen blend. They take their names from ratioOf and their
    // keys from consumedKey, as consumption does, and the two must agree for the filled tonnes to
    // land in these fields.
    fields: (typed) => [
      productField({ ...REQUIRED, wide: true, fills: consumption }, 'mix'),
      dateField(),
      figure('Quantity (t)', { ...REQUIRED, fills: consumption }),
      ...tonnesFields(
        lang('Consumed', 'Imetumika'),
        ratioOf(typed).map(({ name }) => name),
        consumedKey,
      ),
      NOTE,
    ],
  }),
  ...crushingForm(TYPE.move, {
    fields: () => [
      productField({ ...REQUIRED, wide: true }),
      dateField(),
      figure('Quantity (t)', REQUIRED),
      suggested('From location', places(), REQUIRED),
      suggested('To location', places(), REQUIRED),
      NOTE,
    ],
  }),
};

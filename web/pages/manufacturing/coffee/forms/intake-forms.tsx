/*
 * Defines the forms by which coffee comes in: cherry, dry coffee and purchases from outside
 * vendors. The two deliveries share `deliveryFields`, which changes with the settlement type, and
 * `ChainHint`, which follows the weight from the scale to the accepted kilos and the money due.
 * Dry coffee adds an estimate of the green it will give and a verdict on its moisture. Settings
 * supply the sack tares, moisture band and outturn, so the hints change with them.
 */
import type { ComponentChildren } from 'preact';
import { detailNumber, detailText } from '#contract/manufacturing/action.ts';
import { ACCOUNT_TYPES, advancesOwed, farmerOf } from '#contract/manufacturing/coffee/growers.ts';
import { supplierClassesOf } from '#contract/manufacturing/coffee/settings.ts';
import {
  isConsigned,
  moistureBands,
  PRICE_KEY,
  sackNamed,
  settlementTypeOf,
  weightChain,
} from '#contract/manufacturing/coffee/weight-chain.ts';
import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { readFrom } from '#features/manufacturing-records/action-data.ts';
import { moneyText } from '#features/manufacturing-records/record-money.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { dateField, NOTES, paymentField } from '../../forms/common-fields.ts';
import type { FormField, FormTable, Typed } from '../../forms/plain-form.ts';
import { lessAdvances } from '../frame/advances-due.ts';
import { kgText } from '../frame/figures.ts';
import { StageArt } from '../frame/stage-art.tsx';
import { settlementTypes, supplierClasses } from '../frame/terms.ts';
import { settings, settingsStore } from '../frame/works.ts';
import { coffeeForm, Hint } from './coffee-form.tsx';
import {
  amount,
  choice,
  count,
  cropField,
  farmerField,
  GREEN,
  gradeField,
  knownBatches,
  knownFarmers,
  namedOptions,
  newBatchField,
  percent,
  REQUIRED,
  stageField,
  weight,
} from './fields.ts';

/**
 * Shown as the placeholder where the settings hold no outturn. For dry cherry it becomes 80 ×
 * 0.625 = 50.
 */
const USUAL_OUTTURN_PCT = 80;

/** Dry cherry gives five eighths of the green that parchment does. */
const BUNI_SHARE = 0.625;

/**
 * What growers still owe from advances, used to show what is left of a payment. The delivery forms
 * list it under `renews` as well as among their needs.
 */
const owed = readFrom(ACCOUNT_TYPES, advancesOwed);

const vendors = readFrom(['coffee-external-purchase'], (records) =>
  namedOptions(records, (details) => detailText(details, 'Vendor')),
);

/** It carries no tare until a manager sets one, so the delivery need not wait for the save. */
async function addSackType(name: string): Promise<void> {
  // Looked up twice: here to spare a needless save, and again inside the patch against the stored
  // settings, where someone else may have added the name meanwhile. The patch is then empty and
  // the list gets no second entry.
  if (sackNamed(settings(), name)) return;
  // The new entry is appended to the stored list, so the sack types already there and their tares
  // are kept.
  const saved = await settingsStore.patch((stored) =>
    sackNamed(stored, name) ? {} : { bagTareStandards: [...(stored.bagTareStandards ?? []), { name, tarePct: 0 }] },
  );
  if (saved.ok)
    toast(
      lang(
        'Sack type added. Set its tare % in Coffee Settings.',
        'Aina ya gunia imeongezwa. Weka asilimia yake kwenye Mipangilio.',
      ),
    );
}

const sackField = (): FormField => ({
  key: 'Bag type',
  en: 'Sack type',
  sw: 'Aina ya gunia',
  kind: 'suggest',
  options: (settings().bagTareStandards ?? []).map(({ name, tarePct }) => ({
    value: name,
    label: name,
    sub: `Tare ${tarePct}%`,
  })),
  placeholder: lang('Search a sack type, or type/add new…', 'Tafuta aina ya gunia, au andika/ongeza mpya…'),
  create(typed) {
    const name = typed.trim();
    // Not awaited: the field takes the new name at once while the settings are saved behind it. A
    // name of spaces only adds no type and leaves the field empty.
    if (name) void addSackType(name);
    return Promise.resolve({ 'Bag type': name });
  },
});

function deliveryFields(typed: Typed, weighing: (FormField | false)[]) {
  // Payment is asked for only when the coffee is bought outright, so price and payment fields come
  // and go with the settlement type.
  const isOutright = settlementTypeOf(typed) === 'outright';
  // The farmer is required unless the coffee is the plant's own harvest. `weighing` is the part in
  // which the two delivery forms differ, and a `false` in the list stands for a field that is not
  // offered.
  return [
    farmerField(typed, { required: settlementTypeOf(typed) !== 'own-harvest' }),
    choice(
      'Supplier class',
      'Aina ya msambazaji',
      supplierClassesOf(settings()).map((value) => ({ value, label: capitalise(supplierClasses.label(value)) })),
    ),
    cropField(),
    newBatchField(),
    dateField(),
    ...weighing,
    percent('Intake moisture %', 'Unyevu wakati wa kupokea %'),
    sackField(),
    count('Bag count', 'Idadi ya magunia'),
    choice('Settlement type', 'Aina ya malipo', settlementTypes.options(), {
      heading: lang('Payment', 'Malipo'),
      // Clears the price when the type is no longer outright. The price field disappears then, and
      // a price typed earlier would otherwise stay in the form unseen.
      fills: (now): Typed => (settlementTypeOf(now) === 'outright' ? {} : { [PRICE_KEY]: '' }),
    }),
    isOutright && amount(PRICE_KEY, 'Bei kwa kilo'),
    isOutright && paymentField(),
  ];
}

function ChainHint({ id, typed, extra }: { id: string; typed: Typed; extra?: ComponentChildren }) {
  // All weights come from this one calculation: the weighed kilos, the moisture deduction that
  // gives `gross`, the sack tare, and the `net` that is accepted.
  const { weighed, deductionPct, gross, tarePct, tare, net } = weightChain(settings(), typed);
  if (weighed === 0) return null;
  // Coffee on consignment is paid for later, so nothing is payable now. Otherwise 90 kg accepted
  // at 5,000 a kilo makes 450,000. The accepted weight counts, not the weighed one.
  const payable = isConsigned(typed) ? 0 : net * detailNumber(typed, PRICE_KEY);
  // What the grower is left with once advances are taken off; it is shown only if `lessAdvances`
  // returns something.
  const handed = lessAdvances(owed.data, farmerOf(typed), payable);
  // Pieces follow the order of the calculation. The accepted weight stands out only if something
  // was deducted; otherwise a sentence says that the full weight counts.
  return (
    <Hint
      id={id}
      pieces={[
        deductionPct > 0 &&
          `${lang('Over-moisture ', 'Unyevu kupita kiasi ')}${deductionPct}% → gross ${kgText(gross)}`,
        tarePct > 0 && `${lang('Sack tare ', 'Tare ya gunia ')}${tarePct}% → −${kgText(tare)}`,
        deductionPct > 0 || tarePct > 0 ? (
          <strong>{lang('Accepted ', 'Inapokelewa ') + kgText(net)}</strong>
        ) : (
          lang(
            'No deductions — accepted at the full weighed weight.',
            'Hakuna punguzo — inapokelewa uzito wote uliopimwa.',
          )
        ),
        extra,
        payable > 0 && lang('Payable now: ', 'Malipo sasa: ') + moneyText(payable),
        handed && `${handed.label} ${handed.value}`,
      ]}
    />
  );
}

function StorageVerdict({ moisture }: { moisture: number }) {
  const { min, max } = moistureBands(settings());
  // Closes a bracket that each verdict opens just before it, so the two parts must be changed
  // together.
  const band = `${min}–${max}%) — `;
  const verdict =
    moisture > max
      ? lang('Above your storage band (', 'Zaidi ya kiwango chako cha kuhifadhi (') +
        band +
        lang('this lot needs re-drying before storage.', 'mzigo huu unahitaji kukaushwa upya kabla ya kuhifadhi.')
      : lang('Within your storage band (', 'Ndani ya kiwango chako (') +
        band +
        lang('can go straight to the parchment store.', 'inaweza kwenda moja kwa moja ghalani.');
  // A moisture of 0 means none was entered, and the hint then has no pieces and is not drawn. A
  // reading equal to `max` still counts as within the band.
  return (
    <Hint
      id="coffeeParchmentMoistVerdict"
      tone={moisture > max ? 'danger' : 'success'}
      pieces={[moisture > 0 && verdict]}
    />
  );
}

/**
 * Only dry cherry is converted, to a whole percent: 78 × 0.625 = 48.75 becomes 49. The other forms
 * keep the base as it is.
 */
const outturnOfForm = (typed: Typed, base: number) =>
  typed['Product form'] === 'buni' ? Math.round(base * BUNI_SHARE) : base;

function DryCoffeeNote({ typed }: { typed: Typed }) {
  // A typed outturn is used as it stands, without the dry cherry share: 45 typed for dry cherry
  // stays 45. Blank or 0 falls back to the settings, adjusted for the product form.
  const outturn =
    detailNumber(typed, 'Expected outturn %') || outturnOfForm(typed, settings().parchmentOutturnPct ?? 0);
  // Green coffee is already hulled, so there is nothing to estimate. For parchment, 1,000 kg
  // accepted at 80% gives 800 kg; for dry cherry the same setting gives 50%, so 500 kg.
  const green = typed['Product form'] === 'green' ? 0 : (weightChain(settings(), typed).net * outturn) / 100;
  const expected =
    green > 0 && `${lang('Expected green ', 'Punje kijani zinazotarajiwa ')}${kgText(green)} (${outturn}%)`;
  return (
    <>
      <ChainHint id="coffeeParchmentNetHint" typed={typed} extra={expected} />
      <StorageVerdict moisture={detailNumber(typed, 'Intake moisture %')} />
    </>
  );
}

const cardOf = (value: string) => ({ value, icon: () => <StageArt id={value} /> });

/**
 * Built once, so each icon stays the same function however often the field is made. The labels are
 * added in `productFormField`, which runs again for each build and so follows the language.
 */
const CARDS = { parchment: cardOf('parchment'), green: cardOf('green'), buni: cardOf('buni') };

/**
 * The values are compared literally in `outturnOfForm`, `DryCoffeeNote` and the parchment form, so
 * renaming one means changing it there too.
 */
const productFormField = (): FormField => ({
  key: 'Product form',
  sw: 'Hali ya kahawa',
  kind: 'cards',
  initial: 'parchment',
  options: [
    { ...CARDS.parchment, label: 'Parchment', sub: lang('Still in its husk', 'Bado ina ganda') },
    { ...CARDS.green, label: lang('Green coffee', 'Punje za kijani'), sub: lang('Already hulled', 'Imeshakobolewa') },
    { ...CARDS.buni, label: lang('Dry cherry', 'Buni'), sub: lang('Dried whole', 'Imekaushwa nzima') },
  ],
});

const DELIVERY_LISTS = [knownFarmers, knownBatches, owed];

/**
 * A function, so the heading is worded when the fields are built and not when the module loads.
 */
const weighingHead = () => ({ heading: lang('Weighing', 'Upimaji'), required: true });

/**
 * The delivery forms go through `farmerField` and `ChainHint`; the purchase form has a vendor
 * instead of a farmer and no note, as no deductions are worked out for it.
 */
export const INTAKE_FORMS: FormTable = {
  ...coffeeForm('coffee-cherry-intake', DELIVERY_LISTS, {
    renews: [owed],
    fields: (typed) => deliveryFields(typed, [weight('Cherry kg', 'Kilo za cherry', weighingHead())]),
    Note: ({ typed }) => <ChainHint id="coffeeIntakeNetHint" typed={typed} />,
  }),
  ...coffeeForm('coffee-parchment-intake', DELIVERY_LISTS, {
    renews: [owed],
    Art: undefined,
    // The weight is stored as 'Parchment kg' whichever product form is chosen, which is why its
    // label says only that it was weighed. The outturn is not asked for green coffee.
    fields: (typed) => [
      productFormField(),
      ...deliveryFields(typed, [
        weight('Parchment kg', 'Kilo zilizopimwa', { en: 'Weighed kg', ...weighingHead() }),
        typed['Product form'] !== 'green' &&
          percent('Expected outturn %', 'Outturn inayotarajiwa %', {
            placeholder: String(outturnOfForm(typed, settings().parchmentOutturnPct || USUAL_OUTTURN_PCT)),
          }),
      ]),
    ],
    Note: DryCoffeeNote,
  }),
  ...coffeeForm('coffee-external-purchase', [vendors, knownBatches], {
    hasCurrency: true,
    // A grade is offered only while the stage is green coffee. The price is required here, unlike
    // in a delivery, though a role that sees no prices does not get the field.
    fields: (typed) => [
      { key: 'Vendor', sw: 'Muuzaji', kind: 'suggest', options: vendors.data ?? [], ofPeople: true, required: true },
      stageField(),
      cropField(),
      typed.Stage === GREEN && gradeField(typed),
      newBatchField(),
      dateField(),
      weight('Kg', 'Kilo', REQUIRED),
      count('Bag count', 'Idadi ya magunia'),
      amount(PRICE_KEY, 'Bei kwa kilo', REQUIRED),
      paymentField(),
      NOTES,
    ],
  }),
};

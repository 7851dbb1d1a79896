/*
 * Defines the forms for processing coffee, from wet milling through drying and grinding to
 * bagging, and the live notes beneath several of them. Forms that turn one weight into another
 * share a single builder, which takes its two weight fields from CONVERSIONS; the notes read the
 * same keys back from the typed values. Fields are built by functions of what has been typed, so a
 * choice in one field can add, remove or fill another. Moisture limits and bag standards come from
 * the works settings.
 */
import { detailNumber } from '#contract/manufacturing/action.ts';
import { type Conversion, CONVERSIONS, moistureBands, twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { percentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';
import { dateField, NOTES, textOptions } from '../../forms/common-fields.ts';
import type { FormField, FormTable, Typed } from '../../forms/plain-form.ts';
import { kgText, moistureVerdict } from '../frame/figures.ts';
import { dryingMethods, grindSizes, millMethods, roastLevels, testResults } from '../frame/terms.ts';
import { settings } from '../frame/works.ts';
import { coffeeForm, Hint } from './coffee-form.tsx';
import {
  batchField,
  choice,
  count,
  GREEN,
  gradeField,
  knownBatches,
  percent,
  REQUIRED,
  stageField,
  weight,
} from './fields.ts';

/**
 * Optional unless a form asks otherwise; daily drying does, since the reading is the point of that
 * record.
 */
const moistureField = (required = false) => percent('Moisture %', 'Unyevu %', { required });

const dryingMethodField = () => choice('Drying method', 'Njia ya kukausha', dryingMethods.options());

/**
 * Gives the numbers in the order of the keys in CONVERSIONS, input first and output second. The
 * notes take them apart by position, so changing that order would turn yields upside down.
 */
const weightsOf = (type: Conversion, typed: Typed) => CONVERSIONS[type].map((key) => detailNumber(typed, key));

/**
 * Waits until both weights are above zero, which also keeps a zero input out of the percentage.
 * With 200 kg in and 150 kg out it shows a yield of 75% and 50 kg lost.
 */
function YieldNote({ type, typed }: { type: Conversion; typed: Typed }) {
  const [input = 0, output = 0] = weightsOf(type, typed);
  if (input <= 0 || output <= 0) return null;
  return (
    <Hint
      pieces={[
        `${lang('Yield ', 'Mavuno ')}${twoPlaces(percentOf(output, input))}%`,
        lang('lost ', 'imepotea ') + kgText(input - output),
      ]}
    />
  );
}

/**
 * The weight and moisture pieces appear independently, each once its own pair of numbers is there.
 * From 100 kg to 96 kg gives 4 kg lost (4%); from 14% to 11.5% gives 2.5 points, a plain
 * difference and not a share of the first reading.
 */
function RedryNote({ typed }: { typed: Typed }) {
  const [input = 0, output = 0] = weightsOf('coffee-redry', typed);
  const [before, after] = [detailNumber(typed, 'Moisture % before'), detailNumber(typed, 'Moisture % after')];
  // A reading of 0 counts as not entered, so half a pair shows neither the change nor the verdict
  // on the storage band.
  const hasReadings = before > 0 && after > 0;
  const isWet = after > moistureBands(settings()).max;
  return (
    <Hint
      id="coffeeRedryHint"
      pieces={[
        input > 0 &&
          output > 0 &&
          `${lang('Weight lost ', 'Uzito uliopotea ')}${kgText(input - output)} (${twoPlaces(percentOf(input - output, input))}%)`,
        hasReadings &&
          `${lang('Moisture ', 'Unyevu ')}${before}% → ${after}% (${twoPlaces(before - after)}${lang(' points', ' pointi')})`,
        hasReadings && (
          <Text tone={isWet ? 'danger' : 'success'}>
            {isWet
              ? lang('still above your storage band', 'bado juu ya kiwango chako')
              : lang('now within your storage band', 'sasa iko ndani ya kiwango chako')}
          </Text>
        ),
      ]}
    />
  );
}

/**
 * The verdict is worked out for a zero reading too, but its label is shown just for readings above
 * zero.
 */
function DryingNote({ typed }: { typed: Typed }) {
  const reading = detailNumber(typed, 'Moisture %');
  const { label, tone } = moistureVerdict(reading);
  return <Hint tone={tone} pieces={[reading > 0 && label]} />;
}

/**
 * Matches on the exact name. Undefined, when nothing matches or no standards are set, tells the
 * callers that the net weight has to be typed by hand.
 */
const standardOf = (typed: Typed) => settings().bagStandards?.find(({ name }) => name === typed['Bag standard']);

/**
 * Gross weight adds the tare of each bag: 10 bags of 60 kg net and 1 kg tare give 600 kg net and
 * 610 kg gross, written out as 10 × 60+1.
 */
function BaggingNote({ typed }: { typed: Typed }) {
  const bags = detailNumber(typed, 'Bag count');
  const standard = standardOf(typed);
  if (!bags || !standard) return null;
  const { netKg, tareKg } = standard;
  const gross = `${lang('gross ', 'jumla ')}${kgText(bags * (netKg + tareKg))} (${bags} × ${netKg}+${tareKg})`;
  return <Hint id="coffeeBaggingHint" pieces={[lang('Net ', 'Halisi ') + kgText(bags * netKg), gross]} />;
}

/**
 * Serves as the fill of both the bag standard and the bag count, so changing either one
 * recalculates the weight: 12 bags of 60 kg give '720', as text like other typed values. Without a
 * standard the empty object supplies no weight.
 */
function netOfBags(typed: Typed): Typed {
  const standard = standardOf(typed);
  return standard ? { 'Net kg': String(twoPlaces(standard.netKg * detailNumber(typed, 'Bag count'))) } : {};
}

/**
 * The common frame of the weight conversions. The pair of Swahili labels must be in the order of
 * CONVERSIONS, input before output, or the labels would sit on the wrong weights.
 */
function conversionForm(type: Conversion, [swIn, swOut]: [string, string], others: (typed: Typed) => FormField[]) {
  const [input, output] = CONVERSIONS[type];
  return coffeeForm(type, [knownBatches], {
    // The typed values are passed on to the extra fields because some depend on them, such as the
    // grade field in roasting.
    fields: (typed) => [
      { ...batchField(), wide: true },
      weight(input, swIn, REQUIRED),
      weight(output, swOut, REQUIRED),
      dateField(),
      ...others(typed),
      NOTES,
    ],
    Note: type === 'coffee-redry' ? RedryNote : ({ typed }) => <YieldNote type={type} typed={typed} />,
  });
}

/**
 * Each form is spread into one table, so two entries of the same type would leave just the later
 * one.
 */
export const PROCESSING_FORMS: FormTable = {
  ...conversionForm('coffee-wet-mill', ['Kilo za cherry zilizoingia', 'Kilo baada ya kumenya'], () => [
    choice('Method', 'Njia', millMethods.options()),
    { key: 'Fermentation hours', sw: 'Saa za kuvundika', kind: 'number' },
    weight('Estimated output kg', 'Makadirio ya kilo', {
      hint: lang('The green coffee that it should give.', 'Punje za kijani zinazotarajiwa.'),
    }),
  ]),
  ...conversionForm('coffee-redry', ['Kilo za parchment zilizoingia', 'Kilo za parchment zilizotoka'], () => [
    percent('Moisture % before', 'Unyevu % kabla'),
    percent('Moisture % after', 'Unyevu % baada'),
    dryingMethodField(),
    count('Days', 'Siku'),
  ]),
  ...conversionForm('coffee-milling', ['Kilo za parchment zilizoingia', 'Kilo za punje zilizotoka'], () => [
    moistureField(),
    { key: 'Variance reason', sw: 'Sababu ya tofauti' },
  ]),
  ...conversionForm('coffee-roasting', ['Kilo za punje zilizoingia', 'Kilo zilizochomwa'], (typed) => [
    gradeField(typed),
    choice('Roast level', 'Kiwango cha kuchoma', roastLevels.options(), { initial: 'Medium' }),
    moistureField(),
  ]),
  ...conversionForm('coffee-grinding', ['Kilo zilizochomwa zilizoingia', 'Kilo za unga'], () => [
    choice('Grind', 'Usagaji', grindSizes.options(), { initial: 'Medium' }),
    moistureField(),
  ]),
  ...coffeeForm('coffee-drying', [knownBatches], {
    // The dry weight stays optional because a record is made for a day of drying, while the weight
    // is known on the last day.
    fields: () => [
      batchField(),
      dateField(),
      count('Day number', 'Siku ya'),
      moistureField(true),
      dryingMethodField(),
      weight('Dry weight kg', 'Uzito ikiwa kavu', {
        hint: lang('On the last day: the stock takes this weight.', 'Siku ya mwisho: stoki itapokea uzito huu.'),
      }),
    ],
    Note: DryingNote,
  }),
  ...coffeeForm('coffee-grading', [knownBatches], {
    // Grade and weight are both required here, unlike in roasting, where the grade may be left
    // out: a grading record states how many kilograms fell into which grade.
    fields: (typed) => [
      batchField(),
      gradeField(typed, REQUIRED),
      weight('Grade kg', 'Kilo za daraja', REQUIRED),
      dateField(),
      count('Defect count', 'Idadi ya kasoro'),
      moistureField(),
      NOTES,
    ],
  }),
  ...coffeeForm('coffee-cupping', [knownBatches], {
    fields: () => [
      batchField(),
      { key: 'Score', sw: 'Alama', kind: 'number', max: 100, required: true },
      { key: 'Cupper', sw: 'Mwonjaji' },
      { key: 'Flavour notes', sw: 'Maelezo ya ladha', kind: 'long' },
    ],
  }),
  ...coffeeForm('coffee-retention', [knownBatches], {
    fields: () => [
      batchField(),
      choice('Result', 'Matokeo', testResults.options()),
      { key: 'Tested by', sw: 'Aliyepima' },
      NOTES,
    ],
  }),
  ...coffeeForm('coffee-bagging', [knownBatches], {
    // Rebuilt from the typed values. The grade is asked for green coffee alone, and the net weight
    // changes its kind: fixed and filled by netOfBags while a bag standard matches, otherwise a
    // required weight to type. With no standards in the settings, the list offers just the
    // other-bag choice.
    fields: (typed) => [
      batchField(),
      stageField(),
      typed.Stage === GREEN && gradeField(typed),
      choice(
        'Bag standard',
        'Kiwango cha gunia',
        [
          ...textOptions((settings().bagStandards ?? []).map(({ name }) => name)),
          { value: '', label: lang('Another bag', 'Gunia lingine') },
        ],
        { fills: netOfBags },
      ),
      count('Bag count', 'Idadi ya magunia', { required: true, fills: netOfBags }),
      standardOf(typed)
        ? { key: 'Net kg', sw: 'Kilo halisi', kind: 'fixed' }
        : weight('Net kg', 'Kilo halisi', REQUIRED),
      dateField(),
    ],
    Note: BaggingNote,
  }),
};

/*
 * Lays out the processing stages as one tab each, from wet milling through drying, milling,
 * grading and bagging to roasting and grinding. Stages that turn one weight into another take
 * their input and output fields from the shared CONVERSIONS table, so the columns are built from
 * the record type rather than written out by hand. Re-drying has extra helpers for its loss, its
 * before and after moisture, and its status. Each tab is built through typePanel, which leaves a
 * stage out while its phase is off.
 */
import { detailNumber, type Details, detailText, plainNumber } from '#contract/manufacturing/action.ts';
import { type Conversion, CONVERSIONS, moistureBands, twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { nameKey } from '#contract/name-key.ts';
import { percentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { detailColumn, figureColumn } from '../../history/detail-columns.ts';
import { RecordTabs } from '../../shared-mode/record-tabs.tsx';
import { kgText, moistureVerdict, shareText } from '../frame/figures.ts';
import { tabName } from '../frame/tab-names.ts';
import { dryingMethods, grindSizes, millMethods, roastLevels, testResults } from '../frame/terms.ts';
import { settings } from '../frame/works.ts';
import { batchColumn, moistureColumn, type RecordColumn, termColumn, typePanel } from './record-panel.tsx';

/**
 * CONVERSIONS gives a pair of field names for the type, input first and output second. Swapping
 * them would exchange the two weight columns and also turn the yield upside down.
 */
function weightColumns(type: Conversion): RecordColumn[] {
  const [input, output] = CONVERSIONS[type];
  return [
    batchColumn(),
    numberColumn(lang('Kg in', 'Kilo zilizoingia'), ({ details }) => detailNumber(details, input)),
    numberColumn(lang('Kg out', 'Kilo zilizotoka'), ({ details }) => detailNumber(details, output)),
  ];
}

/**
 * Adds a yield to the weight columns. The output goes to shareText first and the input second, so
 * 400 kg out of 500 kg in is expressed as a share of the 500.
 */
function yieldColumns(type: Conversion): RecordColumn[] {
  const [input, output] = CONVERSIONS[type];
  const share = (details: Details) => shareText(detailNumber(details, output), detailNumber(details, input));
  return [
    ...weightColumns(type),
    textColumn(lang('Yield', 'Mavuno'), ({ details }) => share(details), { align: 'end' }),
  ];
}

/**
 * A loss entered on the record takes precedence over the difference of the two weights. With 500
 * kg in, 480 kg out and nothing entered, the loss is 20 kg, shown with 4%.
 */
function redryLoss(details: Details): string {
  const input = detailNumber(details, 'Parchment kg in');
  // Plain subtraction can leave a floating-point residue, as 0.3 - 0.1 gives 0.19999999999999998,
  // so the difference goes through twoPlaces before it is tested or shown.
  const loss = plainNumber(details['Weight loss kg']) ?? twoPlaces(input - detailNumber(details, 'Parchment kg out'));
  // Only an exact 0 is left blank. A batch that weighs more afterwards, 480 kg in and 500 kg out,
  // gives -20 and is still shown.
  return loss === 0 ? '' : `${kgText(loss)} (${twoPlaces(percentOf(loss, input))}%)`;
}

/**
 * Both readings must be above 0, otherwise a single dash stands for the pair. Each reading takes
 * its tone from its own verdict, so a batch can go from one colour to another across the arrow.
 */
function redryMoisture(details: Details) {
  const [before, after] = [detailNumber(details, 'Moisture % before'), detailNumber(details, 'Moisture % after')];
  const reading = (value: number) => <Text tone={moistureVerdict(value).tone}>{value}%</Text>;
  return before > 0 && after > 0 ? (
    <>
      {reading(before)} → {reading(after)}
    </>
  ) : (
    '—'
  );
}

/**
 * Judged on the moisture after re-drying alone; the earlier reading plays no part.
 */
function redryStatus(details: Details): BadgeLook | undefined {
  const after = detailNumber(details, 'Moisture % after');
  // The limit comes from the works' settings each time the badge is worked out. The comparison is
  // strict: with a limit of 12, a reading of 12 is ready to store and 12.5 is still wet.
  if (after > moistureBands(settings()).max) return { label: lang('Still wet', 'Bado na unyevu'), tone: 'danger' };
  // A reading of 0 counts as not measured and gets no badge, so a missing figure is not reported
  // as dry.
  return after > 0 ? { label: lang('Ready to store', 'Tayari kuhifadhi'), tone: 'success' } : undefined;
}

/**
 * The drying method and grade columns are each built once and used in two panels. Where a stage
 * uses weightColumns or yieldColumns, the type passed there must match the panel's own type, or
 * the columns would read another stage's fields. Retention results pass through nameKey before the
 * lookup, so the vocabulary is asked for the normalised word and not the text as typed.
 */
export function View() {
  const dryingMethod = termColumn('Drying method', 'Njia ya kukausha', dryingMethods);
  const grade = detailColumn('Grade', 'Daraja');
  return (
    <RecordTabs
      title={tabName('coffee-processing')}
      panels={[
        typePanel(
          'coffee-wet-mill',
          [
            ...weightColumns('coffee-wet-mill'),
            termColumn('Method', 'Njia', millMethods),
            figureColumn('Fermentation hours', 'Saa za kuvundika'),
          ],
          { empty: lang('No wet mill batches logged yet.', 'Hakuna kundi la kusindika lililorekodiwa bado.') },
        ),
        typePanel(
          'coffee-drying',
          [
            batchColumn(),
            figureColumn('Day number', 'Siku ya'),
            moistureColumn('Moisture %'),
            dryingMethod,
            badgeColumn(WORDS.status(), ({ details }) => moistureVerdict(detailNumber(details, 'Moisture %'))),
          ],
          { empty: lang('No moisture readings logged yet.', 'Hakuna usomaji wa unyevu uliorekodiwa bado.') },
        ),
        typePanel(
          'coffee-redry',
          [
            ...weightColumns('coffee-redry'),
            textColumn(lang('Loss', 'Upotevu'), ({ details }) => redryLoss(details), { nowrap: true }),
            { header: lang('Moisture', 'Unyevu'), nowrap: true, cell: ({ details }) => redryMoisture(details) },
            dryingMethod,
            figureColumn('Days', 'Siku'),
            badgeColumn(WORDS.status(), ({ details }) => redryStatus(details)),
          ],
          { empty: lang('No re-drying recorded yet.', 'Hakuna kukausha upya bado.') },
        ),
        typePanel('coffee-milling', [...yieldColumns('coffee-milling'), moistureColumn('Moisture %')]),
        typePanel('coffee-grading', [
          batchColumn(),
          grade,
          figureColumn('Grade kg', 'Kilo'),
          figureColumn('Defect count', 'Kasoro'),
        ]),
        typePanel('coffee-retention', [
          batchColumn(),
          detailColumn('Tested by', 'Aliyepima'),
          badgeColumn(lang('Result', 'Matokeo'), ({ details }) =>
            testResults.look(nameKey(detailText(details, 'Result'))),
          ),
        ]),
        typePanel('coffee-bagging', [
          batchColumn(),
          grade,
          figureColumn('Bag count', 'Magunia'),
          figureColumn('Net kg', 'Kilo halisi'),
          detailColumn('Bag standard', 'Kiwango cha gunia'),
        ]),
        typePanel('coffee-roasting', [
          ...yieldColumns('coffee-roasting'),
          termColumn('Roast level', 'Kiwango', roastLevels),
        ]),
        typePanel('coffee-grinding', [...yieldColumns('coffee-grinding'), termColumn('Grind', 'Usagaji', grindSizes)]),
      ]}
    />
  );
}

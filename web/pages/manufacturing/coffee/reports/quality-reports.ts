/*
 * Reports on the quality side of the coffee chain: moisture readings, grades and cupping scores,
 * sign-off of stage reports, yield per processing run and the history of each batch. Several
 * builders first pass their record types through a shared filter that follows the current
 * settings, so stages that do not count are left out. Averages and yields are worked out from the
 * underlying records or weights, not from figures already averaged.
 */
import { inOrder } from '#contract/in-order.ts';
import { dayOfRecord, detailNumber, detailText, plainNumber } from '#contract/manufacturing/action.ts';
import { batchOf, CERTIFIABLE_TYPES, typeCounts } from '#contract/manufacturing/coffee/chain.ts';
import { CONVERSIONS, twoPlaces } from '#contract/manufacturing/coffee/weight-chain.ts';
import { certificationOf } from '#contract/manufacturing/shared-mode/certification.ts';
import { sumBy } from '#contract/money.ts';
import { capitalise } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { kpi, type Report } from '#documents/reports/report.ts';
import { WORDS } from '#ui/common-words.ts';
import { PHASE_NAMES, typeName } from '../frame/chain-words.ts';
import { meanText, ofType, type Records, shareText, totalOf } from '../frame/figures.ts';
import { type Batch, furthestPhase, groupedBy, yieldVariance } from '../frame/roll-ups.ts';
import { HEADS } from '../frame/terms.ts';
import { settings } from '../frame/works.ts';
import { openBatch } from '../records/record-panel.tsx';
import { inNameOrder, kgCell } from './report-cells.ts';

/**
 * Leaves out types that `typeCounts` rejects under the current settings. The settings are read on
 * each call, so a change takes effect the next time a report is built.
 */
const inScope = (records: Records, types: string[]) =>
  ofType(records, ...types.filter((type) => typeCounts(settings(), type)));

/**
 * The record types searched for a moisture reading. The entries are short stage names, and the
 * prefix added at the end makes them match `actionType`, so a new entry must be written without
 * it.
 */
const MOISTURE_STAGES = [
  'cherry-intake',
  'parchment-intake',
  'redry',
  'drying',
  'milling',
  'grading',
  'roasting',
  'grinding',
  'warehouse-intake',
].map((stage) => `coffee-${stage}`);

/**
 * Gives cherry intake and warehouse intake a short name of their own; other stages keep the usual
 * type name.
 */
function moistureStageName(type: string): string {
  if (type === 'coffee-cherry-intake') return lang('Intake', 'Upokeaji');
  return type === 'coffee-warehouse-intake' ? lang('Warehouse', 'Ghala') : typeName(type);
}

export function moistureTrail(records: Records): Report {
  // `flatMap` filters and extends in one pass: an empty array drops a record without a usable
  // reading, and an object is kept as a single entry.
  const readings = inScope(records, MOISTURE_STAGES).flatMap((record) => {
    // The stages store moisture under different field names, so all of them are offered. Parsing
    // from text lets a blank come out as `undefined` instead of a number.
    const reading = plainNumber(
      detailText(record.details, 'Moisture % after', 'Moisture %', 'Moisture % at intake', 'Intake moisture %'),
    );
    // Compared with `undefined` and not tested for truth, so a reading of 0 is kept.
    return reading === undefined ? [] : { ...record, reading };
  });
  return {
    title: lang('Moisture Trail (all stages)', 'Ufuatiliaji wa Unyevu (hatua zote)'),
    kpis: [
      kpi('Readings', 'Usomaji', readings.length),
      kpi(
        'Average moisture',
        'Wastani wa unyevu',
        readings.length > 0 ? `${meanText(readings.map(({ reading }) => reading))}%` : '—',
      ),
    ],
    headers: [WORDS.date(), HEADS.batch(), HEADS.stage(), lang('Moisture %', 'Unyevu %')],
    rows: readings.map((record) => [
      formatCalendarDate(dayOfRecord(record)),
      batchOf(record.details) || '—',
      moistureStageName(record.actionType),
      `${record.reading}%`,
    ]),
  };
}

/**
 * Joins gradings to cuppings through the batch, as the score is held on the cupping record. A
 * batch graded into several grades lends its scores to each of them.
 */
export function gradeMix(records: Records): Report {
  const gradings = ofType(records, 'coffee-grading');
  // Cuppings by batch, limited to those with a score, so an unscored cupping does not affect an
  // average.
  const cuppings = new Map(
    groupedBy(
      ofType(records, 'coffee-cupping').filter(({ details }) => detailText(details, 'Score')),
      batchOf,
    ),
  );
  // Averages over cuppings, not over batches: scores of 80 and 84 in one batch and 88 in another
  // give 252 / 3 = 84, not the 85 that averaging per batch would give. A batch with no scored
  // cupping adds nothing.
  const meanScore = (cupped: Iterable<string>) =>
    meanText(
      [...cupped].flatMap((batch) => cuppings.get(batch) ?? []).map(({ details }) => detailNumber(details, 'Score')),
    );
  const grades = inNameOrder(gradings, (details) => detailText(details, 'Grade') || lang('Ungraded', 'Bila Daraja'));
  const graded = totalOf(gradings, 'Grade kg');
  const scoreHead = lang('Avg Cupping Score', 'Wastani wa Alama');
  // The batches of a grade go through a `Set`, so a batch graded in several records has its scores
  // counted once within that grade.
  return {
    kpis: [
      kpi('Total Graded (kg)', 'Jumla Iliyopangwa Daraja (kg)', graded),
      kpi('Grades Produced', 'Madaraja Yaliyozalishwa', grades.length),
      kpi('Total Defects', 'Jumla ya Kasoro', totalOf(gradings, 'Defect count')),
      { label: scoreHead, value: meanScore(cuppings.keys()) },
    ],
    headers: [HEADS.grade(), HEADS.kg(), lang('% of Total', '% ya Jumla'), lang('Defects', 'Kasoro'), scoreHead],
    rows: grades.map(([grade, own]) => [
      grade,
      kgCell(totalOf(own, 'Grade kg')),
      shareText(totalOf(own, 'Grade kg'), graded),
      totalOf(own, 'Defect count'),
      meanScore(new Set(own.map(({ details }) => batchOf(details)))),
    ]),
  };
}

/**
 * Anything other than returned or rejected reads as awaiting sign-off. Certified reports must be
 * filtered out before this is called, or they would get that label too.
 */
function undecidedStatus(status: string): string {
  if (status === 'returned') return lang('Returned for correction', 'Imerudishwa');
  return status === 'rejected' ? lang('Rejected', 'Imekataliwa') : lang('Awaiting sign-off', 'Inasubiri uthibitisho');
}

export function certificationStatus(records: Records): Report {
  // A report with no certification status becomes "pending", so that it is counted as awaiting
  // sign-off and stays in the list.
  const reports = inScope(records, CERTIFIABLE_TYPES).map((record) => ({
    ...record,
    status: certificationOf(record) || 'pending',
    day: dayOfRecord(record),
  }));
  // Counts over all reports in scope, including the certified ones that the rows leave out.
  const counted = (wanted: string) => reports.filter(({ status }) => status === wanted).length;
  // The comparison takes `other` before `one`, which puts the latest day first.
  return {
    subtitle: lang(
      'Stage reports still waiting on a signature, or sent back for correction. A certified report is finished and is not listed.',
      'Ripoti zinazosubiri saini au zilizorudishwa. Iliyothibitishwa haiorodheshwi.',
    ),
    kpis: [
      kpi('Awaiting Sign-off', 'Zinasubiri Uthibitisho', counted('pending')),
      kpi('Returned', 'Zilizorudishwa', counted('returned')),
      kpi('Rejected', 'Zilizokataliwa', counted('rejected')),
      kpi('Certified', 'Zilizothibitishwa', counted('certified')),
    ],
    headers: [WORDS.date(), lang('Stage Report', 'Ripoti ya Hatua'), HEADS.batch(), WORDS.status(), HEADS.remarks()],
    rows: reports
      .filter(({ status }) => status !== 'certified')
      .toSorted((one, other) => inOrder(other.day, one.day))
      .map(({ day, actionType, summary, details, status }) => [
        formatCalendarDate(day),
        lang(summary || typeName(actionType), typeName(actionType)),
        batchOf(details) || '—',
        undecidedStatus(status),
        detailText(details, 'certificationRemarks') || '—',
      ]),
  };
}

/**
 * Compares weight in with weight out, per run in the rows and per stage in the key figures.
 */
export function processingYield(records: Records): Report {
  // `CONVERSIONS` gives, for each type, the names of its input and output weight fields. Stages
  // with no runs are dropped, so they get no key figure.
  const stages = Object.entries(CONVERSIONS)
    .map(([type, [input, output]]) => ({ type, input, output, runs: inScope(records, [type]) }))
    .filter(({ runs }) => runs.length > 0);
  const rows = stages.flatMap(({ type, input, output, runs }) =>
    runs.map((run) => {
      const { details } = run;
      // A run with 1,000 kg in and 800 kg out shows a loss of 200 kg and a yield of 80%. If more
      // came out than went in, the loss is negative.
      const [kgIn, kgOut] = [detailNumber(details, input), detailNumber(details, output)];
      return [
        typeName(type),
        formatCalendarDate(dayOfRecord(run)),
        batchOf(details) || '—',
        ...[kgIn, kgOut, kgIn - kgOut].map(kgCell),
        shareText(kgOut, kgIn),
      ];
    }),
  );
  // Stage yield uses summed weights, so large runs weigh more: 100 to 50 kg and 900 to 810 kg give
  // 860 of 1,000, or 86%, while the mean of the two yields is 70%.
  return {
    kpis: [
      kpi('Runs', 'Mizunguko', rows.length),
      ...stages.map(({ type, input, output, runs }) => ({
        label: typeName(type),
        value: shareText(totalOf(runs, output), totalOf(runs, input)),
      })),
    ],
    headers: [
      HEADS.stage(),
      WORDS.date(),
      HEADS.batch(),
      lang('Kg in', 'Kilo zilizoingia'),
      lang('Kg out', 'Kilo zilizotoka'),
      lang('Loss', 'Upotevu'),
      lang('Yield', 'Mavuno'),
    ],
    rows,
  };
}

/** Each batch with its whole history, the latest first. */
export function batchTraceability(batches: readonly Batch[]): Report {
  // A weight of 0 becomes a dash, so a stage the batch has no weight for does not look like a
  // measured zero.
  const weights = (...kgs: number[]) => kgs.map((kg) => twoPlaces(kg) || '—');
  const greenHead = lang('Green kg', 'Kilo za punje');
  return {
    subtitle: lang(
      'Every batch that was worked on in this period, with its whole history.',
      'Kila kundi lililoshughulikiwa kipindi hiki, na historia yake yote.',
    ),
    kpis: [
      kpi('Batches', 'Makundi', batches.length),
      { label: greenHead, value: kgCell(sumBy(batches, ({ greenKg }) => greenKg)) },
      kpi('To regrade', 'Ya kupangwa daraja upya', batches.filter(({ regrade }) => regrade).length),
      kpi('Lost in transit', 'Iliyopotea njiani', kgCell(sumBy(batches, ({ movedLossKg }) => movedLossKg))),
    ],
    headers: [
      HEADS.batch(),
      lang('Crop and grade', 'Zao na daraja'),
      lang('Cherry kg', 'Kilo za cherry'),
      lang('Dry coffee kg', 'Kilo za kahawa kavu'),
      greenHead,
      lang('Yield', 'Mavuno'),
      HEADS.stage(),
    ],
    rows: batches.toReversed().map((batch) => {
      // May be empty; the stage cell then shows only the regrade note, or a dash when there is
      // none.
      const phase = furthestPhase(batch);
      const variance = yieldVariance(batch);
      return [
        { text: batch.batch, open: () => openBatch(batch.batch) },
        dotted(capitalise(batch.cropType), batch.grade) || '—',
        ...weights(batch.cherryKg, batch.parchmentKg, batch.greenKg),
        variance ? { text: variance.label, tone: variance.tone } : '—',
        dotted(phase && lang(...PHASE_NAMES[phase]), batch.regrade && lang('Regrade', 'Panga daraja upya')) || '—',
      ];
    }),
  };
}

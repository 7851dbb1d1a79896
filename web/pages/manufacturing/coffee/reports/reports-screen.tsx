/*
 * Ties each coffee report to the data it reads and the function that builds it, then shows the
 * ones that the viewer may run. REPORT_RULES gives a key and record types, and REPORTS turns these
 * into a source to load and a build step that takes a period. The source is a log of records, the
 * movements, the batches, or the stock in hand with the ledger. These pairs are made once, when
 * the module loads, while labels and permissions are worked out each time View renders.
 */
import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import { momentOfRecord } from '#contract/manufacturing/action.ts';
import { DELIVERY_TYPES } from '#contract/manufacturing/coffee/chain.ts';
import { SETTLEMENT } from '#contract/manufacturing/coffee/growers.ts';
import { REPORT_RULES, type ReportKey } from '#contract/manufacturing/coffee/roles.ts';
import { lang } from '#core/language.ts';
import { type Joined, joined } from '#core/requests/joined.ts';
import { mapResult } from '#core/requests/request.ts';
import { type Report, sectionsOf } from '#documents/reports/report.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { PlantReports, type SourcedReport } from '../../reports/plant-reports.tsx';
import { REPORT_NAMES, REPORT_PREFIX } from '../frame/chain-words.ts';
import { batches, coffeeLogOf } from '../frame/coffee-log.ts';
import type { Records } from '../frame/figures.ts';
import { mayRunReport, settings, settingsStore } from '../frame/works.ts';
import { saveCoffeeWorkbook } from '../ledger/coffee-workbook.ts';
import { boundsOf, readLedger, stockInHand } from '../ledger/ledger-data.ts';
import { movements } from '../movements/movement-data.ts';
import {
  baggingAndCustody,
  movementRegister,
  movementTrail,
  reception,
  releaseDispatch,
  transitLosses,
} from './handling-reports.ts';
import {
  buyerSales,
  consignmentHistory,
  contractPerformance,
  costRecovery,
  externalPurchases,
  farmerStatement,
  stockValuation,
} from './money-reports.ts';
import { batchTraceability, certificationStatus, gradeMix, moistureTrail, processingYield } from './quality-reports.ts';

const MANAGEMENT_KEYS: ReportKey[] = ['grade-mix', 'buyer-sales', 'moisture-trail', 'consignment-history'];

/**
 * The part of a SourcedReport that depends on where its data comes from; definitionOf adds the
 * label and the Excel export.
 */
type Source = Pick<SourcedReport, 'build' | 'source'>;

/** Takes the types of record that a report is about. Only those are read, not the whole chain's. */
type ReportOver = (types: string[]) => Source;

/** Compares instants as text, which is quick enough for a whole season's records. */
function madeIn(period: Period | null) {
  // The start is included and the end is not, so a record stamped exactly at `to` falls outside. A
  // null period lets every record through. Text order agrees with time order only while both sides
  // are written in the same format.
  const { from, to } = boundsOf(period);
  return (record: Records[number]) => {
    const moment = period ? momentOfRecord(record) : '';
    return !period || (moment >= from && moment < to);
  };
}

function builtFrom<Data>(source: Joined<Data>, report: (data: Data, period: Period | null) => Report): Source {
  // The load is given no period. The report callback applies it afterwards, to what was loaded.
  return { source, build: async (period) => mapResult(await source.load(), (data) => report(data, period)) };
}

/** `others` are types that the figures need beside those that the report is about. */
function overRecords(report: (records: Records, all: Records) => Report, others: string[] = []): ReportOver {
  return (types) => {
    // The Set drops a type that is named both by the report's rule and by `others`, so the log is
    // asked for it once.
    const log = coffeeLogOf([...new Set([...types, ...others])]);
    // The settings add nothing to the joined data, but joining them makes them part of what this
    // source loads.
    const source = joined([log, settingsStore.resource], () => log.data ?? []);
    // A report gets the period's records first and the unfiltered ones second. The contract and
    // cost recovery reports use only the second, so the chosen period does not narrow them.
    return builtFrom(source, (all, period) => report(all.filter(madeIn(period)), all));
  };
}

function overMovements(report: typeof movementRegister): ReportOver {
  // The record types are not taken here, because the movement reports share one source whatever
  // their rule lists.
  return () => ({
    source: movements,
    async build(period) {
      // Without the team's names the reports show ids.
      const [all] = await Promise.all([movements.load(), teamMembers.load()]);
      // The result of the team's load is dropped, so the movements alone decide what comes back. A
      // movement counts by the moment it was requested, even if it was received in a later period.
      return mapResult(all, (list) => report(list.filter(({ requestedAt }) => inPeriod(requestedAt, period))));
    },
  });
}

const valuation: Source = {
  source: joined([stockInHand, settingsStore.resource], () => ({ ledger: stockInHand.data })),
  async build(period) {
    // The settings are loaded beside the ledger because the next line reads them with settings(),
    // which has to come after this wait.
    const [ledger] = await Promise.all([readLedger(period), settingsStore.resource.load()]);
    return mapResult(ledger, (lines) => stockValuation(lines, settings()));
  },
};

const traceability = builtFrom(batches, (all, period) => {
  const isInPeriod = madeIn(period);
  // One action inside the period is enough to keep a batch, and it is kept whole, with its earlier
  // and later actions.
  return batchTraceability(all.filter(({ actions }) => actions.some(isInPeriod)));
});

/**
 * The Record type demands an entry for every ReportKey, so a new key does not compile until it is
 * given a source here.
 */
const REPORTS: Record<ReportKey, ReportOver> = {
  'farmer-statement': overRecords(farmerStatement),
  'contract-performance': overRecords((_records, all) => contractPerformance(all), DELIVERY_TYPES),
  'grade-mix': overRecords(gradeMix),
  'moisture-trail': overRecords(moistureTrail),
  'buyer-sales': overRecords(buyerSales),
  'consignment-history': overRecords(consignmentHistory),
  'cost-recovery': overRecords((_records, all) => costRecovery(all), [...DELIVERY_TYPES, SETTLEMENT]),
  'external-purchases': overRecords(externalPurchases),
  'reception-weighbridge': overRecords(reception),
  'processing-yield': overRecords(processingYield),
  'bagging-custody': overRecords(baggingAndCustody),
  'release-dispatch': overRecords(releaseDispatch),
  'certification-status': overRecords(certificationStatus),
  'stock-valuation': () => valuation,
  'batch-traceability': () => traceability,
  'movement-register': overMovements(movementRegister),
  'movement-trail': overMovements(movementTrail),
  'movement-losses': overMovements(transitLosses),
};

const reports = REPORT_RULES.map(({ key, sources }) => ({ key, types: sources, ...REPORTS[key](sources) }));

function definitionOf({ key, ...report }: (typeof reports)[number]): SourcedReport {
  // Worked out per call and not beside `reports`, so that the label follows the language in use
  // when the screen renders.
  const label = lang(...REPORT_NAMES[key]);
  return {
    key,
    label,
    ...report,
    // A report without a title of its own is saved under its label.
    saveExcel: (shown) => saveCoffeeWorkbook(`Report_${key}`, shown.title ?? label, sectionsOf(shown, label)),
  };
}

export function View() {
  const defs = reports.filter(({ key }) => mayRunReport(key)).map(definitionOf);
  return <PlantReports defs={defs} prefix={REPORT_PREFIX} managementKeys={MANAGEMENT_KEYS} />;
}

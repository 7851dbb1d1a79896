import { inPeriod, type Period } from '#contract/ledger/report-period.ts';
import { REPORT_RULES, type ReportKey } from '#contract/manufacturing/coffee/roles.ts';
import { joined } from '#core/joined.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/request.ts';
import { useFresh } from '#core/resource.ts';
import { type Report, type ReportDefinition, sectionsOf } from '#documents/reports/report.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { Loaded } from '#ui/loaded.tsx';
import { PlantReports } from '../../reports/plant-reports.tsx';
import { REPORT_NAMES, REPORT_PREFIX } from '../frame/chain-words.ts';
import { batches, coffeeLog } from '../frame/coffee-log.ts';
import type { Records } from '../frame/figures.ts';
import { mayRunReport, settings, settingsStore } from '../frame/works.ts';
import { saveCoffeeWorkbook } from '../ledger/coffee-workbook.ts';
import { boundsOf, readLedger } from '../ledger/ledger-data.ts';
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

type Build = ReportDefinition['build'];

const MANAGEMENT_KEYS: ReportKey[] = ['grade-mix', 'buyer-sales', 'moisture-trail', 'consignment-history'];

/** The batches are worked out with the rest, so that going to their report need not wait for it. */
const books = joined([coffeeLog, movements, settingsStore.resource], () => ({
  all: coffeeLog.data ?? [],
  batches: batches.data ?? [],
}));

/** Compares instants as text, which is quick enough for a whole season's records. */
function madeIn(period: Period | null) {
  const { from, to } = boundsOf(period);
  return ({ createdAt }: Records[number]) => !period || (createdAt >= from && createdAt < to);
}

function overRecords(report: (records: Records, all: Records) => Report): Build {
  return (period) => report(books.data?.all.filter(madeIn(period)) ?? [], books.data?.all ?? []);
}

function overMovements(report: typeof movementRegister): Build {
  return async (period) => {
    // Without the team's names the reports show ids.
    await teamMembers.load();
    return report(movements.data?.filter(({ requestedAt }) => inPeriod(requestedAt, period)) ?? []);
  };
}

const BUILDERS: Record<ReportKey, Build> = {
  'farmer-statement': overRecords(farmerStatement),
  'contract-performance': overRecords((_records, all) => contractPerformance(all)),
  'grade-mix': overRecords(gradeMix),
  'moisture-trail': overRecords(moistureTrail),
  'buyer-sales': overRecords(buyerSales),
  'consignment-history': overRecords(consignmentHistory),
  'cost-recovery': overRecords((_records, all) => costRecovery(all)),
  'external-purchases': overRecords(externalPurchases),
  'reception-weighbridge': overRecords(reception),
  'processing-yield': overRecords(processingYield),
  'bagging-custody': overRecords(baggingAndCustody),
  'release-dispatch': overRecords(releaseDispatch),
  'certification-status': overRecords(certificationStatus),
  'stock-valuation': async (period) =>
    mapResult(await readLedger(period), (ledger) => stockValuation(ledger, settings())),
  'batch-traceability'(period) {
    const isInPeriod = madeIn(period);
    return batchTraceability(books.data?.batches.filter(({ actions }) => actions.some(isInPeriod)) ?? []);
  },
  'movement-register': overMovements(movementRegister),
  'movement-trail': overMovements(movementTrail),
  'movement-losses': overMovements(transitLosses),
};

function definitionOf(key: ReportKey): ReportDefinition {
  const label = lang(...REPORT_NAMES[key]);
  return {
    key,
    label,
    build: BUILDERS[key],
    saveExcel: (report) => saveCoffeeWorkbook(`Report_${key}`, report.title ?? label, sectionsOf(report, label)),
  };
}

export function View() {
  useFresh(books, 30_000);
  const defs = REPORT_RULES.map(({ key }) => key)
    .filter(mayRunReport)
    .map(definitionOf);
  return (
    <Loaded resource={books}>
      {(data) => <PlantReports defs={defs} prefix={REPORT_PREFIX} revision={data} managementKeys={MANAGEMENT_KEYS} />}
    </Loaded>
  );
}

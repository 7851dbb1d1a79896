import type { Period } from '#contract/ledger/report-period.ts';
import { crushingDate } from '#contract/manufacturing/crushing/chain.ts';
import { CRUSHING_REPORT_DEFS, type ReportKey } from '#contract/manufacturing/crushing/roles.ts';
import { formatDateTime } from '#core/dates.ts';
import { joined } from '#core/joined.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/resource.ts';
import { actor, companyName } from '#core/session/session-store.ts';
import { type Report, type ReportDefinition, sectionsOf } from '#documents/reports/report.ts';
import { Loaded } from '#ui/loaded.tsx';
import { saveModeWorkbook } from '../../reports/mode-workbook.ts';
import { PlantReports } from '../../reports/plant-reports.tsx';
import { REPORT_NAMES, REPORT_PREFIX } from '../frame/names.ts';
import { mayRunReport, settingsStore } from '../frame/quarry.ts';
import { crushingLog, type Log } from '../overview/kpis.ts';
import { deliveryRegister, gatePassRegister, weighbridgeRegister } from './dispatch-reports.ts';
import { royaltySummary, salespersonCommission, transporterPayables } from './money-reports.ts';
import {
  blastRegister,
  equipmentUtilization,
  fuelUsage,
  mixingRegister,
  productionYield,
  quarryActivity,
  stockPosition,
} from './production-reports.ts';

type Builder = (log: Log, period: Period | null) => ReturnType<ReportDefinition['build']>;

const CRUSHING_REPORT_BUILDERS: Record<ReportKey, Builder> = {
  'production-yield': productionYield,
  'stock-position': stockPosition,
  'weighbridge-register': weighbridgeRegister,
  'gatepass-register': gatePassRegister,
  'blast-register': blastRegister,
  'quarry-activity': quarryActivity,
  'equipment-utilization': equipmentUtilization,
  'fuel-usage': fuelUsage,
  'mixing-register': mixingRegister,
  'royalty-summary': royaltySummary,
  'delivery-register': deliveryRegister,
  'transporter-payables': transporterPayables,
  'salesperson-commission': salespersonCommission,
};

const books = joined([crushingLog, settingsStore.resource], () => ({ log: crushingLog.data }));

function logWithin(period: Period | null): Log {
  const isWithin = (day: string) => !period || (day >= period.start && day <= period.end);
  return (type) => books.data?.log?.(type).filter((record) => isWithin(crushingDate(record))) ?? [];
}

function saveWorkbook(key: ReportKey, report: Report, coverage: string) {
  const title = report.title ?? lang(...REPORT_NAMES[key]);
  const summary = [
    ['Company', companyName() || 'Vexla'],
    ['Report', title],
    ['Period', coverage],
    ['Generated', formatDateTime(new Date())],
    ['Prepared by', actor.value?.fullName || actor.value?.email],
    ...(report.kpis ?? []).map(({ label, value }) => [label, value]),
  ];
  const heading = `VEXLA CRUSHING & MINERALS — ${title}`;
  return saveModeWorkbook(
    `Vexla_Crushing_${key}`,
    `Vexla Crushing ${title}`,
    summary,
    sectionsOf(report, title),
    heading,
  );
}

const definitionOf = (key: ReportKey): ReportDefinition => ({
  key,
  label: lang(...REPORT_NAMES[key]),
  build: (period) => CRUSHING_REPORT_BUILDERS[key](logWithin(period), period),
  saveExcel: (report, coverage) => saveWorkbook(key, report, coverage),
});

export function View() {
  useFresh(books, 30_000);
  const defs = CRUSHING_REPORT_DEFS.map(({ key }) => key)
    .filter(mayRunReport)
    .map(definitionOf);
  return (
    <Loaded resource={books}>
      {(data) => <PlantReports namesPeriod defs={defs} prefix={REPORT_PREFIX} revision={data} />}
    </Loaded>
  );
}

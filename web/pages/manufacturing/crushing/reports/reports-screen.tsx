/*
 * Ties each crushing report key to its builder and its data, and shows the reports that the user
 * may run. When the module loads, each report gets a log of its own and a source that joins that
 * log with the settings. Building a report loads the source, cuts the log to the period and calls
 * the builder; a failed load is returned in place of a report. The Excel export works from the
 * report already shown and does not build it again.
 */
import type { Period } from '#contract/ledger/report-period.ts';
import { crushingDate, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { CRUSHING_REPORT_DEFS, type ReportKey } from '#contract/manufacturing/crushing/roles.ts';
import { lang } from '#core/language.ts';
import { joined } from '#core/requests/joined.ts';
import { actor, companyName } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { type Report, type ReportDefinition, sectionsOf } from '#documents/reports/report.ts';
import { saveModeWorkbook } from '../../reports/mode-workbook.ts';
import { PlantReports, type SourcedReport } from '../../reports/plant-reports.tsx';
import { REPORT_NAMES, REPORT_PREFIX } from '../frame/names.ts';
import { mayRunReport, settingsStore } from '../frame/quarry.ts';
import { crushingLogOf, type Log } from '../overview/kpis.ts';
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

/** `all` is the log of every period. */
type Builder = (log: Log, period: Period | null, all: Log) => ReturnType<ReportDefinition['build']>;

/**
 * The Record type asks for a builder for every ReportKey, so a new key does not compile until it
 * is added here. A builder that takes only the log fits as well, since TypeScript accepts
 * functions with fewer parameters.
 */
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

function logWithin(log: Log, period: Period | null): Log {
  // Days are compared as text, which is right only while both sides are written year first with
  // padded months and days. Both end days belong to the period, and no period lets every record
  // through.
  const isWithin = (day: string) => !period || (day >= period.start && day <= period.end);
  return (type) => log(type).filter((record) => isWithin(crushingDate(record)));
}

/** Each report reads only the types of record that it is about. */
const reports = CRUSHING_REPORT_DEFS.map(({ key, sources }) => {
  // A ticket tells which invoice its load was matched with.
  const types = key === 'salesperson-commission' ? [...sources, TYPE.ticket] : sources;
  const log = crushingLogOf(types);
  // The settings are joined in because builders read settings() directly, for products, royalty
  // rates and the commission rate. Without this wait they could run before those are loaded.
  const source = joined([log, settingsStore.resource], () => log.data);
  return {
    key,
    types,
    source,
    async build(period: Period | null) {
      const read = await source.load();
      if (!read.ok) return read;
      // With no data an empty log takes its place, so that builders give empty tables and do not
      // fail. The uncut log goes along as the last argument for links that cross periods.
      const all = read.data ?? (() => []);
      return CRUSHING_REPORT_BUILDERS[key](logWithin(all, period), period, all);
    },
  };
});

function saveWorkbook(key: ReportKey, report: Report, coverage: string) {
  // A builder may set its own title; the others take the name registered for their key. The title
  // is used for the summary, the sections and the heading alike.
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

/**
 * Called while the view renders, not when the module loads, so the label follows the current
 * language. `types`, `source` and `build` pass through unchanged.
 */
const definitionOf = ({ key, ...report }: (typeof reports)[number]): SourcedReport => ({
  key,
  label: lang(...REPORT_NAMES[key]),
  ...report,
  saveExcel: (shown, coverage) => saveWorkbook(key, shown, coverage),
});

export function View() {
  const defs = reports.filter(({ key }) => mayRunReport(key)).map(definitionOf);
  return <PlantReports namesPeriod defs={defs} prefix={REPORT_PREFIX} />;
}

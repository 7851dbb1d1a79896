import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import type { Joined } from '#core/requests/joined.ts';
import { ReportCenter } from '#documents/report-center.tsx';
import type { ReportDefinition } from '#documents/reports/report.ts';
import { actionsOf } from '#features/manufacturing-records/action-data.ts';
import { savesData } from '#shell/on-demand.ts';
import { plantMode } from '../frame/plant-mode.ts';
import { allBranches } from '../frame/records-place.ts';

const FRESH_FOR_MS = 30_000;

/** A report that reads its own records, and is worked out again whenever they change. */
export interface SourcedReport extends ReportDefinition {
  source?: Joined<unknown>;
  /** The types of record that it is about. */
  types?: readonly string[];
}

interface PlantReportsProps {
  defs: SourcedReport[];
  /** What the ids of the reports' sections begin with, as `report:`. */
  prefix: string;
  /** Builds the figures again whenever it changes, for reports that share their data. */
  revision?: unknown;
  namesPeriod?: boolean;
  /** Those that the management report covers; all by default. */
  managementKeys?: string[];
}

/** Whoever opens one report mostly goes on to others, which then have their records in hand. */
function readAhead(reports: SourcedReport[]): void {
  if (savesData()) return;
  const types = new Set(reports.flatMap((report) => report.types ?? []));
  for (const type of types) void actionsOf(type).load();
}

/** A mode's reports, following the sidebar's entry for each. */
export function PlantReports({ prefix, revision, ...center }: PlantReportsProps) {
  const label = plantMode.value?.label() ?? '';
  const reportKey = activeSection.value.replace(prefix, '');
  const source = (center.defs.find(({ key }) => key === reportKey) ?? center.defs[0])?.source;
  const isRead = source?.state.value.status === 'loaded';
  useEffect(() => {
    // The report is drawn from what is in hand, and again when a colleague's records have come.
    source?.renew(FRESH_FOR_MS);
    if (isRead) readAhead(center.defs);
  }, [source, isRead]);
  return (
    <ReportCenter
      {...center}
      defs={center.defs.map((def) => ({ place: allBranches(), ...def }))}
      idPrefix="mfReport"
      moduleLabel={label}
      managementTitle={`${label} — ${lang('Management Report', 'Ripoti ya Usimamizi')}`}
      managementBundle
      signed
      reportKey={reportKey}
      revision={revision ?? source?.data}
      onOpen={(key) => showSection(prefix + key)}
    />
  );
}

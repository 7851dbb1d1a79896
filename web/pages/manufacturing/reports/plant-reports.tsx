import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { ReportCenter } from '#documents/report-center.tsx';
import type { ReportDefinition } from '#documents/reports/report.ts';
import { plantMode } from '../frame/plant-mode.ts';

interface PlantReportsProps {
  defs: ReportDefinition[];
  /** What the ids of the reports' sections begin with, as `report:`. */
  prefix: string;
  /** Builds the figures again whenever it changes. */
  revision: unknown;
  namesPeriod?: boolean;
  /** Those that the management report covers; all by default. */
  managementKeys?: string[];
}

/** A mode's reports, following the sidebar's entry for each. */
export function PlantReports({ prefix, ...center }: PlantReportsProps) {
  const label = plantMode.value?.label() ?? '';
  return (
    <ReportCenter
      {...center}
      idPrefix="mfReport"
      moduleLabel={label}
      managementTitle={`${label} — ${lang('Management Report', 'Ripoti ya Usimamizi')}`}
      managementBundle
      signed
      reportKey={activeSection.value.replace(prefix, '')}
      onOpen={(key) => showSection(prefix + key)}
    />
  );
}

/*
 * Shows the report center with the reports the current role may run. Rules are filtered first,
 * then each remaining key is joined to its look and its builder. The open report lives in the
 * page's section query, which opening a report or returning to the hub rewrites.
 */
import { lang } from '#core/language.ts';
import { sectionQuery, showSection } from '#core/page-navigation.ts';
import { ReportCenter } from '#documents/report-center.tsx';
import { WORDS } from '#ui/common-words.ts';
import { roleView } from '../access.ts';
import { reportAllowed } from '../roles/role-view.ts';
import { MONEY_REPORTS } from './money-reports.ts';
import { REGISTERS } from './registers.ts';
import { reportLook } from './report-names.ts';
import { REPORT_RULES } from './report-rules.ts';

/**
 * Merged so that one key finds its builder. Indexing by rule key below makes a rule without a
 * builder a type error.
 */
const BUILDERS = { ...MONEY_REPORTS, ...REGISTERS };

export function View() {
  const keys = REPORT_RULES.filter((rule) => reportAllowed(roleView.value, rule)).map(({ key }) => key);
  return (
    <ReportCenter
      idPrefix="attRc"
      moduleLabel={WORDS.reports()}
      filePrefix="AttorneysReports"
      managementTitle={lang('Attorneys — Management Report', 'Mawakili — Ripoti ya Uongozi')}
      managementKeys={keys}
      defs={keys.map((key) => ({
        ...reportLook(key),
        build: BUILDERS[key],
        // A builder that takes no period is read as of today.
        isUndated: BUILDERS[key].length === 0,
      }))}
      hub={{ title: WORDS.reports() }}
      reportKey={sectionQuery.value.get('section') ?? undefined}
      onOpen={(section) => showSection('reports', { section })}
      onHub={() => showSection('reports')}
    />
  );
}

/*
 * Fits one entry of the catalogue to the shared report screen. The entry becomes the only
 * definition in the list, so the choice of report type is hidden and going back leads to the
 * category of the entry.
 */
import { today } from '#contract/calendar-day.ts';
import { ALL_TIME, periodAround } from '#contract/ledger/report-period.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { ReportView } from '#documents/reports/report-view.tsx';
import type { ReportDefinition } from '#documents/reports/report.ts';
import { booksVersion } from '../accounting-api.ts';
import { asAt, buildReport, placeOf, REPORTS_AS_OF_TODAY } from './build-report.ts';
import type { ListedReport } from './catalogue.ts';
import { accountingOutputs } from './report-exports.ts';
import { periodChoice, reportPeriods } from './report-period.ts';

export function AccountingReport({ listed }: { listed: ListedReport }) {
  const { key, name, categoryKey } = listed;
  const isUndated = REPORTS_AS_OF_TODAY.includes(key);
  const definition: ReportDefinition = {
    key,
    label: name(),
    isUndated,
    place: placeOf(key),
    coverage: (range) => asAt(key, range),
    // An undated report ignores the chosen range and is built for today alone. Any other reads a
    // missing range as `ALL_TIME`.
    build: (range) => buildReport(key, isUndated ? periodAround('day', today()) : (range ?? ALL_TIME)),
  };
  // Reading `booksVersion.value` while drawing subscribes the component, so a change of the books
  // draws it again with a new revision.
  return (
    <ReportView
      config={{
        idPrefix: 'report',
        screenId: 'tab-reports',
        moduleLabel: lang('Accounting', 'Uhasibu'),
        defs: [definition],
        hub: { title: lang('Reports Center', 'Kituo cha Ripoti') },
        hideTypeSelect: true,
        periods: reportPeriods(),
        outputs: accountingOutputs(listed),
        // A status of 0 or none leaves out the brackets; 503 gives 'Failed to load report (HTTP
        // 503).'
        failureText: ({ status }) =>
          `${lang('Failed to load report', 'Imeshindwa kupakia ripoti')}${status ? ` (HTTP ${status})` : ''}.`,
      }}
      definition={definition}
      period={periodChoice}
      revision={booksVersion.value}
      onOpen={() => showSection(`rcat:${categoryKey}`)}
    />
  );
}

import { ChevronLeft, Download, FileChartColumn, Printer } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { ALL_TIME, periodAround } from '#contract/ledger/report-period.ts';
import { dotted } from '#core/dotted.ts';
import { lang, language } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import type { Failure } from '#core/request.ts';
import { useResource } from '#core/resource.ts';
import { ReportBody } from '#documents/reports/report-body.tsx';
import { Button } from '#ui/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Stack, Toolbar } from '#ui/layout.tsx';
import { Loaded } from '#ui/loaded.tsx';
import { Menu } from '#ui/menu.tsx';
import { periodLabel } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { Screen } from '#ui/screen.tsx';
import { booksVersion } from '../accounting-api.ts';
import { asAt, buildReport, REPORTS_AS_OF_TODAY } from './build-report.ts';
import type { ListedReport } from './catalogue.ts';
import {
  exportReportCSV,
  exportReportExcel,
  openAccountingManagementReport,
  printShownReport,
  type ShownReport,
} from './report-exports.ts';
import { periodChoice, reportPeriods, reportRange } from './report-period.ts';

function failureLine({ status }: Failure): string {
  return `${lang('Failed to load report', 'Imeshindwa kupakia ripoti')}${status ? ` (HTTP ${status})` : ''}.`;
}

/** They work on the report that is on screen, and wait while there is none. */
function ExportButtons({ shown }: { shown: ShownReport | undefined }) {
  return (
    <>
      <Button icon={Printer} disabled={!shown} onClick={() => shown && printShownReport(shown)}>
        {WORDS.print()}
      </Button>
      <Menu
        icon={Download}
        label={WORDS.export()}
        disabled={!shown}
        actions={[
          { label: 'Excel (.xlsx)', run: () => shown && exportReportExcel(shown) },
          { label: 'CSV', run: () => shown && exportReportCSV(shown) },
        ]}
      />
    </>
  );
}

export function ReportView({ listed }: { listed: ListedReport }) {
  const isAsOfToday = REPORTS_AS_OF_TODAY.includes(listed.key);
  const range = isAsOfToday ? periodAround('day', today()) : reportRange();
  const built = useResource(
    () => buildReport(listed.key, range ?? ALL_TIME),
    [listed.key, range?.start, range?.end, language.value, booksVersion.value],
  );
  const state = built.state.value;
  const period = asAt(listed.key, range) ?? periodLabel(range);
  const shown = built.data && { title: listed.name(), report: built.data, range, asAt: asAt(listed.key, range) };

  return (
    <Screen
      id="tab-reports"
      title={listed.name()}
      description={dotted(period, built.data?.note)}
      moreActions={[
        {
          label: lang('All reports', 'Ripoti zote'),
          icon: ChevronLeft,
          run: () => showSection(`rcat:${listed.categoryKey}`),
        },
      ]}
    >
      <Toolbar
        actions={
          <>
            <ExportButtons shown={shown} />
            <Button
              variant="primary"
              icon={FileChartColumn}
              onClick={() => openAccountingManagementReport(reportRange())}
            >
              {lang('Management Report', 'Ripoti ya Usimamizi')}
            </Button>
          </>
        }
      >
        {!isAsOfToday && (
          <PeriodPicker
            options={reportPeriods()}
            value={periodChoice.value}
            onChange={(choice) => (periodChoice.value = choice)}
          />
        )}
      </Toolbar>
      <Stack id="reportBody">
        <Loaded resource={built} failed={state.status === 'failed' ? failureLine(state.failure) : undefined}>
          {(report) => <ReportBody report={report} idPrefix="rpt" />}
        </Loaded>
      </Stack>
    </Screen>
  );
}

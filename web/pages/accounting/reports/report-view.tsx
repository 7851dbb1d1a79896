import { ChevronLeft, Download, FileChartColumn, Printer } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { ALL_TIME, periodAround } from '#contract/ledger/report-period.ts';
import { dotted } from '#core/dotted.ts';
import { lang, language } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import type { Failure } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { ReportBody } from '#documents/reports/report-body.tsx';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { periodLabel } from '#ui/period/period-options.ts';
import { PeriodPicker } from '#ui/period/period-picker.tsx';
import { Stack, Toolbar } from '#ui/screen/layout.tsx';
import { ActionButton } from '#ui/screen/screen-actions.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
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

/** Print and export work on the report that is on screen, and wait while there is none. */
function reportOutputs(shown: ShownReport | undefined) {
  const disabled = !shown;
  return {
    print: { label: WORDS.print(), icon: Printer, disabled, run: () => shown && printShownReport(shown) },
    files: [
      { label: 'Excel (.xlsx)', disabled, run: () => shown && exportReportExcel(shown) },
      { label: 'CSV', disabled, run: () => shown && exportReportCSV(shown) },
    ],
    management: {
      label: lang('Management Report', 'Ripoti ya Usimamizi'),
      icon: FileChartColumn,
      run: () => openAccountingManagementReport(reportRange()),
    },
  };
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

  const isPhone = isPhoneLayout.value;
  const { print, files, management } = reportOutputs(shown);
  const exports = { label: WORDS.export(), icon: Download, actions: files };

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
        ...(isPhone ? [print, management, exports] : []),
      ]}
    >
      {!(isPhone && isAsOfToday) && (
        <Toolbar
          actions={
            !isPhone && (
              <>
                <ActionButton action={print} />
                <Menu {...exports} disabled={!shown} />
                <ActionButton variant="primary" action={management} />
              </>
            )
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
      )}
      <Stack id="reportBody">
        <Loaded resource={built} failed={state.status === 'failed' ? failureLine(state.failure) : undefined}>
          {(report) => <ReportBody report={report} idPrefix="rpt" />}
        </Loaded>
      </Stack>
    </Screen>
  );
}

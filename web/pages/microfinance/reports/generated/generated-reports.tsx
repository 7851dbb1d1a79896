/*
 * Lets a user request a report for a period, look through the reports already generated, and
 * export them. `RequestForm` posts the request and opens the new report at once, while the list
 * below opens older ones, and both paths meet in `viewReport`. The dialog shows the report's
 * presentation, loading it first if the record came without it. The list source and the last
 * request live at module level, outside the components.
 */
import { signal } from '@preact/signals';
import { addMonths, calendarDay, today } from '#contract/calendar-day.ts';
import {
  type GeneratedReport,
  REPORT_TITLES,
  REPORT_TYPES,
  type ReportType,
} from '#contract/microfinance/reports/generated-report.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useFresh, useResource } from '#core/requests/resource.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { asWords } from '#features/microfinance/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { errorAndReason } from '../../lending-data.ts';
import { branchName } from '../../names.ts';
import { reportRequests } from '../report-data.ts';
import { saveExport } from '../save-export.ts';
import { PresentedReport } from './presentation.tsx';
import { reportText } from './report-text.ts';

/**
 * The fields are spread unchanged into the body of the generate request, so their names must match
 * what the server reads. The period holds calendar days as text.
 */
interface ReportRequest {
  reportType: ReportType;
  periodFrom: string;
  periodTo: string;
}

const reports = reportRequests.list('GET /mf/reports', 'reports?');
/**
 * Keeps the last successful request while the module stays loaded, so the form opens with the same
 * choices when it is mounted again.
 */
const lastAsked = signal<ReportRequest>();

const titleOf = (type: ReportType) => lang(...REPORT_TITLES[type]);

/**
 * Known types get their translated title, whatever title the record holds. Other types use the
 * stored title, or else the type itself split at its underscores and turned into words.
 */
function headingOf({ reportType, title }: GeneratedReport): string {
  const known = REPORT_TYPES.find((type) => type === reportType);
  return known ? titleOf(known) : reportText(title || reportType.split('_').map(asWords).join(' '));
}

/**
 * Branch names follow the days when the report is limited to certain branches. A missing list is
 * treated as empty and adds nothing.
 */
function periodOf({ periodFrom, periodTo, branchIds = [] }: GeneratedReport): string {
  const days = `${formatCalendarDate(periodFrom)} ${lang('to', 'hadi')} ${formatCalendarDate(periodTo)}`;
  return dotted(days, ...branchIds.map(branchName));
}

/**
 * The server renders the file from the report id alone, so exporting does not depend on the
 * presentation having loaded in the dialog.
 */
function exportResult({ reportId }: GeneratedReport, format: 'docx' | 'xlsx') {
  const kind = format.toUpperCase();
  const asked = { bare: true, params: { reportId }, query: { format }, as: 'file' } as const;
  return saveExport({
    request: () => reportRequests.call('GET /mf/reports/:reportId/export', asked),
    // A `File` brings its own name. Otherwise the name is built from the first eight characters of
    // the id, so a1b2c3d4e5 exported to Excel becomes report-a1b2c3d4.xlsx.
    nameOf: (file) => (file instanceof File ? file.name : `report-${reportId.slice(0, 8)}.${format}`),
    words: {
      started: lang(`Preparing ${kind} export...`, `Inaandaa upakuaji wa ${kind}...`),
      done: lang(`${kind} export downloaded.`, `Upakuaji wa ${kind} umekamilika.`),
      failed: lang('Export error: ', 'Hitilafu ya upakuaji: '),
    },
  });
}

function ReportResult({ report }: { report: GeneratedReport }) {
  // A report that already holds its presentation is wrapped as a success without a request. Either
  // way `Loaded` gets the same kind of resource.
  const whole = useResource(async () =>
    report.presentation
      ? succeed(report)
      : reportRequests.call('GET /mf/reports/:reportId/result', { bare: true, params: report }),
  );
  const footer = (
    <>
      <Button onClick={() => exportResult(report, 'docx')}>{lang('Export Word', 'Pakua Word')}</Button>
      <Button variant="primary" onClick={() => exportResult(report, 'xlsx')}>
        {lang('Export Excel', 'Pakua Excel')}
      </Button>
    </>
  );
  return (
    <Dialog title={headingOf(report)} description={periodOf(report)} size="wide" footer={footer}>
      <Loaded resource={whole}>{({ presentation }) => <PresentedReport {...presentation} />}</Loaded>
    </Dialog>
  );
}

const viewReport = (report: GeneratedReport) => void openDialog(() => <ReportResult report={report} />);

function RequestForm() {
  // `peek` reads the signal without subscribing, so storing a new request does not render the form
  // again. On first use the period runs from one month ago to today: opened on 15 June, it starts
  // on 15 May.
  const form = useForm<ReportRequest, GeneratedReport>({
    initial: lastAsked.peek() ?? {
      reportType: 'aging_analysis',
      periodFrom: addMonths(today(), -1),
      periodTo: today(),
    },
    // The acting user is read at the moment of submitting, not when the form is first shown.
    submit: (asked) =>
      reportRequests.call('POST /mf/reports/generate', { body: { ...asked, generatedByUserId: actingUserId() } }),
    failure: errorAndReason(),
    // Runs after a successful save, so a failed request does not replace the remembered choices.
    onSaved(report, asked) {
      lastAsked.value = asked;
      toast(lang('Report generated: ', 'Ripoti imetengenezwa: ') + reportText(report.title || report.reportType));
      viewReport(report);
    },
  });
  const { fields } = form;
  // Built during rendering because the titles depend on the current language.
  const types = REPORT_TYPES.map((value) => ({ value, label: titleOf(value) }));
  const footer = (
    <Row justify="end">
      <SubmitButton of={form}>{lang('Generate report', 'Tengeneza ripoti')}</SubmitButton>
    </Row>
  );
  return (
    <Form form={form} columns={3} footer={footer}>
      <SelectField id="rpt-type" label={lang('Report', 'Ripoti')} options={types} field={fields.reportType} />
      <DateField id="rpt-from" label={lang('From', 'Kuanzia')} field={fields.periodFrom} required />
      <DateField id="rpt-to" label={lang('To', 'Hadi')} field={fields.periodTo} required />
    </Form>
  );
}

/**
 * The list uses `headingOf` and `periodOf` just as the dialog does, so a row and the report it
 * opens carry the same title and period.
 */
export function GeneratedReports() {
  useFresh(reports);
  return (
    <Stack>
      <Card>
        <RequestForm />
      </Card>
      <RecordList<GeneratedReport>
        id="reports-table"
        source={reports}
        rowKey={({ reportId }) => reportId}
        columns={[
          textColumn(lang('Report', 'Ripoti'), headingOf, { strong: true }),
          textColumn(WORDS.period(), periodOf, { phone: 'double' }),
          dateColumn(lang('Generated', 'Imetolewa'), ({ generatedAt }) => calendarDay(generatedAt)),
        ]}
        rowActions={(report) => [{ label: WORDS.view(), run: () => viewReport(report) }]}
        empty={lang('No reports yet.', 'Bado hakuna ripoti.')}
      />
    </Stack>
  );
}

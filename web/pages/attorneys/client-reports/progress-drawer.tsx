/*
 * Opens a drawer for one client in which a progress report is generated, edited, moved to review
 * or published, and earlier ones are reopened. The drawer owns one signal, `shown`, which its
 * parts share: generating fills it, saving or moving replaces it with the server's copy, and a
 * click in the list swaps it. Because a swap discards the open editor, each of these writers
 * checks something first. Status moves and the PDF download depend on stored texts, so typed text
 * is saved before them and a failed save stops them.
 */
import { type Signal, useSignal } from '@preact/signals';
import {
  type EngagementReport,
  type PeriodPreset,
  REPORT_TEXTS,
} from '#contract/attorneys/client-reports/engagement-report.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { hasUnsavedChanges } from '#core/unsaved-work.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { progressReportWord } from './report-action.ts';
import { downloadAction } from './report-commands.ts';
import { ReportEditor } from './report-editor.tsx';
import { ReportOptionFields, type ReportOptions, USUAL_OPTIONS } from './report-options.tsx';
import { curationStatuses, periodInWords, reportStatuses } from './report-terms.ts';

/**
 * Undefined means that no report is open, and the drawer then shows just the generate form and the
 * list.
 */
type Shown = Signal<EngagementReport | undefined>;

const presets = vocabulary<PeriodPreset>({
  weekly: ['This week', 'Wiki hii'],
  monthly: ['This month', 'Mwezi huu'],
  quarterly: ['This quarter', 'Robo hii'],
  biannual: ['This half-year', 'Nusu mwaka huu'],
  yearly: ['This year', 'Mwaka huu'],
  custom: ['Custom range', 'Tarehe nyingine'],
});

function Generate({ clientId, shown }: { clientId: string; shown: Shown }) {
  const form = useForm<ReportOptions & { preset: PeriodPreset }, EngagementReport>({
    initial: { ...USUAL_OPTIONS, preset: 'monthly' },
    // The dates are split off so that they travel inside `period`, and then only for a custom
    // range. After a switch from custom back to monthly, dates still held by the form are dropped
    // and the body carries { preset: 'monthly' }.
    submit: ({ preset, startAt, endAt, ...options }) =>
      firm.call('POST /attorneys/clients/:clientId/engagement-reports', {
        params: { clientId },
        body: {
          ...options,
          includeUnpublished: true,
          period: preset === 'custom' ? { preset, startAt, endAt } : { preset },
        },
      }),
    // The toast comes before the check, so someone whose typed text keeps the old report open
    // still learns that the new one was made.
    onSaved(report) {
      toast(lang('Engagement report generated', 'Ripoti ya mteja imetengenezwa'));
      // Texts typed meanwhile stay, and the new report is in the list.
      if (!hasUnsavedChanges()) shown.value = report;
    },
    failure: firmFailure(),
  });
  const footer = (
    <Row justify="end">
      <SubmitButton of={form}>{lang('Generate report', 'Tengeneza ripoti')}</SubmitButton>
    </Row>
  );
  return (
    <Form form={form} footer={footer}>
      <SelectField field={form.fields.preset} label={WORDS.period()} options={presets.options()} />
      <ReportOptionFields fields={form.fields} isCustom={form.values.preset === 'custom'} />
    </Form>
  );
}

/**
 * A report without a status counts as a draft, the same default as in `OpenReport`, so the badge
 * agrees with the buttons offered there.
 */
function StatusBadge({ report: { status = 'draft' } }: { report: EngagementReport }) {
  const { label, tone } = reportStatuses.look(status);
  return <Badge tone={tone}>{label}</Badge>;
}

/**
 * `shown` is passed beside `report` because the requests below finish later, when the signal may
 * already hold something else than the report this card was drawn with.
 */
function OpenReport({ report, shown }: { report: EngagementReport; shown: Shown }) {
  const { status = 'draft', curationStatus } = report;
  const pdf = downloadAction(report, 'pdf');

  /** Unless another report was opened meanwhile. */
  function show(saved: EngagementReport) {
    // If the answer for report A arrives while B is open, the ids differ and B stays. The same
    // test does nothing when no report is open.
    if (shown.peek()?.reportId === saved.reportId) shown.value = saved;
  }

  // `saveTexts` is the editor's own submit. The transition request carries the target status and
  // no texts, so the typed ones must be stored first, otherwise the report would move on with its
  // older wording. A falsy result ends the move with the status unchanged.
  async function move(to: 'review' | 'published', saveTexts: () => Promise<unknown>) {
    if (!(await saveTexts())) return;
    await runRequest({
      async request() {
        const moved = await firm.call('POST /attorneys/engagement-reports/:reportId/transition', {
          params: report,
          body: { to },
        });
        // A successful answer holds the report with its new status, and showing it updates the
        // badge and the buttons. The result is returned untouched either way, because `runRequest`
        // needs it to choose between the success and failure messages.
        if (moved.ok) show(moved.data);
        return moved;
      },
      success:
        to === 'published'
          ? lang('Engagement report published', 'Ripoti ya mteja imechapishwa')
          : lang('Engagement report marked for review', 'Ripoti ya mteja inasubiri ukaguzi'),
      failure: firmFailure(),
    });
  }

  return (
    <Card
      title={periodInWords(report) || progressReportWord()}
      description={dotted(
        report.v2?.reference,
        curationStatus && `${lang('Polish', 'Uboreshaji')}: ${curationStatuses.label(curationStatus)}`,
      )}
      actions={<StatusBadge report={report} />}
    >
      <ReportEditor
        report={report}
        texts={REPORT_TEXTS}
        savedText={lang('Engagement report saved', 'Ripoti ya mteja imehifadhiwa')}
        onSaved={show}
        actions={({ submit, dirty }) => (
          <ActionButtons
            size="medium"
            actions={[
              { ...pdf, run: async () => (!dirty.peek() || (await submit())) && pdf.run() },
              status === 'draft' && {
                label: lang('Mark for review', 'Peleka kukaguliwa'),
                // Both moves submit the form even if nothing was typed, whereas the PDF button
                // submits a dirty form only and downloads if that worked. A draft gets both moves,
                // so it can be published without passing through review, and a published report
                // gets neither.
                run: () => move('review', submit),
              },
              status !== 'published' && { label: lang('Publish', 'Chapisha'), run: () => move('published', submit) },
            ]}
          />
        )}
      />
    </Card>
  );
}

function ProgressDrawer({ clientId }: { clientId: string }) {
  const shown: Shown = useSignal();
  const pack = firm.useResource('GET /attorneys/clients/:clientId/progress-report', { params: { clientId } });
  // The query names no client, so the rows may belong to anyone. The list below narrows them to
  // this client and leaves out reports whose source is 'attached'.
  const reports = firm.useList('GET /attorneys/engagement-reports', 'reports?', { query: { limit: 200 } });

  async function open(report: EngagementReport) {
    // Comparing the ids first means that a click on the row already open asks nothing and changes
    // nothing. For another row the question must be answered before the assignment, because the
    // new id replaces the editor and whatever was typed in it.
    if (report.reportId !== shown.value?.reportId && (await mayLeaveForms())) shown.value = report;
  }

  // The `key` on `OpenReport` ties its state to the report id. Another report therefore gets a
  // fresh editor, while a saved copy of the same report just passes new props to the existing one.
  return (
    <Drawer size="large" title={progressReportWord()} description={pack.data?.displayName}>
      <Stack>
        <Generate clientId={clientId} shown={shown} />
        {shown.value && <OpenReport key={shown.value.reportId} report={shown.value} shown={shown} />}
        <Card title={lang('This client’s reports', 'Ripoti za mteja huyu')}>
          <Loaded resource={reports}>
            {(all) => (
              <ShortList most={20} empty={lang('No reports yet', 'Bado hakuna ripoti')}>
                {all
                  .filter((report) => report.clientId === clientId && report.source !== 'attached')
                  .map((report) => (
                    <Item
                      key={report.reportId}
                      title={periodInWords(report)}
                      detail={report.v2?.reference}
                      trailing={<StatusBadge report={report} />}
                      selected={report.reportId === shown.value?.reportId}
                      onClick={() => void open(report)}
                    />
                  ))}
              </ShortList>
            )}
          </Loaded>
        </Card>
      </Stack>
    </Drawer>
  );
}

export const openProgressReport = (clientId: string) => openDialog(() => <ProgressDrawer clientId={clientId} />);

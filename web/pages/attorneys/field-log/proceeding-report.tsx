/*
 * Records what happened at a proceeding and shows the reports that a case already has. The form
 * can be filled by voice or by hand; both write to the same fields, and the text areas stay folded
 * until one of the two, or an attempt to save, opens them. Saving uploads the files first and then
 * posts the report with their ids. The cards draw on one case pack, in which each report is
 * matched to its hearing and its documents by id.
 */
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import type { Hearing, HearingReport, MatterPack } from '#contract/attorneys/case-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { may } from '../access.ts';
import { onPortal, publishAction } from '../case-file/case-actions.tsx';
import { Dictation } from '../dictation/dictation.tsx';
import { heard } from '../dictation/filled-fields.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { shownName } from '../labels/human-label.ts';
import { proceedingTitle } from '../labels/own-terms.ts';
import { AttachedFiles, AttachmentsField, uploadFiles } from './case-files.tsx';
import { DetailsToggle, LOG_WORDS } from './log-fields.tsx';

/**
 * A function, so the words follow the language at the time of drawing. The dialog title and the
 * report cards share it.
 */
export const proceedingReportWord = () => lang('Proceeding report', 'Ripoti ya kikao');
const summaryWord = () => lang('Summary', 'Muhtasari');

/**
 * The hearing is fixed when the dialog opens: its id goes into the request path, and its case id
 * serves both the upload and the dictation.
 */
export function openHearingReport(hearing: Hearing) {
  const { hearingId, matterId } = hearing;
  const noFiles: File[] = [];
  return openFormDialog({
    id: 'attHearingReportForm',
    drawer: true,
    columns: 1,
    title: proceedingReportWord(),
    description: lang(
      'Tap the mic and speak — AI fills the proceeding report.',
      'Gusa maikrofoni uongee — AI inajaza ripoti ya kikao.',
    ),
    submitLabel: lang('Save report', 'Hifadhi ripoti'),
    initial: { summary: '', actionsTaken: '', nextSteps: '', publishToClient: false, files: noFiles },
    // `texts` is what remains after the named values, here `actionsTaken` and `nextSteps`. A text
    // field added to `initial` would land in it and be sent without further change.
    async submit({ summary, publishToClient, files, ...texts }) {
      // The upload comes first because the report refers to the files by id. If it fails, its
      // result is handed back and no report is posted, so a report is not stored without the files
      // that were chosen for it.
      const uploaded = await uploadFiles(matterId, files);
      if (!uploaded.ok) return uploaded;
      return firm.call('POST /attorneys/hearings/:hearingId/reports', {
        params: { hearingId },
        body: { summary: summary.trim(), ...textsToSend(texts), publishToClient, attachmentFileIds: uploaded.data },
      });
    },
    success: lang('Proceeding report saved', 'Ripoti ya kikao imehifadhiwa'),
    failure: firmFailure(),
    // A component in its own right, which is why it may use hooks; its state lasts as long as the
    // dialog body is mounted.
    body: function Fields(form) {
      const { fields } = form;
      // The text areas show when this is true or once saving has been attempted. After an attempt
      // the toggle is no longer drawn, since the section then stays open whatever this value says.
      const hasDetails = useSignal(false);
      // Points at the wrapper and not at a single field, so the focus step below finds its target
      // by position.
      const details = useRef<HTMLDivElement>(null);
      // Runs after the render that unhides the section, which matters because a browser does not
      // focus an element inside a hidden one. The first textarea is the one focused, so the
      // summary has to stay first in the stack. With `attempted` as the sole dependency, typing in
      // the summary does not run this again and pull the focus back.
      useEffect(() => {
        if (form.attempted.value && !fields.summary.value.trim()) details.current?.querySelector('textarea')?.focus();
      }, [form.attempted.value]);
      return (
        <>
          <Facts
            facts={[
              { label: lang('Proceeding', 'Kikao'), value: proceedingTitle(hearing) },
              { label: lang('Venue', 'Mahali'), value: shownName(hearing.venue) },
              { label: lang('Scheduled at', 'Kimepangwa'), value: formatDateTime(hearing.scheduledAt) },
            ]}
          />
          <Dictation
            formKind="hearing"
            matterId={matterId}
            current={() => ({
              summary: fields.summary.value,
              actionsTaken: fields.actionsTaken.value,
              nextSteps: fields.nextSteps.value,
            })}
            onFields={({ summary, actionsTaken, nextSteps }) => {
              // Just these three texts are taken from the dictation. The portal checkbox and the
              // files are left as the user set them.
              form.set(heard({ summary, actionsTaken, nextSteps }));
              // Unfolds the section so that the dictated text can be read and corrected before it
              // is saved.
              hasDetails.value = true;
            }}
          />
          {!form.attempted.value && <DetailsToggle isOpen={hasDetails} />}
          <div ref={details} hidden={!hasDetails.value && !form.attempted.value}>
            <Stack>
              <TextAreaField
                field={fields.summary}
                label={summaryWord()}
                required={lang('Summary is required for a proceeding report.', 'Ripoti ya kikao inahitaji muhtasari.')}
                placeholder={lang('What happened in court today…', 'Kilichotokea mahakamani leo…')}
              />
              <TextAreaField
                rows={2}
                field={fields.actionsTaken}
                label={LOG_WORDS.actionsTaken()}
                placeholder={lang('Filed submissions / Examined witness…', 'Kuwasilisha hoja / Kumhoji shahidi…')}
              />
              <TextAreaField
                rows={2}
                field={fields.nextSteps}
                label={LOG_WORDS.nextSteps()}
                placeholder={lang('Prepare bundle for next mention…', 'Andaa nyaraka za kikao kijacho…')}
              />
              <CheckboxField field={fields.publishToClient} label={LOG_WORDS.publish()} />
            </Stack>
          </div>
          <AttachmentsField field={fields.files} />
        </>
      );
    },
  });
}

/**
 * One report with its hearing, its texts and its files. A published report carries a badge where
 * the others offer publishing, so the action disappears once `publishedAt` is set in the pack.
 */
function ReportCard({ report, pack }: { report: HearingReport; pack: MatterPack }) {
  // The empty default lets a report without attachments pass through the `includes` filter below,
  // which then matches no document.
  const { hearingId, reportId, publishedAt, attachmentFileIds = [] } = report;
  // The pack may have no such hearing. The card then goes without its description line, and the
  // report itself is still shown.
  const hearing = pack.hearings?.find((one) => one.hearingId === hearingId);
  // Publishing sends just the two ids in the path with an empty body. The action is built for each
  // card, but it is offered when the report is unpublished and the member holds `hearings.write`.
  const publish = publishAction(() =>
    firm.call('POST /attorneys/hearings/:hearingId/reports/:reportId/publish', {
      params: { hearingId, reportId },
      body: {},
    }),
  );
  // The summary is always listed, while the two optional texts appear when filled. `!!` turns an
  // empty text into false, so the list of facts gets either a fact or false and no stray empty
  // string.
  return (
    <Card
      title={proceedingReportWord()}
      description={hearing && dotted(proceedingTitle(hearing), formatDateTime(hearing.scheduledAt))}
      actions={
        publishedAt ? (
          <Badge tone="success">{onPortal()}</Badge>
        ) : (
          <ActionButtons actions={[may('hearings.write') && publish]} />
        )
      }
    >
      <Stack gap="small">
        <Facts
          facts={[
            { label: summaryWord(), value: report.summary, wide: true },
            !!report.actionsTaken && { label: LOG_WORDS.actionsTaken(), value: report.actionsTaken, wide: true },
            !!report.nextSteps && { label: LOG_WORDS.nextSteps(), value: report.nextSteps, wide: true },
          ]}
        />
        <AttachedFiles
          files={pack.documents?.filter(({ documentId }) => attachmentFileIds.includes(documentId)) ?? []}
        />
      </Stack>
    </Card>
  );
}

/**
 * Keeps the order of the pack, and draws nothing when the pack has no reports.
 */
export function ProceedingReports({ pack }: { pack: MatterPack }) {
  return (
    <>
      {pack.hearingReports?.map((report) => (
        <ReportCard key={report.reportId} report={report} pack={pack} />
      ))}
    </>
  );
}

/*
 * Edits the texts of one report and stores them with a single request. Callers choose which texts
 * appear and may add buttons that receive the same form, for instance to save before publishing.
 * The form stays open after saving, reports the saved copy through `onSaved`, and is joined to a
 * draft and to a guard against leaving with changes.
 */
import type { ComponentChildren } from 'preact';
import type {
  EngagementReport,
  ReportSections,
  ReportText,
} from '#contract/attorneys/client-reports/engagement-report.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';
import { failedAs } from './report-terms.ts';

const textNames = vocabulary<ReportText>({
  executiveSummary: ['Summary', 'Muhtasari'],
  developments: ['Developments', 'Maendeleo'],
  deliverablesNarrative: ['Work delivered', 'Kazi zilizokamilika'],
  nextSteps: ['Next steps', 'Hatua zinazofuata'],
  decisionsNeeded: ['What we need from the client', 'Tunachohitaji kutoka kwa mteja'],
});

const LATEST = 500;
const ALL = 100_000;

interface ReportEditorProps {
  report: EngagementReport;
  texts: readonly ReportText[];
  savedText: string;
  onSaved?: (report: EngagementReport) => void;
  /** Further buttons, which may save the texts first. */
  actions?: (form: FormState<ReportSections, EngagementReport>) => ComponentChildren;
}

/** Only the list tells, newest first. An old report is looked for among all. */
async function readReports(reportId: string): Promise<Result<EngagementReport[]>> {
  const read = (limit: number) => firm.rows('GET /attorneys/engagement-reports', 'reports?', { query: { limit } });
  const latest = await read(LATEST);
  // The first read is enough if it failed, came back with fewer than 500 rows, or contains the
  // report. With 320 rows and no match there is nothing further to fetch, so that list is returned
  // without it. Only 500 rows without the id lead to the second, much larger read.
  const isListed = !latest.ok || latest.data.length < LATEST || latest.data.some((one) => one.reportId === reportId);
  return isListed ? latest : read(ALL);
}

/**
 * Used for the initial values and for the re-read record alike, so both have the same shape. A
 * report without sections gives an empty object.
 */
const sectionsOf = ({ sections = {} }: EngagementReport) => sections;

export function ReportEditor({ report, texts, savedText, onSaved, actions }: ReportEditorProps) {
  const form = useForm<ReportSections, EngagementReport>({
    initial: sectionsOf(report),
    record: editedRecord(readReports, 'reportId', report, sectionsOf),
    submit: (sections) =>
      firm.call('PATCH /attorneys/engagement-reports/:reportId', { params: report, body: { sections } }),
    staysOpen: true,
    onSaved(saved) {
      toast(savedText);
      onSaved?.(saved);
    },
    failure: failedAs('Could not save', 'Imeshindwa kuhifadhi'),
  });
  // The guard gets a function, so it can read the dirty state at the moment of leaving.
  useUnsavedGuard(() => form.dirty.value, draftIsKept());
  const footer = (
    <Row justify="end">
      {actions?.(form)}
      <SubmitButton of={form}>{lang('Save text', 'Hifadhi maandishi')}</SubmitButton>
    </Row>
  );
  // The draft name contains the report id, which keeps the drafts of different reports apart. A
  // text not yet written shows as an empty field, and each change passes just its own key to the
  // form.
  return (
    <Form form={form} columns={1} footer={footer}>
      <FormDraft form={form} name={`client-report:${report.reportId}`} />
      {texts.map((name) => (
        <TextAreaField
          key={name}
          rows={4}
          label={textNames.label(name)}
          value={form.values[name] ?? ''}
          onChange={(text) => form.set({ [name]: text })}
        />
      ))}
    </Form>
  );
}

/*
 * Builds the editor in which a document and its schedule are changed together. withSchedule adds
 * the schedule's fields to an editor description, and scheduledEditor decides how saving works. A
 * source that is still a draft is edited in place and its schedule updated along with it. An
 * issued source is left alone: its terms fill a new draft, and the schedule moves to that draft
 * once it is stored.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { RecurringSchedule } from '#contract/accounting/recurring-schedule.ts';
import { lang } from '#core/language.ts';
import { FieldSet } from '#ui/form/form-layout.tsx';
import type { EditorDescription } from '../documents/document-editor.tsx';
import { documentValues } from '../documents/document-values.ts';
import { alongWithSchedule } from './edited-schedule.ts';
import { repeatedTerms } from './repeated-terms.ts';
import { ScheduleFields } from './schedule-fields.tsx';
import { replaceSchedule, requireRunning, saveScheduleSettings } from './schedule-requests.ts';
import { scheduleValues } from './schedule-values.ts';

/** A document's editor, with the fields of its schedule under the totals. */
export function withSchedule(
  { More, ...editor }: EditorDescription,
  isStored = Boolean(editor.stored),
): EditorDescription {
  return {
    ...editor,
    footerNote: undefined,
    // Keeps whatever the editor already showed in this place and puts it after the schedule.
    // Emailing is offered for invoices only.
    More: ({ form }) => (
      <>
        <FieldSet legend={lang('Schedule', 'Ratiba')} columns={4}>
          <ScheduleFields field={form.fields.schedule} isStored={isStored} sends={editor.documentType === 'invoice'} />
        </FieldSet>
        {More && <More form={form} />}
      </>
    ),
  };
}

/**
 * Edits a schedule together with what it repeats. A document that was issued stays as it is: the new terms are a draft,
 * which is billed from the next billing date on.
 */
export function scheduledEditor(
  stored: RecurringSchedule,
  source: AccountingDocument,
  editorOf: (source?: AccountingDocument) => EditorDescription,
): EditorDescription {
  const schedule = scheduleValues(stored);
  if (source.status === 'draft') {
    const editor = withSchedule(editorOf(source));
    return {
      ...editor,
      initial: { ...editor.initial, schedule },
      alongWith: alongWithSchedule(stored),
      // Sends the schedule's settings joined with what is stored by now, so a change made
      // elsewhere in the meantime survives.
      alsoSave: (_document, values) => saveScheduleSettings(stored, values.schedule),
    };
  }
  const { referenceNumber, branchId, warehouseId, documentType } = source;
  const notice = lang(
    `${referenceNumber} stays as it was issued. What you change here counts from the next billing date on.`,
    `${referenceNumber} inabaki kama ilivyotolewa. Unachobadilisha hapa kitaanza tarehe inayofuata.`,
  );
  // The editor is opened without a source, so that saving creates a document instead of changing
  // the issued one. The type must then be given by hand, and `true` says that the schedule is
  // stored although the document isn't.
  const { record, ...editor } = withSchedule({ ...editorOf(), documentType }, true);
  return {
    ...editor,
    notice,
    initial: { ...documentValues(repeatedTerms(source, schedule.billingDate)), schedule },
    defaults: undefined,
    // Runs the editor's own conversion first, then fixes what may not differ: the result is a
    // draft in the branch and warehouse of the source.
    record: (values) => ({ ...record?.(values), status: 'draft', branchId, warehouseId }),
    // Asked before the draft is stored, since a schedule that has ended could no longer take it
    // over. The editor's own check follows, and without one saving is allowed.
    async maySave(document) {
      const running = await requireRunning(stored);
      return running.ok ? (editor.maySave?.(document) ?? true) : running;
    },
    alsoSave: (draft, values) => replaceSchedule(stored, draft, values.schedule),
  };
}

/*
 * Defines what may be sent when field work or a hearing report is logged, and the messages that
 * fill such forms from dictation. The two valibot schemas check input at run time and also yield
 * their types, so a changed field changes both. The dictation shapes are plain types with no
 * run-time check here.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { optionalLongText, optionalText, requiredLongText, shortText } from '#contract/field-shapes.ts';
import { activityInput } from '../case-records.ts';

/**
 * Both ends are included, so `degrees(90)` takes -90 to 90 and refuses 90.1.
 */
const degrees = (most: number) => v.pipe(v.number(), v.minValue(-most), v.maxValue(most));
/**
 * Both schemas below share this: the list may be absent or empty, and a 51st id makes the input
 * invalid.
 */
const attachmentFileIds = v.optional(v.pipe(v.array(v.string()), v.maxLength(50)));

/** Work for a case, for a client alone, or with `firm` for neither. */
export const fieldLogInput = v.object({
  ...activityInput.entries,
  clientId: optionalText,
  matterId: optionalText,
  firm: v.optional(v.boolean()),
  taskId: optionalText,
  kind: shortText,
  actionsTaken: optionalLongText,
  nextSteps: optionalLongText,
  institution: v.optional(shortText),
  occurredAt: v.pipe(
    v.string(),
    v.isoTimestamp(inBoth(['Pick the action date before saving.', 'Chagua tarehe ya hatua kabla ya kuhifadhi.'])),
  ),
  publishToClient: v.boolean(),
  geo: v.optional(v.object({ lat: degrees(90), lng: degrees(180) })),
  attachmentFileIds,
});
/**
 * This is the type after parsing, so it describes checked values and not what a form holds before
 * that.
 */
export type FieldLogInput = v.InferOutput<typeof fieldLogInput>;

export const hearingReportInput = v.object({
  summary: requiredLongText,
  actionsTaken: optionalLongText,
  nextSteps: optionalLongText,
  publishToClient: v.boolean(),
  attachmentFileIds,
});
export type HearingReportInput = v.InferOutput<typeof hearingReportInput>;

export type DictationKind = 'activity' | 'time' | 'expense' | 'hearing';

type DictatedText =
  | 'kind'
  | 'purpose'
  | 'findings'
  | 'actionsTaken'
  | 'nextSteps'
  | 'location'
  | 'institution'
  | 'clientId'
  | 'matterId'
  | 'narrative'
  | 'description'
  | 'summary';

/**
 * One flat set serves all four form kinds, and the type does not say which fields belong to which.
 * Each may be missing, so test for undefined: 0 minutes and a false `billable` are real values.
 */
export type DictatedFields = Partial<
  Record<DictatedText, string> &
    Record<'durationMinutes' | 'minutes' | 'amountTzs' | 'rateSnapshot', number> & { billable: boolean }
>;

export interface CatalogEntry {
  id: string;
  label: string;
  clientId?: string | undefined;
}

/**
 * `transcript` is required even when audio goes along.
 */
export interface DictationRequest {
  formKind: DictationKind;
  transcript: string;
  audioBase64?: string;
  audioMimeType?: string;
  matterId?: string | undefined;
  context: { matterTitle: string; clientName: string; defaultRateTzs?: number | undefined; locale: string };
  catalog: { matters: CatalogEntry[]; clients: CatalogEntry[] };
  /** With the answer to a follow-up question: what the form holds already. */
  currentFields?: DictatedFields;
}

/**
 * A reply may carry fields, a question, both or neither. The answer to a question goes out as a
 * new request, with the fields so far in `currentFields`.
 */
export interface DictationReply {
  fields?: DictatedFields;
  question?: string | undefined;
  sandboxNote?: string;
}

/*
 * Types the requests that list, read and save application forms, pipelines and scorecards, and
 * those that have drafts of them generated. Saved bodies and served replies are cut from the same
 * record types in the library, so a change there shows up in both. Generated replies are typed far
 * more loosely, and a caller has to check and complete them before they fit a body that saves.
 */
import type { OfTenant } from '../requests.ts';
import type { ApplicationForm, FormField, Pipeline, Scorecard } from './library.ts';

/** Only some of these records were built for a job. */
type Saved<Row> = OfTenant & Omit<Row, 'requisitionId'> & { requisitionId?: string };

/**
 * The version is not part of what is sent.
 */
type SavedForm = Saved<Pick<ApplicationForm, 'title' | 'status' | 'fields'>>;
/**
 * Here isTemplate stays required, so a pipeline that is saved has to say whether it is a template.
 */
type SavedPipeline = Saved<Omit<Pipeline, 'pipelineId'>>;
/**
 * A scorecard that is no template leaves the flag out, since `false` does not fit this type.
 */
type SavedScorecard = Saved<Pick<Scorecard, 'name' | 'criteria'> & { isTemplate?: true }>;

/**
 * Only the id, title and fields can be relied on; the status and version may be missing.
 */
export type ServedForm = Pick<ApplicationForm, 'formId' | 'title' | 'fields'> & Partial<ApplicationForm>;

export type ServedScorecard = Omit<Scorecard, 'isTemplate'> & { isTemplate?: boolean };

/**
 * Turns a union of names into optional text properties: `'name' | 'color'` gives `{ name?: string;
 * color?: string }`. So a generated canonicalStage is any text, not yet one of the candidate
 * stages.
 */
type GeneratedText<Fields extends string> = Partial<Record<Fields, string>>;

/** Each part of it may be missing. */
export type GeneratedStage = GeneratedText<'name' | 'canonicalStage' | 'color'>;
/**
 * The weight may come as a number, as text or not at all, so it must be narrowed before use.
 */
export type GeneratedCriterion = GeneratedText<'label' | 'description'> & { weight?: unknown };
/**
 * The type is widened to plain text, because a generated one need not be among the types that a
 * form field allows.
 */
export type GeneratedField = Partial<Omit<FormField, 'type'>> & { type?: string };

/** A sandbox says that it is one. */
type Generated<Reply> = Reply & { sandboxNote?: string };

declare module '#contract/requests.ts' {
  // Merges with the interface of the same name in the named module, so these routes join those
  // that other modules declare.
  interface Requests {
    'GET /hr-payroll/application-forms': { query: OfTenant; reply: { forms?: ServedForm[] } };
    'GET /hr-payroll/application-forms/:formId': { query: OfTenant; reply: ServedForm };
    'POST /hr-payroll/application-forms': { body: SavedForm; reply: { formId: string } };
    'PUT /hr-payroll/application-forms/:formId': {
      /**
       * The second shape changes the title and fields and says nothing of the status.
       */
      body: SavedForm | (OfTenant & Pick<ApplicationForm, 'title' | 'fields'>);
      reply: { formId: string };
    };

    'GET /hr-payroll/pipelines': { query: OfTenant & { isTemplate?: true }; reply: { pipelines?: Pipeline[] } };
    'GET /hr-payroll/pipelines/:pipelineId': { query: OfTenant; reply: Pipeline };
    'POST /hr-payroll/pipelines': { body: SavedPipeline; reply: { pipelineId: string } };
    'PUT /hr-payroll/pipelines/:pipelineId': { body: SavedPipeline; reply: { pipelineId?: string } };

    'GET /hr-payroll/scorecards': { query: OfTenant; reply: { scorecards?: ServedScorecard[] } };
    'GET /hr-payroll/scorecards/:scorecardId': { query: OfTenant; reply: ServedScorecard };
    'POST /hr-payroll/scorecards': { body: SavedScorecard; reply: { scorecardId: string } };
    'PUT /hr-payroll/scorecards/:scorecardId': { body: SavedScorecard; reply: { scorecardId?: string } };

    'POST /ai-agent/recruiting/generate-pipeline': {
      body: OfTenant & { jobTitle: string; employmentType: string };
      reply: Generated<{ name?: string; stages?: GeneratedStage[] }>;
    };
    'POST /ai-agent/recruiting/generate-scorecard': {
      body: OfTenant & { jobTitle: string; jobDescription: string };
      reply: Generated<{ name?: string; criteria?: GeneratedCriterion[] }>;
    };
    'POST /ai-agent/recruiting/generate-form': {
      body: OfTenant & { jobTitle: string; jobDescription: string; requirements: string[] };
      reply: Generated<{ title?: string; fields?: GeneratedField[] }>;
    };
  }
}

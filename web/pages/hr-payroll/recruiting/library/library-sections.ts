/*
 * Describes application forms, pipelines and scorecards as data, so that one generic component can
 * draw and copy them all. A section ties a list resource to functions for its wording, its cards
 * and its copy action. Copying goes through copyFrom: it reads the full record by id, then posts a
 * new one holding a marked name and the chosen fields, leaving the original's id out of the body.
 */
import { FileText, ListOrdered, Star, type LucideIcon } from 'lucide-preact';
import type { ServedForm, ServedScorecard } from '#contract/recruiting/library-requests.ts';
import type { Pipeline } from '#contract/recruiting/library.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { hrData } from '#features/hr/hr-data.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import type { Tone } from '#ui/theme/tone.ts';

/** One kind of record in the library: where it is kept, how its card reads and how it is copied. */
export interface LibrarySection<Row> {
  /**
   * Doubles as the value of the section's tab, so it must differ between sections.
   */
  key: string;
  entries: Resource<Row[]>;
  icon: LucideIcon;
  tone: Tone;
  /**
   * A function, so the language is asked for at each draw and not once when the module loads.
   */
  words: () => { tab: string; none: string; hint: string; duplicated: string };
  card: (row: Row) => { id: string; title: string; detail: string; tag: BadgeLook };
  duplicate: (id: string) => Promise<Result>;
}

/**
 * Joins a read and a create into one result. A failed read is returned as it is and nothing is
 * created, so the caller handles one outcome for both steps. The copy is made from the record as
 * read at that moment, not from the listed row.
 */
async function copyFrom<Row>(source: Promise<Result<Row>>, create: (row: Row) => Promise<Result>): Promise<Result> {
  const read = await source;
  return read.ok ? create(read.data) : read;
}

/**
 * The suffix becomes part of the stored name, in the language of whoever copies. In English
 * "Sales" becomes "Sales (copy)", and a copy of that becomes "Sales (copy) (copy)".
 */
const copyName = (name: string) => name + lang(' (copy)', ' (nakala)');

/**
 * A missing flag counts as per-job.
 */
const templateTag = (isTemplate?: boolean): BadgeLook =>
  isTemplate ? { label: lang('Template', 'Kiolezo'), tone: 'highlight' } : { label: lang('Per-job', 'Ya kazi moja') };

export const FORMS: LibrarySection<ServedForm> = {
  key: 'forms',
  entries: hrData.list('GET /hr-payroll/application-forms', 'forms?'),
  icon: FileText,
  tone: 'info',
  words: () => ({
    tab: lang('Application forms', 'Fomu za maombi'),
    none: lang('No forms yet.', 'Bado hakuna fomu.'),
    hint: lang(
      'Application forms are created automatically when you publish a job, or build one in the Create Job wizard.',
      'Fomu za maombi huundwa zenyewe unapochapisha kazi, au tengeneza moja unapounda kazi.',
    ),
    duplicated: lang('Form duplicated', 'Fomu imenakiliwa'),
  }),
  // A form without a field list counts as 0 fields and one without a version as v1. Every status
  // other than published is tagged as a draft.
  card: ({ formId, title, fields, version = 1, status }) => ({
    id: formId,
    title,
    detail: lang(
      `${counted(fields?.length ?? 0, 'field')} · v${version}`,
      `Sehemu ${fields?.length ?? 0} · v${version}`,
    ),
    tag:
      status === 'published'
        ? { label: lang('Published', 'Imechapishwa'), tone: 'success' }
        : { label: lang('Draft', 'Rasimu') },
  }),
  // The copy starts as a draft even when its source is published, and the source's version is not
  // sent.
  duplicate: (formId) =>
    copyFrom(hrData.call('GET /hr-payroll/application-forms/:formId', { params: { formId } }), ({ title, fields }) =>
      hrData.call('POST /hr-payroll/application-forms', {
        body: { title: copyName(title), status: 'draft', fields },
      }),
    ),
};

export const PIPELINES: LibrarySection<Pipeline> = {
  key: 'pipelines',
  entries: hrData.list('GET /hr-payroll/pipelines', 'pipelines?'),
  icon: ListOrdered,
  tone: 'highlight',
  words: () => ({
    tab: lang('Pipelines', 'Mifuatano'),
    none: lang('No pipelines yet.', 'Bado hakuna mifuatano.'),
    hint: lang(
      'Pipelines and templates appear here as you build them in the wizard.',
      'Mifuatano na violezo huonekana hapa unapovitengeneza wakati wa kuunda kazi.',
    ),
    duplicated: lang('Pipeline duplicated', 'Mfuatano umenakiliwa'),
  }),
  card: ({ pipelineId, name, stages, isTemplate }) => ({
    id: pipelineId,
    title: name,
    detail: lang(counted(stages.length, 'stage'), `Hatua ${stages.length}`),
    tag: templateTag(isTemplate),
  }),
  // The copy is marked as a template whatever the source was, so duplicating a per-job pipeline
  // gives a card tagged Template.
  duplicate: (pipelineId) =>
    copyFrom(hrData.call('GET /hr-payroll/pipelines/:pipelineId', { params: { pipelineId } }), ({ name, stages }) =>
      hrData.call('POST /hr-payroll/pipelines', {
        body: {
          name: copyName(name),
          isTemplate: true,
          // Who managed a stage belongs to the job, not to the template.
          stages: stages.map(({ hiringManagerUserId: _manager, ...stage }) => stage),
        },
      }),
    ),
};

export const SCORECARDS: LibrarySection<ServedScorecard> = {
  key: 'scorecards',
  entries: hrData.list('GET /hr-payroll/scorecards', 'scorecards?'),
  icon: Star,
  tone: 'warning',
  words: () => ({
    tab: lang('Scorecards', 'Kadi za alama'),
    none: lang('No scorecards yet.', 'Bado hakuna kadi za alama.'),
    hint: lang(
      'Scorecards appear here as you build them in the wizard.',
      'Kadi za alama huonekana hapa unapozitengeneza wakati wa kuunda kazi.',
    ),
    duplicated: lang('Scorecard duplicated', 'Kadi ya alama imenakiliwa'),
  }),
  card: ({ scorecardId, name, criteria, isTemplate }) => ({
    id: scorecardId,
    title: name,
    detail: lang(`${criteria.length} criteria`, `Vigezo ${criteria.length}`),
    tag: templateTag(isTemplate),
  }),
  // Like a pipeline, a per-job scorecard becomes a template when copied; its criteria are passed
  // on unchanged.
  duplicate: (scorecardId) =>
    copyFrom(
      hrData.call('GET /hr-payroll/scorecards/:scorecardId', { params: { scorecardId } }),
      ({ name, criteria }) =>
        hrData.call('POST /hr-payroll/scorecards', { body: { name: copyName(name), isTemplate: true, criteria } }),
    ),
};

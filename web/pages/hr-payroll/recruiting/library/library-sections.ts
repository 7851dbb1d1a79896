import { FileText, ListOrdered, Star, type LucideIcon } from 'lucide-preact';
import type { ApplicationForm, Pipeline, Scorecard } from '#contract/recruiting/library.ts';
import { lang } from '#core/language.ts';
import type { BadgeLook } from '#ui/badge.tsx';
import type { Tone } from '#ui/theme/tone.ts';

/** One kind of record in the library: where it is kept, how its card reads and what a copy of it holds. */
export interface LibrarySection<Row> {
  kind: string;
  listKey: string;
  icon: LucideIcon;
  tone: Tone;
  words: () => { tab: string; none: string; hint: string; duplicated: string };
  card: (row: Row) => { id: string; title: string; detail: string; tag: BadgeLook };
  copyOf: (row: Row) => object;
}

const copyName = (name: string) => name + lang(' (copy)', ' (nakala)');

const templateTag = (isTemplate: boolean): BadgeLook =>
  isTemplate ? { label: lang('Template', 'Kiolezo'), tone: 'highlight' } : { label: lang('Per-job', 'Ya kazi moja') };

export const FORMS: LibrarySection<ApplicationForm> = {
  kind: 'application-forms',
  listKey: 'forms',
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
  card: ({ formId, title, fields, version = 1, status }) => ({
    id: formId,
    title,
    detail: lang(`${fields.length} fields · v${version}`, `Sehemu ${fields.length} · v${version}`),
    tag:
      status === 'published'
        ? { label: lang('Published', 'Imechapishwa'), tone: 'success' }
        : { label: lang('Draft', 'Rasimu') },
  }),
  copyOf: ({ title, fields }) => ({ title: copyName(title), status: 'draft', fields }),
};

export const PIPELINES: LibrarySection<Pipeline> = {
  kind: 'pipelines',
  listKey: 'pipelines',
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
    detail: lang(`${stages.length} stages`, `Hatua ${stages.length}`),
    tag: templateTag(isTemplate),
  }),
  copyOf: ({ name, stages }) => ({
    name: copyName(name),
    isTemplate: true,
    stages: stages.map((stage) => ({ ...stage, hiringManagerUserId: undefined })),
  }),
};

export const SCORECARDS: LibrarySection<Scorecard> = {
  kind: 'scorecards',
  listKey: 'scorecards',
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
  copyOf: ({ name, criteria }) => ({ name: copyName(name), isTemplate: true, criteria }),
};

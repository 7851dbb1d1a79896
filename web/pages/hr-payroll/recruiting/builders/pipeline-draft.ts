/*
 * Holds the draft of a hiring pipeline and turns it into the body of a request. Stages from the
 * defaults, a template, the AI or an insertion go through stageDraft, which fills every gap, so
 * the editor works with complete stages. On saving, pipelineBody trims names, fills in blank ones
 * again and numbers the stages by their place in the array.
 */
import type { CandidateStage } from '#contract/recruiting/candidate.ts';
import type { GeneratedStage } from '#contract/recruiting/library-requests.ts';
import { lang } from '#core/language.ts';
import { randomUuid } from '#core/uuid.ts';
import { filledIn } from '#features/hr/filled-in.ts';
import { STAGES } from '../recruiting-terms.ts';

export const STAGE_PALETTE = ['#408dfb', '#8b5cf6', '#dc9d28', '#14b0c4', '#22b378', '#e666b0', '#f7525a', '#8a94a6'];

export interface StageDraft {
  /**
   * Identifies the stage within the draft only; pipelineBody leaves it out.
   */
  id: string;
  name: string;
  color: string;
  canonicalStage: CandidateStage;
  hiringManagerUserId: string;
}

export interface PipelineDraft {
  name: string;
  description: string;
  saveAsTemplate: boolean;
  stages: StageDraft[];
}

type StageOutline = GeneratedStage & { hiringManagerUserId?: string | undefined };

const numberedStage = (position: number) => `${lang('Stage', 'Hatua')} ${position + 1}`;

/** Completes a stage that is new, generated or taken from a template. */
export function stageDraft(outline: StageOutline, position: number): StageDraft {
  // Colours repeat after the palette's eight entries: position 8 gives 8 % 8 = 0, the first colour
  // again. A stage value that STAGES does not know counts as screening.
  return {
    id: randomUuid(),
    name: outline.name || numberedStage(position),
    color: outline.color || (STAGE_PALETTE[position % STAGE_PALETTE.length] ?? ''),
    canonicalStage: STAGES.values.find((stage) => stage === outline.canonicalStage) ?? 'screening',
    hiringManagerUserId: outline.hiringManagerUserId ?? '',
  };
}

export function defaultPipeline(): PipelineDraft {
  // No colours are given here, so the five stages take the first five of the palette by position.
  const stages = [
    { name: lang('Applying Period', 'Kipindi cha Maombi'), canonicalStage: 'applied' },
    { name: lang('Screening', 'Uchujaji'), canonicalStage: 'screening' },
    { name: lang('Interview', 'Usaili'), canonicalStage: 'interview' },
    { name: lang('Offering', 'Kutoa Ofa'), canonicalStage: 'offer' },
    { name: lang('Onboarding', 'Kuanza Kazi'), canonicalStage: 'hired' },
  ];
  return { name: '', description: '', saveAsTemplate: false, stages: stages.map(stageDraft) };
}

export function defaultPipelineName(jobTitle: string): string {
  return lang(`${jobTitle || 'Job'} pipeline`, `Mfuatano wa ${jobTitle || 'kazi'}`);
}

export function pipelineBody(
  draft: PipelineDraft,
  jobTitle: string,
  requisitionId: string,
  stored?: Pick<PipelineDraft, 'description'>,
) {
  // A template belongs to no single job, so its requisitionId is left undefined. A stage whose
  // name was cleared is numbered by its final place: the third becomes Stage 3.
  return {
    name: draft.name.trim() || defaultPipelineName(jobTitle),
    ...filledIn({ description: draft.description }, stored),
    isTemplate: draft.saveAsTemplate,
    requisitionId: draft.saveAsTemplate ? undefined : requisitionId,
    stages: draft.stages.map(({ name, color, canonicalStage, hiringManagerUserId }, sortOrder) => ({
      name: name.trim() || numberedStage(sortOrder),
      color,
      sortOrder,
      canonicalStage,
      hiringManagerUserId: hiringManagerUserId || undefined,
    })),
  };
}

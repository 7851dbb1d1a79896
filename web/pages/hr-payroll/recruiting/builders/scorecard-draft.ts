/*
 * Holds the draft of a scorecard, from its starting criteria to the body of the request. Generated
 * criteria are completed by criterionDraft, so the inputs have a text or a number to work on.
 * Cleaning waits until scorecardBody, which lets half-filled rows exist while someone types.
 */
import type { GeneratedCriterion } from '#contract/recruiting/library-requests.ts';
import { lang } from '#core/language.ts';

interface CriterionDraft {
  label: string;
  weight: number;
  description: string;
}

export interface ScorecardDraft {
  name: string;
  criteria: CriterionDraft[];
}

export function defaultCriteria(): CriterionDraft[] {
  const labels = [
    lang('Skills match', 'Ujuzi unaohitajika'),
    lang('Experience', 'Uzoefu'),
    lang('Communication', 'Mawasiliano'),
    lang('Culture fit', 'Kuendana na utamaduni wa kampuni'),
  ];
  // Four equal weights of 25 add up to 100.
  return labels.map((label) => ({ label, weight: 25, description: '' }));
}

export function criterionDraft({ label, weight, description }: GeneratedCriterion): CriterionDraft {
  // Anything but a number, a numeric string included, gives weight 0.
  return {
    label: label || lang('Criterion', 'Kigezo'),
    weight: typeof weight === 'number' ? weight : 0,
    description: description ?? '',
  };
}

export function defaultScorecardName(jobTitle: string): string {
  return lang(`${jobTitle || 'Job'} scorecard`, `Kadi ya alama ya ${jobTitle || 'kazi'}`);
}

export function scorecardBody({ name, criteria }: ScorecardDraft, jobTitle: string, requisitionId: string) {
  // Labels are trimmed before the filter, so a row holding just spaces is dropped, along with its
  // weight and description.
  return {
    name: name.trim() || defaultScorecardName(jobTitle),
    requisitionId,
    criteria: criteria
      .map(({ label, weight, description }) => ({
        label: label.trim(),
        weight,
        description: description.trim() || undefined,
      }))
      .filter(({ label }) => label),
  };
}

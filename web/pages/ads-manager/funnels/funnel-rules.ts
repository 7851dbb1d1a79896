/*
 * Holds the rules for funnels and stories that need no screen: the wording of stages, the defaults
 * for what a form leaves open, and the merging of AI words into a story. The functions change none
 * of their arguments. The form and `stagesOf` share `sourceAt`, so they agree on a stage's source.
 */
import type { FunnelInput, Journey } from '#contract/ads-manager/automation.ts';
import { clamp } from '#contract/numbers.ts';
import { capitalise, counted, inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * A row as typed. `null` is an emptied number field, which `stagesOf` settles.
 */
export interface StageRow {
  name: string;
  poolSource: string;
  poolTarget: number | null;
  retentionDays: number | null;
}

const stageSources = vocabulary({
  page_engagement: ['Engage with the Page', 'Wanaitikia ukurasa'],
  video_views: ['Watch a video', 'Wanatazama video'],
  website_visitors: ['Visit the website', 'Wanatembelea tovuti'],
  lead_form: ['Send the lead form', 'Wanatuma fomu'],
});

export const sourceLabel = (source: string) => capitalise(inWords(stageSources.label(source)));

export const stageName = (index: number) => `${lang('Stage', 'Hatua')} ${index + 1}`;

/** A source that the platform does not offer gives way to the one at the stage's place, or the last. */
export const sourceAt = (sources: readonly string[], chosen: string, index: number) =>
  sources.includes(chosen) ? chosen : (sources[index] ?? sources.at(-1) ?? '');

/**
 * Ids and indexes follow the row order, so the first row is `s1` with index 0. An empty target
 * becomes 100 and 5 is raised to 10. Later stages refill below a quarter: 25 for 100, 3 for 10.
 * Keeping 400 days becomes 365; an empty value is left out.
 */
export function stagesOf(rows: readonly StageRow[], sources: readonly string[]): FunnelInput['stages'] {
  return rows.map(({ name, poolSource, retentionDays, ...row }, index) => {
    const poolTarget = Math.max(10, row.poolTarget || 100);
    return {
      stageId: `s${index + 1}`,
      index,
      name: name.trim() || stageName(index),
      poolSource: sourceAt(sources, poolSource, index),
      poolTarget,
      retentionDays: retentionDays ? clamp(retentionDays, 1, 365) : undefined,
      refillWhenBelow: index > 0 ? Math.round(poolTarget / 4) : undefined,
    };
  });
}

interface StoryStep {
  mediaId: string;
  headline: string;
  primaryText: string;
}

/** The AI's words for one video. What has been typed since it was `asked` stays. */
export function withWords(steps: StoryStep[], asked: readonly StoryStep[], mediaId: string, copy: Partial<StoryStep>) {
  // A part still equal to its asked text takes the new words, or becomes empty if `copy` lacks it.
  return steps.map((step) => {
    if (step.mediaId !== mediaId) return step;
    const word = (part: 'headline' | 'primaryText') =>
      asked.some((before) => before.mediaId === mediaId && before[part] === step[part])
        ? (copy[part] ?? '')
        : step[part];
    return { ...step, headline: word('headline'), primaryText: word('primaryText') };
  });
}

export const thresholdText = (threshold: number) => (threshold === 3 ? '3s' : `${threshold}%`);

/**
 * `wiredAt` outranks the status and the count of wired steps.
 */
export function storyState({ steps = [], wiredAt }: Journey, status: string): string {
  const [total, wired] = [steps.length, steps.filter((step) => step.wired).length];
  if (wiredAt) return lang(`All ${counted(total, 'step')} chained`, `Hatua zote ${total} zimeunganishwa`);
  return status === 'draft'
    ? lang('Draft: not on Meta yet', 'Rasimu: bado haipo Meta')
    : lang(`${wired} of ${counted(total, 'step')} chained`, `Hatua ${wired} kati ya ${total} zimeunganishwa`);
}

/*
 * Pure rules behind the audience forms and cards: they turn pasted text into members, a size into
 * a bar, form details into a spec, and an AI proposal into something to show or save. Nothing here
 * sends a request. Bad input comes back as a dropped line, a default or a worded error, so callers
 * needn't catch anything for it.
 */
import {
  AUDIENCE_KINDS,
  type AudienceMember,
  type AudienceProposal,
  type AudienceType,
  FUNNEL_STAGES,
  type NewAudience,
} from '#contract/ads-manager/audience.ts';
import { clamp } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';

/**
 * A plus or digit, then at least six more digits, spaces, brackets or hyphens: "0713 552 890"
 * passes, "12345" is too short and would be taken for a name.
 */
const PHONE = /^[+\d][\d\s()-]{6,}$/;

/** One person a line, with the parts in any order. A line with neither e-mail nor phone is dropped. */
export function readMembers(text: string): AudienceMember[] {
  return text.split(/\r?\n/).flatMap((line) => {
    const member: AudienceMember = {};
    // Parts are told apart by shape, with e-mail tested first. "Asha, 0713 552 890, Mrisho" gives
    // first name Asha, that phone and last name Mrisho: the first plain part is the first name and
    // the next is the last name.
    for (const part of line.split(',').map((piece) => piece.trim())) {
      if (part.includes('@')) member.email = part;
      else if (PHONE.test(part)) member.phone = part;
      else if (part) member[member.firstName ? 'lastName' : 'firstName'] = part;
    }
    return member.email || member.phone ? [member] : [];
  });
}

/** A small audience still shows as a bar, beside its true share of the largest. */
export function shareOfLargest(size: number, largest: number): { bar: number; text: string } {
  if (size <= 0) return { bar: 0, text: '' };
  // Dividing by the greater of the two keeps the share at 100% or less, even if `largest` is
  // smaller than `size`.
  const percent = (size / Math.max(size, largest)) * 100;
  // 5 of 1,000 is 0.5%, so the bar is 4 and the text "<1%"; 250 of 1,000 gives 25 and "25%".
  return { bar: Math.max(4, Math.round(percent)), text: percent < 1 ? '<1%' : `${Math.round(percent)}%` };
}

export interface TypeDetails {
  rule: string;
  action: string;
  urlContains: string;
  /**
   * Null or 0 takes the type's default.
   */
  retentionDays: number | null;
  sourceId: string;
  videoIds: string[];
  country: string;
  /**
   * In percent; null or 0 counts as 1.
   */
  sizePct: number | null;
}

function sourceSpec({ source }: AudienceType, { sourceId, videoIds, country, sizePct }: TypeDetails) {
  if (source === 'video') return videoIds.length > 0 ? { videoIds } : {};
  // The size is sent both as a percentage and as a fraction: 2 gives `sizePct` 2 and `ratio` 0.02.
  if (source === 'seed')
    return { originAudienceId: sourceId, country, sizePct: sizePct || 1, ratio: (sizePct || 1) / 100 };
  // The key is built from the source's own word plus "Id", so renaming a source also renames the
  // field that is sent.
  return source && sourceId ? { [`${source}Id`]: sourceId } : {};
}

/** A text is what is wrong with the details. */
export function audienceSpec(type: AudienceType, details: TypeDetails): NewAudience['spec'] | string {
  const { retention, urlRule, actions } = type;
  const spec: NewAudience['spec'] = { type: type.type };
  try {
    // A blank rule is left out; only a filled one has to parse.
    if (details.rule.trim()) spec.rule = JSON.parse(details.rule);
  } catch {
    return lang('The rule must be valid JSON.', 'Kanuni lazima iwe JSON sahihi.');
  }
  if (actions) spec.action = details.action || actions[0];
  // Trimmed before the check below, so a required rule can't be met with spaces.
  if (urlRule) spec.urlContains = details.urlContains.trim();
  if (urlRule?.required && !spec.urlContains) {
    return lang(
      'Give the words the page address should contain.',
      'Andika maneno yanayopaswa kuwemo kwenye anwani ya ukurasa.',
    );
  }
  // The default is filled in before clamping, so the result stays within the type's limits either
  // way.
  if (retention) spec.retentionDays = clamp(details.retentionDays || retention.default, retention.min, retention.max);
  if (type.source === 'seed' && !details.sourceId) {
    return lang(
      'A lookalike needs a seed audience that is live on Meta.',
      'Hadhira inayofanana inahitaji hadhira chanzo iliyo hewani Meta.',
    );
  }
  return { ...spec, ...sourceSpec(type, details) };
}

export function describeProposal(proposal: AudienceProposal) {
  if (typeof proposal === 'string') return { title: proposal, detail: '' };
  const { name, title, description, rationale, interests = '' } = proposal;
  // Falls back to the raw JSON, so a proposal without a name still has a title. `flat` lets the
  // detail be a string or a list: ["tea", "coffee"] reads "tea, coffee".
  return {
    title: name || title || JSON.stringify(proposal),
    detail: [description || rationale || interests].flat().join(', '),
  };
}

export function audienceFromProposal(proposal: AudienceProposal): Omit<NewAudience, 'adAccountId' | 'platform'> {
  const { name, title, kind, spec, funnelStage } = typeof proposal === 'string' ? {} : proposal;
  // The values come from an AI, so kind and stage are matched against the known lists: an unknown
  // kind becomes `saved_interest`, an unknown stage undefined.
  return {
    name: name || title || 'AI audience',
    kind: AUDIENCE_KINDS.find((known) => known === kind) ?? 'saved_interest',
    spec: spec && typeof spec === 'object' ? spec : { source: 'ai_research' },
    funnelStage: FUNNEL_STAGES.find((stage) => stage === funnelStage),
    createdBy: 'ai',
  };
}

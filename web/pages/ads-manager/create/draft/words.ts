import { lang } from '#core/language.ts';
import type { DraftChange, LoadedDraft, Words } from './draft.ts';
import { distinct, platformsOf } from './targets.ts';

/** What each platform calls the text of an ad. */
export function mainTextLabel(platform: string): string {
  if (platform === 'x') return lang('Post text', 'Maandishi ya chapisho');
  return platform === 'linkedin' ? lang('Intro text', 'Maandishi ya utangulizi') : lang('Main text', 'Maandishi makuu');
}

export const GOOGLE_LIMITS = { headlines: 15, offSearch: 5, descriptions: 4, headline: 30, description: 90 };
const LONGEST_HEADLINE = 80;

export const filled = (texts: readonly string[]) => distinct(texts.map((text) => text.trim()).filter(Boolean));

function padded(texts: string[], least: number, most: number): string[] {
  return Array.from({ length: Math.min(most, Math.max(least, texts.length)) }, (_, index) => texts[index] ?? '');
}

/** Within Google's limits, with empty lines up to the fewest that it takes. */
export function tidyLists(headlines: readonly string[], descriptions: readonly string[]) {
  const cut = filled(descriptions.map((text) => text.trim().slice(0, GOOGLE_LIMITS.description)));
  return {
    headlines: padded(filled(headlines), 3, GOOGLE_LIMITS.headlines),
    descriptions: padded(cut, 2, GOOGLE_LIMITS.descriptions),
  };
}

/** A platform's own words, else those that follow from the shared text. */
export function wordsOf(draft: LoadedDraft, platform: string): Words {
  const { headline, primary, longHeadline, businessName } = draft;
  const signed = headline ? [`${headline} — ${draft.companyName}`] : [];
  const lists = tidyLists([headline, ...draft.headlines], [...primary.split(/(?<=[.!?])\s+/), primary, ...signed]);
  return draft.copy[platform] ?? { headline, primary, longHeadline, businessName, ...lists };
}

/** Every platform gets words of its own first, so that changing one never changes another. The shared ones follow. */
export function changeWords(draft: LoadedDraft, platform: string, changes: Partial<Words>): DraftChange {
  const platforms = platformsOf(draft);
  const own = Object.fromEntries(platforms.map((each) => [each, wordsOf(draft, each)]));
  const copy: LoadedDraft['copy'] = { ...draft.copy, ...own, [platform]: { ...wordsOf(draft, platform), ...changes } };
  const leading = copy[platforms.find((each) => each !== 'google') ?? ''];
  if (leading) return { copy, headline: leading.headline, primary: leading.primary };
  return { copy, ...(copy.google && { headlines: copy.google.headlines, descriptions: copy.google.descriptions }) };
}

type Written = { [Field in keyof Words]?: Words[Field] | undefined };

/** Takes what the AI wrote. What it left out stays, and so does what was typed since it was `asked`. */
export function takeWritten(draft: LoadedDraft, asked: LoadedDraft, platform: string, written: Written): DraftChange {
  const [before, now] = [wordsOf(asked, platform), wordsOf(draft, platform)];
  const settled = <Field extends keyof Words>(field: Field) =>
    (String(before[field]) === String(now[field]) && written[field]) || now[field];
  return changeWords(draft, platform, {
    headline: settled('headline'),
    primary: settled('primary'),
    headlines: settled('headlines'),
    descriptions: settled('descriptions'),
    longHeadline: settled('longHeadline'),
    businessName: settled('businessName'),
  });
}

export type IdeaKind = 'headlines' | 'descriptions' | 'texts';

/** A text is the reason why the idea has no room. */
export function takeIdea(draft: LoadedDraft, platform: string, kind: IdeaKind, idea: string): DraftChange | string {
  const take = (changes: Partial<Words>) => ({ ...changeWords(draft, platform, changes), copyTab: platform });
  const isHeadline = kind === 'headlines';
  if (platform !== 'google')
    return take(isHeadline ? { headline: idea.slice(0, LONGEST_HEADLINE) } : { primary: idea });

  const name = isHeadline ? 'headlines' : 'descriptions';
  const text = idea.slice(0, isHeadline ? GOOGLE_LIMITS.headline : GOOGLE_LIMITS.description);
  const list = wordsOf(draft, platform)[name];
  if (list.includes(text)) return take({});
  const free = list.findIndex((entry) => !entry.trim());
  if (free >= 0) return take({ [name]: list.with(free, text) });
  if (list.length < GOOGLE_LIMITS[name]) return take({ [name]: [...list, text] });
  return lang('That list is full: remove one first', 'Orodha imejaa: ondoa kimoja kwanza');
}

import { lang } from '#core/language.ts';
import type { DraftChange, LoadedDraft } from './draft.ts';
import { isPooled } from './targets.ts';

export const MOST_LINKS = 10;

export const isWebAddress = (text: string) => /^https?:\/\/[^\s/.]+\.\S+$/i.test(text);
export const badLink = () => lang('The link must start with https://', 'Kiungo lazima kianze na https://');

export const linkFor = ({ linkBy, url }: LoadedDraft, platform: string) => linkBy[platform] ?? url;

export const shortLink = (link: string, most: number) => link.replace(/^https?:\/\/(www\.)?/i, '').slice(0, most);

/** `duka.co.tz` is `https://duka.co.tz`. */
function withScheme(typed: string): string {
  const text = typed.trim();
  return !text || /^https?:\/\//i.test(text) ? text : `https://${text}`;
}

/** A text is the reason why the link is refused. */
export function addLink({ links, url }: LoadedDraft, typed: string): DraftChange | string {
  const link = withScheme(typed);
  if (!isWebAddress(link)) return badLink();
  if (links.includes(link)) return {};
  if (links.length >= MOST_LINKS) return lang('Ten links at most', 'Viungo kumi tu');
  return { links: [...links, link], url: links.length > 0 && url ? url : (links[0] ?? link) };
}

export function removeLink(draft: LoadedDraft, link: string): DraftChange {
  const links = draft.links.filter((other) => other !== link);
  const linkBy = Object.fromEntries(Object.entries(draft.linkBy).filter(([, chosen]) => chosen !== link));
  return { links, linkBy, url: draft.url === link || links.length === 0 ? (links[0] ?? '') : draft.url };
}

/** With one link in all, what is typed for the only campaign is also the site. */
export function typeLink(draft: LoadedDraft, platform: string, typed: string): DraftChange {
  const link = typed.trim();
  const chosen = { linkBy: { ...draft.linkBy, [platform]: link }, linkWhy: { ...draft.linkWhy, [platform]: '' } };
  return isPooled(draft) || draft.links.length > 1 ? chosen : { ...chosen, url: link, links: link ? [link] : [] };
}

/** A pool's first link is its site once it has been typed to the end. */
export function leaveLink(draft: LoadedDraft, platform: string): DraftChange {
  const typed = linkFor(draft, platform);
  const link = withScheme(typed);
  return {
    ...(link !== typed && typeLink(draft, platform, link)),
    ...(isPooled(draft) && draft.links.length === 0 && isWebAddress(link) && { url: link, links: [link] }),
  };
}

import { ACTIVITY_TITLES, OPEN_TITLES } from '#contract/ads-manager/activity-titles.ts';
import type { ActivityEntry } from '#contract/ads-manager/automation.ts';
import { lang } from '#core/language.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';

/** "AI Operator" is the AI; "mail" and "Zainab" are not. */
export const isAiActor = (actor = '') => /(?<!\p{L})ai(?!\p{L})/iu.test(actor);

const shownActor = (actor = '') => (actor === 'AI Operator' ? ADS_WORDS.operator() : actor);

const swahiliTitles = new Map<string, string>(Object.entries(ACTIVITY_TITLES));

/** A title that isn't ours is shown as it comes. */
function shownTitle(title: string): string {
  const open = Object.entries(OPEN_TITLES).find(([start]) => title.startsWith(`${start} `));
  return lang(title, open ? title.replace(...open) : (swahiliTitles.get(title) ?? title));
}

/** Servers name an entry's fields in several ways. */
export const readEntry = (entry: ActivityEntry) => ({
  raw: entry,
  action: shownTitle(entry.action || entry.title || ''),
  target: entry.target || entry.detail,
  time: entry.time || entry.at || entry.createdAt,
  actor: shownActor(entry.actor || entry.createdBy),
  type: entry.type || entry.kind,
});

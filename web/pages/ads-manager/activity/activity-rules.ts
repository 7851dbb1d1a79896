import type { ActivityEntry } from '#contract/ads-manager/automation.ts';

/** "AI Operator" is the AI; "mail" and "Zainab" are not. */
export const isAiActor = (actor = '') => /(?<!\p{L})ai(?!\p{L})/iu.test(actor);

/** Servers name an entry's fields in several ways. */
export const readEntry = (entry: ActivityEntry) => ({
  raw: entry,
  action: entry.action || entry.title,
  target: entry.target || entry.detail,
  time: entry.time || entry.at || entry.createdAt,
  actor: entry.actor || entry.createdBy,
  type: entry.type || entry.kind,
});

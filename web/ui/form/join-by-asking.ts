import { lang } from '#core/language.ts';
import { fail, type Result, succeed } from '#core/requests/request.ts';
import { type JoinRules, joinChanges, withOwnSave } from '#core/saves/join.ts';
import { readAfresh } from '#core/saves/save.ts';
import { vxConfirm } from '../overlay/questions.tsx';

interface Edited<Values> extends JoinRules<Values> {
  /** The record as the person found it, and as he left it. */
  before: Values;
  mine: Values;
  /** `mine` of the last try: without a reply it may have been stored, and is nobody else's change. */
  sent: Values | undefined;
  read: () => Promise<Result<Values>>;
}

/**
 * For an editor that is no form: what to save, which is the record as it now stands with only the person's own changes
 * on it. Where somebody else has changed the same, it asks.
 */
export async function joinByAsking<Values extends object>(edited: Edited<Values>): Promise<Result<Values>> {
  const { before, mine, sent = before, read, ...rules } = edited;
  const current = await readAfresh(read);
  if (!current.ok) return current;
  const theirs = current.data;
  const { values, contested } = joinChanges(
    { before: withOwnSave({ before, sent, theirs }, rules), mine, theirs },
    rules,
  );
  const question = lang(
    'Somebody else has changed the same thing meanwhile. Save yours in its place?',
    'Mtu mwingine amebadilisha kitu hicho hicho. Hifadhi yako mahali pake?',
  );
  return contested.length === 0 || (await vxConfirm(question))
    ? succeed(values)
    : fail(lang('Nothing was saved.', 'Hakuna kilichohifadhiwa.'));
}

/*
 * Builds the one-entry menu that deletes the ticked rows of a list. It asks once for the whole
 * batch, sends one delete for each row, and reports how many went through.
 */
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';

/** A list's `bulkActions`. `kind` names the rows in the question, as "orders"; `noteOn` says what else it does. */
export function bulkDelete<Row>(
  kind: string,
  remove: (row: Row) => Promise<Result>,
  noteOn: (rows: Row[]) => string = () => '',
) {
  async function deleteAll(rows: Row[], untick: () => void) {
    const question = lang(
      `Delete ${rows.length} ${kind}? This cannot be undone.`,
      `Futa ${kind} ${rows.length}? Hili haliwezi kutenduliwa.`,
    );
    if (!(await vxConfirm(`${question} ${noteOn(rows)}`.trim(), { danger: true }))) return;
    // The deletes are started together, and each answers with a Result, so a refused row is
    // counted while the others still go through.
    const results = await writeInBulk(() => Promise.all(rows.map(remove)));
    const refused = results.filter((result) => !result.ok);
    const deleted = rows.length - refused.length;
    // The ticks go even when some rows were refused, while a cancelled question has already
    // returned and leaves them.
    untick();
    const outcome = lang(`Deleted ${deleted} of ${rows.length}`, `Zimefutwa ${deleted} kati ya ${rows.length}`);
    if (!refused[0]) return toast(outcome);
    // With 2 of 5 rows refused this reads "Deleted 3 of 5" and gives the reason of the first
    // refusal only.
    toast(`${outcome}. ${failureText(refused[0])}`, 'warning');
  }

  return (rows: Row[], untick: () => void): Action[] => [
    { label: WORDS.delete(), danger: true, run: () => deleteAll(rows, untick) },
  ];
}

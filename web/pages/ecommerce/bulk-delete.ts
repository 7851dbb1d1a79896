import { writeInBulk } from '#core/changes.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Action } from '#ui/menu.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { toast } from '#ui/toast.tsx';

/** A list's `bulkActions`. `kind` names the rows in the question, as "orders". */
export function bulkDelete<Row>(kind: string, remove: (row: Row) => Promise<Result>) {
  async function deleteAll(rows: Row[], untick: () => void) {
    const question = lang(
      `Delete ${rows.length} ${kind}? This cannot be undone.`,
      `Ufute ${kind} ${rows.length}? Hili haliwezi kutenduliwa.`,
    );
    if (!(await vxConfirm(question, { danger: true }))) return;
    const results = await writeInBulk(() => Promise.all(rows.map(remove)));
    const deleted = results.filter(({ ok }) => ok).length;
    untick();
    toast(
      lang(`Deleted ${deleted} of ${rows.length}`, `Zimefutwa ${deleted} kati ya ${rows.length}`),
      deleted === rows.length ? 'success' : 'warning',
    );
  }

  return (rows: Row[], untick: () => void): Action[] => [
    { label: WORDS.delete(), danger: true, run: () => deleteAll(rows, untick) },
  ];
}

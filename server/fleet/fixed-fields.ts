import type { Words } from '#contract/wording.ts';
import { refuse } from '#server/platform/refuse.ts';

export function requireStanding(before: { status?: string | undefined } | undefined): void {
  if (before?.status === 'cancelled')
    refuse(409, 'record_cancelled', [
      'A cancelled record cannot be edited.',
      'Rekodi iliyoghairiwa haiwezi kuhaririwa.',
    ]);
}

/** Refuses an edit of what the books or other records already rest on. `remedy` says what to do instead. */
export function requireUnchanged(next: object, before: object, fields: readonly string[], remedy?: Words): void {
  const field = fields.find((name) => Reflect.get(next, name) !== Reflect.get(before, name));
  if (field)
    refuse(
      409,
      'already_booked',
      [
        ['This detail is booked, and can no longer be changed.', remedy?.[0]].filter(Boolean).join(' '),
        ['Maelezo haya yameshaingia kwenye vitabu, na hayawezi kubadilishwa.', remedy?.[1]].filter(Boolean).join(' '),
      ],
      { field },
    );
}

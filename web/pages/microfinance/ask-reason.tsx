import { MINUTE_MS } from '#contract/durations.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { READ_AGAIN } from '#ui/form/form-save.ts';
import { TextField } from '#ui/form/text-field.tsx';

/** Resolves with the trimmed reason, or with nothing when the member backs out. `what` is "payment PAY-00012". */
export function askEditReason(what: string): Promise<string | undefined> {
  return openFormDialog({
    title: lang('Reason for this edit', 'Sababu ya kuhariri'),
    description: lang(
      `You are editing ${what}. Give the reason — it is kept in the edit history with the date and what you changed.`,
      `Unahariri ${what}. Andika sababu ya kuhariri — itahifadhiwa kwenye historia ya mabadiliko pamoja na tarehe na ulichobadilisha.`,
    ),
    size: 'small',
    submitLabel: saveChanges(),
    initial: { reason: '' },
    submit: ({ reason }) => succeed(reason.trim()),
    body: ({ fields }) => (
      <TextField
        label={lang('Reason', 'Sababu')}
        placeholder={lang('e.g. amount was typed wrong', 'mf. kiasi kiliandikwa vibaya')}
        required={lang('A reason for the edit is required.', 'Sababu ya kuhariri inahitajika.')}
        field={fields.reason}
      />
    ),
  });
}

/** For a reversal, a waiver or a reschedule. */
export const isReason = (text: string) => text.trim().length >= 3;

export const saveChanges = () => lang('Save changes', 'Hifadhi mabadiliko');

let given: { what: string; reason: string; until: number } | undefined;

/**
 * A form's `submit` for an edit: asks why, then sends. Backing out sends nothing and leaves the form open. The record
 * may have changed while the reason was typed, so the form reads it again before it sends.
 */
export async function withEditReason<Saved>(
  what: string,
  send: (editReason: string) => Promise<Result<Saved>>,
): Promise<Result<Saved> | undefined> {
  if (given?.what === what && Date.now() < given.until) {
    const saved = await send(given.reason);
    if (saved.ok) given = undefined;
    return saved;
  }
  const reason = await askEditReason(what);
  if (reason === undefined) return undefined;
  given = { what, reason, until: Date.now() + MINUTE_MS };
  return READ_AGAIN;
}

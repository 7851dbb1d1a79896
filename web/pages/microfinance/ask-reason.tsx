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

/**
 * A form's `submit` for an edit: asks why, then sends. Backing out sends nothing and leaves the form open. The record
 * may have changed while the reason was typed, so the form reads it again before it sends. The reason holds until this
 * form has saved.
 */
export function withEditReason<Values, Saved>(
  what: string,
  send: (values: Values, editReason: string) => Promise<Result<Saved>>,
): (values: Values) => Promise<Result<Saved> | undefined> {
  let given: string | undefined;
  return async (values) => {
    if (given === undefined) {
      given = await askEditReason(what);
      return given === undefined ? undefined : READ_AGAIN;
    }
    const saved = await send(values, given);
    if (saved.ok) given = undefined;
    return saved;
  };
}

/*
 * Registers a farmer in a small dialog and hands the name back to whoever opened it. On submit it
 * refreshes the register, refuses a name that is taken, and only then posts the record.
 */
import { detailText } from '#contract/manufacturing/action.ts';
import { farmerNameTaken } from '#contract/manufacturing/coffee/growers.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { failureText, succeed } from '#core/requests/request.ts';
import { actionsOf, postAction } from '#features/manufacturing-records/action-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';

const registered = actionsOf('coffee-farmer');

/** Resolves with the registered name. */
export function openFarmerDialog(typedName = ''): Promise<string | undefined> {
  // `typedName` saves typing again what was entered in the farmer field; from the menu it is
  // empty.
  return openFormDialog({
    title: lang('Register Farmer', 'Sajili Mkulima'),
    class: 'mf-farmer-dialog',
    initial: { name: typedName, village: '', phone: '', nationalId: '' },
    async submit({ name, village, phone, nationalId }) {
      // Reloaded at submit, since another device may have added the name meanwhile. If the reload
      // fails, the check is passed over and the post goes ahead.
      const known = await registered.reload();
      if (known.ok && known.data.some(({ details }) => isSameName(detailText(details, 'Farmer name'), name)))
        return lang(...farmerNameTaken(name.trim()));
      // The name is stored trimmed, and the same trimmed name is handed back below, so the calling
      // form holds exactly what the record says.
      const details = { 'Farmer name': name.trim(), Village: village, Phone: phone, 'National ID': nationalId };
      const saved = await postAction('coffee-farmer', details);
      const fallback = lang('Could not register farmer.', 'Imeshindwa kusajili mkulima.');
      // Success is a wrapped name and a refusal is plain text, as with the taken name above.
      return saved.ok ? succeed(name.trim()) : failureText(saved, { fallback, order: ['message'] });
    },
    success: lang('Farmer registered.', 'Mkulima amesajiliwa.'),
    body: ({ fields }) => (
      <>
        <TextField
          id="mfQfName"
          label={lang('Farmer name', 'Jina la mkulima')}
          field={fields.name}
          required={lang('Farmer name is required.', 'Jina la mkulima linahitajika.')}
        />
        <TextField id="mfQfVillage" label={lang('Village', 'Kijiji')} field={fields.village} />
        <TextField id="mfQfPhone" type="tel" label={WORDS.phone()} field={fields.phone} />
        <TextField id="mfQfNid" label={lang('National ID', 'Kitambulisho cha Taifa')} field={fields.nationalId} />
      </>
    ),
  });
}

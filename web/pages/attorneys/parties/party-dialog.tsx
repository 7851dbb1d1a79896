/*
 * Opens the drawer in which a party is added or edited, and saves it to the firm's records. The
 * same form serves both cases: a given party fills the fields and makes the request a PATCH, while
 * no party means empty fields and a POST.
 */
import type { Party } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { firm, parties } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { textsToSend } from '../form-values.ts';
import { entityKinds } from '../labels/terms.ts';

/**
 * Gives every field a string, since the texts are trimmed on saving. The name uses || so that an
 * empty one also falls back to the display name; saving an edit then sends that text as the name.
 */
const valuesOf = (party?: Party) => ({
  name: party?.name || party?.displayName || '',
  kind: party?.kind ?? 'person',
  phone: party?.phone ?? '',
  email: party?.email ?? '',
  tin: party?.tin ?? '',
  nationalId: party?.nationalId ?? '',
  notes: party?.notes ?? '',
});

export function openPartyDialog(party?: Party) {
  return openFormDialog({
    title: party ? lang('Edit party', 'Hariri mhusika') : lang('New party', 'Mhusika mpya'),
    drawer: true,
    initial: valuesOf(party),
    record: editedRecord(parties, 'partyId', party, valuesOf),
    // Name and kind are sent each time, and the other fields pass through textsToSend. If a party
    // had notes and they are cleared, an empty text is sent to overwrite them; a TIN that was
    // empty and stays so is left out. For a new party only the filled fields go.
    submit({ name, kind, ...texts }): Promise<Result> {
      const body = { name: name.trim(), kind, ...textsToSend(texts, party) };
      if (!party) return firm.call('POST /attorneys/parties', { body });
      const { partyId } = party;
      // The id goes into both the path and the body of the request.
      return firm.call('PATCH /attorneys/parties/:partyId', { params: { partyId }, body: { ...body, partyId } });
    },
    success: lang('Party saved', 'Mhusika amehifadhiwa'),
    failure: firmFailure(),
    // Each field is bound by a name from valuesOf, so a new input needs an entry there as well;
    // submit then picks it up among the texts.
    body: ({ fields }) => (
      <>
        <TextField
          field={fields.name}
          label={WORDS.name()}
          required={lang('Name is required.', 'Jina linahitajika.')}
        />
        <SelectField field={fields.kind} label={lang('Kind', 'Aina')} options={entityKinds.options()} />
        <TextField type="tel" field={fields.phone} label={WORDS.phone()} />
        <TextField type="email" field={fields.email} label={WORDS.email()} />
        <TextField field={fields.tin} label="TIN" />
        <TextField field={fields.nationalId} label={lang('National ID', 'Kitambulisho cha Taifa')} />
        <TextAreaField wide field={fields.notes} label={WORDS.notes()} />
      </>
    ),
  });
}

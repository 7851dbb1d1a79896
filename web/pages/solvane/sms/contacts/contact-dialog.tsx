/*
 * Opens the dialogs that add, edit or delete a contact and that choose groups for one contact or
 * several. valuesOf turns a contact into form values and inputOf turns them back into a request
 * body, so a change to one usually needs its counterpart in the other. Both group dialogs go
 * through openGroupPicker, where withNewGroup makes a typed group before the ids are saved.
 * Deleting also takes the contact out of the selection shared with the list.
 */
import { typedPhone } from '#contract/phone-number.ts';
import {
  type BulkContact,
  type ContactInput,
  contactNumbers,
  GROUP_NAME_LENGTH,
  PAGE_ALL,
} from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { FormDialog, openFormDialog } from '#ui/form/form-dialog.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { bulkData, groupOptions, signed } from '../bulk-data.ts';
import { BULK_WORDS, contactName, refusals } from '../words.ts';
import { actOnContacts, select } from './phonebook-state.ts';

/** In the date field this year stands for a birthday without one. */
const NO_YEAR = '2000-';
/** Contacts that one name or number may find. */
const MOST_ALIKE = 200;

/**
 * Without a contact this gives the empty values of a new one. The defaults also turn missing
 * properties into empty text or lists, so that the form fields have a value from the start.
 */
function valuesOf(contact: Partial<BulkContact> = {}) {
  const { name = '', email = '', notes = '', birthday = '', groupIds = [], fields = {} } = contact;
  // The first number fills the main phone field and the others become rows of their own.
  const [phone = '', ...further] = contactNumbers(contact).map(typedPhone);
  // A stored birthday of five characters is MM-DD. The date field needs a full day, so 06-30 is
  // shown as 2000-06-30, and inputOf takes the year off again.
  return {
    name,
    phone,
    email,
    notes,
    groupIds,
    birthday: birthday.length === 5 ? NO_YEAR + birthday : birthday,
    further: further.map((number) => ({ number })),
    extras: Object.entries(fields).map(([key, value]) => ({ key, value })),
  };
}

function inputOf({
  name,
  phone,
  email,
  notes,
  groupIds,
  birthday,
  further,
  extras,
}: ReturnType<typeof valuesOf>): ContactInput {
  // Trimmed before the filter below, so that a key or value of spaces counts as empty. A pair
  // needs both to be sent.
  const pairs = extras.map(({ key, value }) => [key.trim(), value.trim()] as const);
  // The main number leads the list of phones, in the order that valuesOf splits them. Blank rows
  // among the other numbers are dropped, and 2000-06-30 goes out as 06-30.
  return {
    name: name.trim(),
    phone: phone.trim(),
    phones: [phone.trim(), ...further.map(({ number }) => number.trim()).filter(Boolean)],
    email: email.trim(),
    notes: notes.trim(),
    birthday: birthday.replace(NO_YEAR, ''),
    groupIds,
    fields: Object.fromEntries(pairs.filter(([key, value]) => key && value)),
  };
}

/** By name or number, either of which a colleague may have changed, else among all. */
async function findContact({ id = '', name = '', phone = '' }: Partial<BulkContact> = {}): Promise<
  Result<BulkContact[]>
> {
  // The narrow searches come first, and the empty one, which asks for the whole list, is the last
  // resort. A contact without a phone number goes straight to the whole list, since its first q is
  // already empty.
  for (const q of [phone, name, '']) {
    const query = { q, limit: q ? MOST_ALIKE : PAGE_ALL, offset: 0 };
    const found = await bulkData.rows('GET /solvane/bulk/contacts', 'contacts?', { query });
    // A failed request ends the search at once and is handed on. A search by phone or name counts
    // only if the contact with this id is among the results, because others may share the name or
    // number. The whole list is returned either way, even if the contact is no longer in it.
    if (!found.ok || !q || found.data.some((contact) => contact.id === id)) return found;
  }
  return succeed([]);
}

function GroupTicks({ field }: { field: Field<string[]> }) {
  // With no groups to tick, the hint says so in place of the usual advice.
  const options = groupOptions();
  const hint =
    options.length > 0
      ? lang('A contact can be in several groups.', 'Anwani inaweza kuwa kwenye makundi mengi.')
      : BULK_WORDS.noGroups();
  return <CheckboxGroupField field={field} label={BULK_WORDS.groups()} options={options} hint={hint} wide />;
}

function ContactDialog({ contact, close }: { contact: BulkContact | undefined; close: () => void }) {
  // The same form adds and edits: with a contact it sends a PATCH for that id, without one a POST.
  // The record option gets findContact as the way to fetch the contact again, and valuesOf to
  // bring it into the same shape as the initial values.
  const form = useForm({
    initial: valuesOf(contact),
    record: editedRecord(() => findContact(contact), 'id', contact, valuesOf),
    submit: (values) =>
      contact
        ? bulkData.call('PATCH /solvane/bulk/contacts/:id', {
            params: { id: contact.id },
            body: signed(inputOf(values)),
          })
        : bulkData.call('POST /solvane/bulk/contacts', { body: signed(inputOf(values)) }),
    failure: refusals(),
    onSaved() {
      close();
      toast(BULK_WORDS.saved());
    },
  });
  const { fields } = form;

  // Takes the contact as a parameter because the prop may be undefined. The delete button is drawn
  // only when there is one.
  async function remove(known: BulkContact) {
    const isDeleted = await runRequest({
      confirm: {
        title: WORDS.delete(),
        message: `${BULK_WORDS.confirmDelete()}\n${contactName(known)}`,
        okText: WORDS.delete(),
        danger: true,
      },
      request: () => bulkData.call('DELETE /solvane/bulk/contacts/:id', { params: { id: known.id } }),
      success: BULK_WORDS.deleted(),
    });
    // Without a completed delete the dialog stays open, with what was typed.
    if (!isDeleted) return;
    // A deleted contact must leave the selection too, or the next bulk action would still send its
    // id.
    select([known.id], false);
    close();
  }

  // Each word serves both as a column header and as the spoken label of the inputs below it.
  const [fieldWord, valueWord] = [lang('Field', 'Kigezo'), lang('Value', 'Thamani')];
  return (
    <FormDialog
      form={form}
      title={contact ? contactName(contact) : lang('Add contact', 'Ongeza anwani')}
      footer={
        contact && (
          <Button variant="danger" onClick={() => remove(contact)}>
            {WORDS.delete()}
          </Button>
        )
      }
    >
      <TextField field={fields.name} label={WORDS.name()} />
      <TextField field={fields.phone} label={WORDS.phone()} type="tel" placeholder="07xx xxx xxx" required />
      <TextField field={fields.email} label={WORDS.email()} type="email" />
      <DateField
        field={fields.birthday}
        label={BULK_WORDS.birthday()}
        hint={lang('Year unknown? Use 2000.', 'Hujui mwaka? Weka 2000.')}
      />
      <GroupTicks field={fields.groupIds} />
      <RowsField
        field={fields.further}
        wide
        label={lang('Other numbers', 'Namba nyingine')}
        addLabel={lang('Add a number', 'Ongeza namba')}
        newRow={() => ({ number: '' })}
        columns={[
          {
            header: WORDS.phone(),
            cell: (row) => (
              <TextField field={row.number} type="tel" aria-label={lang('Other number', 'Namba nyingine')} />
            ),
          },
        ]}
      />
      <RowsField
        field={fields.extras}
        wide
        label={lang('Extra fields, for variables', 'Taarifa za ziada, kwa vigezo')}
        addLabel={lang('Add a field', 'Ongeza kigezo')}
        newRow={() => ({ key: '', value: '' })}
        columns={[
          { header: fieldWord, cell: (row) => <TextField field={row.key} aria-label={fieldWord} /> },
          { header: valueWord, cell: (row) => <TextField field={row.value} aria-label={valueWord} /> },
        ]}
      />
      <TextAreaField field={fields.notes} label={WORDS.notes()} rows={2} wide />
    </FormDialog>
  );
}

/**
 * Opens an empty form when no contact is given.
 */
export function contactForm(contact?: BulkContact): void {
  void openDialog((close) => <ContactDialog contact={contact} close={close} />);
}

/** Makes the typed group first, if there is one, and hands its id on after the others. */
export async function withNewGroup<Saved>(
  name: string,
  groupIds: string[],
  save: (groupIds: string[]) => Promise<Result<Saved>>,
): Promise<Result<Saved>> {
  // A name of spaces counts as none, so no group is made and the ticked ids are saved as they are.
  if (!name.trim()) return save(groupIds);
  // The group must exist before save runs, because save needs its id. If it cannot be made, save
  // is not called and the failure is returned in its place. Ticked groups a and b with a new group
  // c are saved as [a, b, c].
  const made = await bulkData.call('POST /solvane/bulk/groups', { body: signed({ name: name.trim() }) });
  return made.ok ? save([...groupIds, made.data.id]) : made;
}

function openGroupPicker(
  title: string,
  ticked: string[],
  mayBeEmpty: boolean,
  save: (groupIds: string[]) => Promise<Result>,
) {
  return openFormDialog({
    title,
    columns: 1,
    initial: { groupIds: ticked, newName: '' },
    // Gives false when the choice is fine, else the message to show. A typed new name is as good
    // as a tick, since submit turns it into a group.
    validate: ({ groupIds, newName }) =>
      !mayBeEmpty &&
      groupIds.length === 0 &&
      !newName.trim() &&
      lang('Choose at least one group', 'Chagua angalau kundi moja'),
    submit: ({ groupIds, newName }) => withNewGroup(newName, groupIds, save),
    // Saving may answer with a text, which is then shown as it is. Other answers get the general
    // word for saved.
    success: (saved) => (typeof saved === 'string' ? saved : BULK_WORDS.saved()),
    failure: refusals(),
    body: ({ fields }) => (
      <>
        <GroupTicks field={fields.groupIds} />
        <TextField field={fields.newName} label={`+ ${BULK_WORDS.newGroup()}`} maxLength={GROUP_NAME_LENGTH} />
      </>
    ),
  });
}

export function groupMembership(contact: BulkContact): void {
  // The boxes start with the contact's present groups and the full new list is sent, so an
  // unticked group is left. An empty list is allowed, as that is how a contact leaves its last
  // group.
  void openGroupPicker(contactName(contact), contact.groupIds ?? [], true, (groupIds) =>
    bulkData.call('PATCH /solvane/bulk/contacts/:id', { params: { id: contact.id }, body: signed({ groupIds }) }),
  );
}

export function addToGroups(ids: string[], onAdded: () => void): void {
  // Nothing is ticked at first, since the contacts may differ in their groups. At least one group
  // is needed here, because adding to none would do nothing. onAdded runs only after a save, so a
  // cancelled dialog leaves the caller's selection alone.
  void openGroupPicker(BULK_WORDS.addToGroups(), [], false, (groupIds) =>
    actOnContacts('add_to_group', ids, groupIds),
  ).then((saved) => saved && onAdded());
}

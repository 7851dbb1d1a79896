/*
 * Makes form fields that find a customer, supplier, employee or stock item in another module, or
 * create one there. Each exported field maker hands a `search` and a `create` function to
 * `searched`, which draws the picker and turns every found item into an option that carries the
 * item itself. A field holds two form values, an id and a name; the supplier and employee fields
 * override `send` so that one of the two leaves the form. Picked and created items go to `onPick`,
 * a role the function from `takePhone` can fill.
 */
import { textIn } from '#contract/fleet/record-types.ts';
import type { PickerItem } from '#contract/fleet/register-requests.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { createFillIn } from '#ui/form/fill-in.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { fleetData } from '../register/records.ts';
import { type Look, textHandle } from './fields.tsx';
import type { FormField, OpenForm } from './form-spec.ts';
import { emptyWords, saveAndUse, searchWords, withName } from './pickers.tsx';

type ItemOption = Option & { item?: PickerItem };

interface SearchLook extends Look {
  allowFreeText?: boolean;
  /** As a picker's. */
  ofPeople?: boolean;
  /**
   * Also runs with an empty id and name once a picked record has been let go, so a handler has to
   * treat `id: ''` as nobody chosen.
   */
  onPick?: (item: PickerItem, form: OpenForm) => void;
}

interface OtherModule {
  search: (q: string) => Promise<Result<PickerItem[]>>;
  create: (typed: string) => Promise<PickerItem | undefined>;
}

const itemOption = (item: PickerItem): ItemOption => ({
  value: item.id,
  label: item.name,
  sub: dotted(item.company, item.phone),
  item,
});

function searched(
  name: string,
  nameField: string,
  label: string,
  source: OtherModule,
  { onPick, ...look }: SearchLook,
): FormField {
  // Kept beside the field, not in component state, so setting it redraws nothing. The last change
  // before the field settles decides: clearing the id sets it, and choosing an id again takes it
  // back.
  let isLetGo = false;

  /** Whoever is typed in place of a picked record takes over nothing that came with it. A slip in its name is no other. */
  function settle(form: OpenForm) {
    if (isLetGo) onPick?.({ id: '', name: '' }, form);
    isLetGo = false;
  }

  return {
    name,
    label,
    load: withName(name, nameField),
    show: (record) => textIn(record, nameField),
    draw: (form) => (
      <PickerField<ItemOption>
        label={label}
        field={textHandle(form, name)}
        onChange={(id) => (isLetGo = !id)}
        onSettled={() => settle(form)}
        nameField={textHandle(form, nameField)}
        placeholder={searchWords(label)}
        {...emptyWords(true)}
        search={async (q) => mapResult(await source.search(q), (items) => items.map(itemOption))}
        create={async (typed) => {
          const item = await source.create(typed);
          // Runs before the new option is returned. An undefined item skips `onPick` and is
          // returned as it is.
          if (item) onPick?.(item, form);
          return item && itemOption(item);
        }}
        onSelect={({ item }) => item && onPick?.(item, form)}
        {...look}
      />
    ),
  };
}

/**
 * For one form: a customer brings their phone along, and another customer never keeps it, nor what was typed about the
 * one before in the fields named by `about`.
 */
export function takePhone(name: string, about: string[], stored: object = {}) {
  const fillIn = createFillIn<string>({ filled: textIn(stored, name), overTyped: true });
  // Starts from the stored customer, so choosing that same one again on an edit leaves the phone
  // and the `about` fields alone.
  let last = textIn(stored, 'customerId');
  return ({ id, phone = '' }: PickerItem, form: OpenForm): void => {
    if (id && last === id) return;
    fillIn(textHandle(form, name), phone);
    // Clears when there was a customer before. From 'c1' to '' the `about` fields are emptied and
    // `last` becomes ''; going on to 'c2' then leaves them, so text typed in between survives.
    if (last && last !== id) form.set(Object.fromEntries(about.map((field) => [field, ''])));
    last = id;
  };
}

function createCustomer(typed: string): Promise<PickerItem | undefined> {
  return openFormDialog({
    title: lang('New customer', 'Mteja mpya'),
    size: 'small',
    submitLabel: saveAndUse(),
    initial: { fullName: typed, phone: '', email: '' },
    async submit(values) {
      // Trimmed first, so that a phone or email of mere spaces becomes empty and is left out of
      // the body below.
      const [fullName, phone, email] = [values.fullName.trim(), values.phone.trim(), values.email.trim()];
      const result = await fleetData.call('POST /tarvolt360/crm/customers', {
        body: { fullName, ...(phone && { phone }), ...(email && { email }) },
      });
      // The phone comes from the form, not the reply, so that `onPick` gets it along with the new
      // id. The trimmed full name stands in when the reply has no name.
      return mapResult(result, ({ id = '', name = fullName }) => ({ id, name, phone }));
    },
    success: ({ name }) =>
      lang(`Customer “${name}” created in CRM and selected.`, `Mteja “${name}” ameundwa katika CRM na kuchaguliwa.`),
    body: ({ fields }) => (
      <>
        <TextField
          label={lang('Full name', 'Jina kamili')}
          field={fields.fullName}
          required={lang('Customer name is required.', 'Jina la mteja linahitajika.')}
        />
        <TextField label={WORDS.phone()} type="tel" field={fields.phone} />
        <TextField label={WORDS.email()} type="email" field={fields.email} />
      </>
    ),
  });
}

export function customer(
  name = 'customerId',
  nameField = 'customerName',
  label = WORDS.customer(),
  look: SearchLook = {},
): FormField {
  const search = (q: string) => fleetData.rows('GET /tarvolt360/crm/customers', 'customers?', { query: { q } });
  return searched(
    name,
    nameField,
    label,
    { search, create: createCustomer },
    { allowFreeText: true, ofPeople: true, ...look },
  );
}

/** Only the supplier's name is kept. */
export function supplier(nameField: string, label = WORDS.supplier(), look: SearchLook = {}): FormField {
  const search = (q: string) => fleetData.rows('GET /tarvolt360/vendors', 'items?', { query: { q } });
  async function create(displayName: string) {
    const made = await (
      await forDialog(import('#features/suppliers/quick-supplier-dialog.tsx'))
    )?.openCreate({ displayName });
    if (made) toast(lang('Supplier selected.', 'Msambazaji amechaguliwa.'));
    // `||` lets an empty name fall back to the typed one too, not just a missing one.
    return made && { id: made.vendorId, name: made.name || displayName };
  }
  const field = searched(
    'chosenSupplier',
    nameField,
    label,
    { search, create },
    { allowFreeText: true, ofPeople: true, ...look },
  );
  // `chosenSupplier` holds the id while the form is open. Without this `send`, `sentValues` would
  // send every name that `load` gives, and the id would go out with the name.
  return { ...field, send: (values) => ({ [nameField]: textIn(values, nameField) }) };
}

/** Only the employee's id is kept with a driver, who goes by the same name. */
export function employee(name: string, label: string, look: SearchLook = {}): FormField {
  const search = (q: string) =>
    fleetData.rows('GET /tarvolt360/hr/employees', 'employees?', { query: { role: 'driver', q } });
  async function create(fullName: string) {
    const made = await (
      await import('#features/hr/add-employee.tsx')
    ).VexlaHrEmployee.openCreate({ fullName, jobTitle: 'Driver' });
    return made && { id: made.employeeId, name: made.fullName };
  }
  // Both have to be there: a record with a `fullName` but no id under `name` gives no name to
  // show.
  const nameOf = (record: object) => textIn(record, name) && textIn(record, 'fullName');
  // The members after the spread replace those of `searched`, whose `load` and `show` would look
  // for the name under `chosenEmployee`, while here it is read from `fullName`.
  return {
    ...searched(name, 'chosenEmployee', label, { search, create }, look),
    load: (record) => ({ [name]: textIn(record, name), chosenEmployee: nameOf(record) }),
    send: (values) => ({ [name]: textIn(values, name) }),
    show: nameOf,
  };
}

export function inventoryItem(name: string, nameField: string, label: string, look: SearchLook): FormField {
  const search = (q: string) => fleetData.rows('GET /tarvolt360/inventory/items', 'items?', { query: { q } });
  async function create(prefillName: string) {
    // Filled by `onSaved`, since the modal's own result is not used. It is read after the await,
    // and stays undefined when nothing was saved, which skips the toast and the pick.
    let made: PickerItem | undefined;
    const { openUnifiedAddItemModal } = await import('#features/add-item/add-item-dialog.tsx');
    await openUnifiedAddItemModal({
      prefillName,
      onSaved: (item) => (made = { id: item.itemId, name: item.name || prefillName }),
    });
    if (made)
      toast(
        lang(
          `Item “${made.name}” created in Inventory and selected.`,
          `Bidhaa “${made.name}” imeundwa katika Stoki na kuchaguliwa.`,
        ),
      );
    return made;
  }
  return searched(name, nameField, label, { search, create }, { allowFreeText: true, ...look });
}

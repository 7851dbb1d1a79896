/*
 * Lets a form choose a supplier, keeping the id in one field and the name in another. The options
 * follow the shared supplier book: `supplierOptions` passes on its state and its loading, with
 * each record turned into an option. A supplier added from the picker comes back in that same
 * shape.
 */
import { computed } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import type { Vendor } from '#contract/accounting/party.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import type { ResourceState } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Field } from '#ui/form/field.ts';
import { onlyMatch, type Option } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import type { FieldProps } from '#ui/form/use-control.ts';
import { supplierName, suppliers } from './supplier-book.ts';

/**
 * The phone is the second line only if there is neither contact person nor email. As a keyword it
 * is there in either case, along with the company name.
 */
function supplierOption(supplier: Vendor): Option {
  return {
    value: supplier.vendorId,
    label: supplierName(supplier),
    sub: dotted(supplier.contactPerson, supplier.email) || supplier.phone,
    keywords: `${supplier.phone ?? ''} ${supplier.companyName ?? ''}`,
  };
}

const supplierOptions = {
  state: computed((): ResourceState<Option[]> => {
    // Reading `value` inside `computed` subscribes to the book, so the options are rebuilt when it
    // changes.
    const state = suppliers.state.value;
    if (state.status === 'loaded') return { ...state, data: state.data.map(supplierOption) };
    if (state.status === 'loading') return state;
    const message = lang('Could not load suppliers.', 'Imeshindwa kupakia wasambazaji.');
    // Only the failure's `data` is replaced, to carry this message; its other properties stay.
    return { ...state, failure: { ...state.failure, data: { message } } };
  }),
  load: async () => mapResult(await suppliers.load(), (book) => book.map(supplierOption)),
};

async function createSupplier(displayName: string) {
  // Imported on demand, so the dialog's code is not needed until somebody adds a supplier.
  const { openCreate } = await import('./quick-supplier-dialog.tsx');
  const supplier = await openCreate({ displayName });
  return supplier && supplierOption(supplier);
}

interface SupplierPickerProps extends FieldProps {
  /** The supplier's id. */
  field: Field<string>;
  nameField: Field<string>;
  /** Keeps a typed name that is not in the book. */
  allowFreeText?: boolean;
}

/** Chooses a supplier from the book, or adds one to it. */
export function SupplierPicker(props: SupplierPickerProps) {
  const { field, nameField } = props;

  // A stored document may name a known supplier without their id, or under an id of its own making.
  useEffect(() => {
    // Remembered before the book loads, to notice a name that is changed in the meantime.
    const storedName = nameField.value;
    if (!storedName.trim()) return;
    void supplierOptions.load().then((book) => {
      // Nothing is touched if the load failed, the name has changed since, or the id is already in
      // the book. Otherwise a single exact match sets both fields, so that id and name belong to
      // the same record.
      if (!book.ok || nameField.value !== storedName || book.data.some(({ value }) => value === field.value)) return;
      const named = onlyMatch(book.data, storedName, { exactly: true });
      if (!named) return;
      field.value = named.value;
      nameField.value = named.label;
    });
  }, []);

  // `props` is spread last, so what the caller passes wins over the defaults above it.
  return (
    <PickerField
      label={WORDS.supplier()}
      placeholder={lang('Search or add a supplier', 'Tafuta au ongeza msambazaji')}
      noMatch={lang('No suppliers found', 'Hakuna msambazaji aliyepatikana')}
      loadingText={lang('Loading suppliers…', 'Inapakia wasambazaji…')}
      options={supplierOptions}
      ofPeople
      create={createSupplier}
      {...props}
    />
  );
}

import { Factory } from 'lucide-preact';
import type { Vendor } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { supplierName, suppliers } from '#features/suppliers/supplier-book.ts';
import { ActionButtons } from '#ui/action-buttons.tsx';
import { Avatar } from '#ui/avatar.tsx';
import { Card } from '#ui/card.tsx';
import { WORDS } from '#ui/common-words.ts';
import { EmptyState } from '#ui/empty-state.tsx';
import { Item, ItemList } from '#ui/item-list.tsx';
import { Grid } from '#ui/layout.tsx';
import { Loaded } from '#ui/loaded.tsx';
import { Screen } from '#ui/screen.tsx';
import { openNewSupplierModal } from '../frame/openers.ts';
import { Status } from '../frame/statuses.tsx';
import { deleteSupplier, editSupplier, sendSupplierMessage } from './supplier-actions.tsx';
import { viewSupplier } from './supplier-detail.tsx';

function SupplierCard({ supplier }: { supplier: Vendor }) {
  const name = supplierName(supplier);
  const actions = [
    { label: lang('Send SMS/Mail', 'Tuma SMS/Barua'), run: () => sendSupplierMessage(supplier) },
    { label: lang('View', 'Tazama'), run: () => viewSupplier(supplier) },
    { label: WORDS.edit(), run: () => editSupplier(supplier) },
    { label: WORDS.delete(), danger: true, run: () => deleteSupplier(supplier) },
  ];
  const contacts = (
    <>
      <div>{supplier.contactPerson}</div>
      <div>{supplier.email}</div>
      <div>{supplier.phone}</div>
    </>
  );
  return (
    <Card class="vendor-card" footer={<ActionButtons actions={actions} inline={3} variant="ghost" />}>
      <ItemList>
        <Item
          leading={<Avatar name={name} />}
          title={name}
          detail={contacts}
          trailing={<Status of={supplier.status ?? 'active'} />}
        />
      </ItemList>
    </Card>
  );
}

function SupplierCards({ book }: { book: Vendor[] }) {
  if (book.length === 0) {
    return (
      <EmptyState icon={Factory}>
        {lang(
          'No vendors yet. Click "+ Add Supplier" to create one.',
          'Bado hakuna wasambazaji. Bofya "+ Ongeza Msambazaji" kuongeza.',
        )}
      </EmptyState>
    );
  }
  return (
    <Grid>
      {book.map((supplier) => (
        <SupplierCard key={supplier.vendorId} supplier={supplier} />
      ))}
    </Grid>
  );
}

export function View() {
  const count = suppliers.data ? ` (${suppliers.data.length})` : '';
  return (
    <Screen
      id="tab-vendors"
      title={lang('Approved Suppliers', 'Wasambazaji Walioidhinishwa') + count}
      mainAction={{ label: lang('Add Supplier', 'Ongeza Msambazaji'), run: openNewSupplierModal }}
    >
      <Loaded resource={suppliers} failed={lang('Failed to load vendors', 'Imeshindwa kupakia wasambazaji')}>
        {(book) => <SupplierCards book={book} />}
      </Loaded>
    </Screen>
  );
}

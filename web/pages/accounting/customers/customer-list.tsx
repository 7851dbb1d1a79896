import { useSignal } from '@preact/signals';
import { MessageSquare } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import type { Customer } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { loadWholesaleBook } from '#features/wholesale/wholesale-book.ts';
import { WholesaleMark } from '#features/wholesale/wholesale-mark.tsx';
import { Button } from '#ui/button.tsx';
import { FilterSelect } from '#ui/filter-select.tsx';
import { Screen } from '#ui/screen.tsx';
import { badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { CreateButton } from '../frame/create-button.tsx';
import { BookButtons } from '../import-export/book-buttons.tsx';
import { customerActions, customerBadge, viewCustomer } from './customer-actions.ts';
import { customers, customerStatuses } from './customer-book.ts';

function nameColumn(): Column<Customer> {
  return {
    header: lang('Name', 'Jina'),
    value: (customer) => customer.displayName,
    strong: true,
    cell: ({ displayName, customerId }) => (
      <>
        {displayName || '—'} <WholesaleMark customerId={customerId} />
      </>
    ),
  };
}

function rowActions(customer: Customer) {
  const { message, edit, remove } = customerActions(customer);
  return [message, { label: lang('View', 'Angalia'), run: () => viewCustomer(customer) }, edit, remove];
}

function bulkSmsButton(listed: readonly Customer[]) {
  return (
    <Button
      size="small"
      icon={MessageSquare}
      title={lang('Send SMS to filtered customers', 'Tuma SMS kwa wateja waliochujwa')}
      disabled={listed.length === 0}
      onClick={async () => (await import('./bulk-sms.tsx')).bulkSmsCustomers(listed)}
    >
      {lang('Bulk SMS', 'SMS kwa Wengi')}
    </Button>
  );
}

export function View() {
  const status = useSignal('');
  const title = lang('Customers', 'Wateja');
  useEffect(() => void loadWholesaleBook(true), []);

  return (
    <Screen
      id="tab-customers"
      title={title}
      actions={
        <>
          <BookButtons book="customers" />
          <CreateButton action="openNewCustomerModal" />
        </>
      }
    >
      <RecordList<Customer>
        label={title}
        source={customers}
        rowKey={(customer) => customer.customerId}
        search={lang('Search customers…', 'Tafuta wateja…')}
        searchId="custSearchFilter"
        searchText={({ displayName, companyName, email, phone }) => [displayName, companyName, email, phone]}
        filter={(customer) => !status.value || customer.status?.toLowerCase() === status.value}
        filterKey={status.value}
        filters={
          <FilterSelect<string>
            id="custStatusFilter"
            label={lang('Status', 'Hali')}
            options={[{ value: '', label: lang('All Status', 'Hali Zote') }, ...customerStatuses()]}
            value={status.value}
            onChange={(next) => (status.value = next)}
          />
        }
        actions={bulkSmsButton}
        columns={[
          nameColumn(),
          textColumn(lang('Company', 'Kampuni'), (customer) => customer.companyName),
          textColumn(lang('Email', 'Barua pepe'), (customer) => customer.email),
          textColumn(lang('Phone', 'Simu'), (customer) => customer.phone, { nowrap: true }),
          badgeColumn(lang('Status', 'Hali'), customerBadge),
        ]}
        onRowClick={viewCustomer}
        rowActions={rowActions}
        inlineActions={1}
        empty={lang('No customers yet.', 'Bado hakuna wateja.')}
        unreachable={lang('Network error loading customers.', 'Hitilafu ya mtandao wakati wa kupakia wateja.')}
        failed={lang('Could not load customers.', 'Imeshindwa kupakia wateja.')}
      />
    </Screen>
  );
}

/*
 * Shows the customer book as a searchable list with actions on each row. The list reads the shared
 * customer resource, and its rows take their actions from the same source as the detail view, so a
 * change to an action reaches both. Wholesale data is loaded separately when the screen opens.
 */
import { useEffect } from 'preact/hooks';
import type { Customer } from '#contract/accounting/party.ts';
import { lang } from '#core/language.ts';
import { loadWholesaleBook } from '#features/wholesale/wholesale-book.ts';
import { WholesaleMark } from '#features/wholesale/wholesale-mark.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { type Column, textColumn } from '#ui/table/columns.tsx';
import { createAction } from '../frame/create-action.ts';
import { bookActions } from '../import-export/book-actions.ts';
import { PartyList } from '../parties/party-list.tsx';
import { CUSTOMER_MESSAGES, customerActions, viewCustomer } from './customer-actions.ts';
import { customers } from './customer-book.ts';

/**
 * The value is the bare name as text, while the cell is what people see, with a dash for a missing
 * name and the wholesale mark beside it.
 */
function nameColumn(): Column<Customer> {
  return {
    header: WORDS.name(),
    value: (customer) => customer.displayName,
    strong: true,
    cell: ({ displayName, customerId }) => (
      <>
        {displayName || '—'} <WholesaleMark customerId={customerId} />
      </>
    ),
  };
}

/**
 * No leave function is passed, since a row has no detail view to close. The view action is added
 * here because the shared actions are also shown inside that view.
 */
function rowActions(customer: Customer) {
  const { message, edit, remove } = customerActions(customer);
  return [message, { label: WORDS.view(), run: () => viewCustomer(customer) }, edit, remove];
}

export function View() {
  const title = lang('Customers', 'Wateja');
  // The void matters: an effect may return just a cleanup function, and without it the arrow would
  // hand back the result of the load. The empty list runs it once per mount.
  useEffect(() => void loadWholesaleBook(true), []);

  return (
    <Screen
      id="tab-customers"
      title={title}
      mainAction={createAction('openNewCustomerModal')}
      moreActions={bookActions('customers')}
    >
      <PartyList<Customer>
        prefix="cust"
        label={title}
        source={customers}
        rowKey={(customer) => customer.customerId}
        search={lang('Search customers…', 'Tafuta wateja…')}
        messageGroup={CUSTOMER_MESSAGES}
        bulkSmsHint={lang('Send SMS to filtered customers', 'Tuma SMS kwa wateja waliochujwa')}
        columns={[
          nameColumn(),
          textColumn(lang('Company', 'Kampuni'), (customer) => customer.companyName, { phone: 'hidden' }),
        ]}
        onRowClick={viewCustomer}
        rowActions={rowActions}

        empty={lang('No customers yet.', 'Bado hakuna wateja.')}
        unreachable={lang('Network error loading customers.', 'Hitilafu ya mtandao wakati wa kupakia wateja.')}
        failed={lang('Could not load customers.', 'Imeshindwa kupakia wateja.')}
      />
    </Screen>
  );
}

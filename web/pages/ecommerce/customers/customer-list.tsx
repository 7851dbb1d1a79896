/*
 * Shows the customers, whichever module they came from, and offers changes only when they are the
 * store's own. Borrowed rows come with a notice that names their module. The table can be used
 * without the screen around it, and the view adds that screen.
 */
import { calendarDay } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatMonth } from '#core/time/dates.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, numberColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { bulkDelete } from '../bulk-delete.ts';
import { STORE_WORDS } from '../store-words.ts';
import { type CustomerRow, customers, sendCustomerDelete } from './customer-data.ts';

/**
 * Asks, then deletes one customer and reports the outcome. Sending it also sets the flag in the
 * data module, so a list left empty is then shown as empty.
 */
function deleteCustomer(customer: CustomerRow) {
  return runRequest({
    confirm: {
      message: lang('Delete this customer? This cannot be undone.', 'Futa mteja huyu? Hili haliwezi kutenduliwa.'),
      danger: true,
    },
    request: () => sendCustomerDelete(customer),
    success: lang('Customer deleted', 'Mteja amefutwa'),
    failure: lang('Failed to delete customer', 'Imeshindwa kufuta mteja'),
  });
}

/**
 * Handed to the table only for the store's own rows, because these requests use the store's
 * customer ids.
 */
const rowActions = (customer: CustomerRow) => [
  {
    label: WORDS.edit(),
    // The form module is loaded when an edit is first asked for, and nothing opens if forDialog
    // answers with no module.
    run: async () => void (await forDialog(import('./customer-dialog.tsx')))?.editCustomer(customer),
  },
  { label: WORDS.delete(), danger: true, run: () => deleteCustomer(customer) },
];

/**
 * A date that is missing or gives no calendar day shows as a dash. Borrowed rows carry no date, so
 * they show the dash too.
 */
function monthOf({ since }: CustomerRow): string {
  const day = calendarDay(since);
  return day ? formatMonth(day, 'short') : '—';
}

/**
 * Kept apart from its screen so that it can also be placed inside another one.
 */
export function CustomerList() {
  useFresh(customers);
  // The first row speaks for all, because a read returns rows from one source and does not mix
  // them. A list that is empty or not loaded yet counts as the store's, so no notice appears.
  const source = customers.data?.[0]?.source ?? 'store';
  // When this is false, the spread at the end of the table adds nothing, and the rows get neither
  // row actions nor bulk delete.
  const isOwn = source === 'store';
  // Used only inside the notice, so it does not matter that it says Accounting for the store's own
  // rows.
  const module = source === 'crm' ? 'CRM' : lang('Accounting', 'Uhasibu');
  return (
    <>
      {!isOwn && (
        <Notice>
          {lang(
            `The store has no customer list to show. These people come from ${module}, and are changed there.`,
            `Duka halina orodha ya wateja ya kuonyesha. Watu hawa wanatoka ${module}, na hubadilishwa huko.`,
          )}
        </Notice>
      )}
      <RecordList<CustomerRow>
        source={customers}
        rowKey={(customer) => customer.id}
        empty={lang(
          'No customers yet. They will appear here when they create accounts or place orders.',
          'Bado hakuna wateja. Wataonekana hapa wakifungua akaunti au kuweka oda.',
        )}
        columns={[
          textColumn(WORDS.name(), (customer) => customer.name, {
            strong: true,
            // Only an explicit false is marked. Borrowed rows have no active state and stay
            // unmarked.
            detail: (customer) => (customer.isActive === false ? lang('Inactive', 'Si hai') : ''),
          }),
          textColumn(WORDS.email(), (customer) => customer.email, { phone: 'hidden' }),
          phoneColumn((customer) => customer.phone),
          numberColumn(STORE_WORDS.orders(), (customer) => customer.orderCount),
          amountColumn(lang('Total spent', 'Jumla aliyolipa'), (customer) => customer.totalSpent),
          {
            header: lang('Customer since', 'Mteja tangu'),
            cell: monthOf,
            // The cell shows only the month, while this hands the table the full date.
            value: (customer) => customer.since,
            phone: 'hidden',
          },
        ]}
        {...(isOwn && { rowActions, bulkActions: bulkDelete(lang('customers', 'wateja'), sendCustomerDelete) })}
      />
    </>
  );
}

export function View() {
  return (
    <Screen id="tab-customers" title={STORE_WORDS.customers()}>
      <CustomerList />
    </Screen>
  );
}

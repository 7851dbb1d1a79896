/*
 * Shows one set of generated invoices in two kinds of record list, switched by a checkbox. The
 * first list reads a resource that holds all rows, and its size picker also offers an empty and a
 * failing load. The second asks a paged source for ten rows at a time, with search and status
 * filter applied by that source. Both share the row generator, the column definitions and the base
 * of the status filter.
 */
import { signal, useSignal } from '@preact/signals';
import { addDays } from '#contract/calendar-day.ts';
import { fail, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { createPagedSource } from '#ui/table/paged-source.ts';
import { RecordList } from '#ui/table/record-list.tsx';

/**
 * `status` holds the whole badge look rather than a code, so filters compare its label and the row
 * actions compare the object itself.
 */
interface Invoice {
  reference: string;
  customer: string;
  issued: string;
  total: number;
  status: BadgeLook;
}

const CUSTOMERS = [
  'Mwanza Fresh Fish Ltd',
  'Kilimanjaro Hardware',
  'Zanzibar Spice Traders',
  'Mbeya Agro Supplies',
  'Neema Mushi',
];
/**
 * Kept as a named constant because `rowActions` tests `invoice.status !== PAID` by identity.
 * `STATUSES` must hold this same object; an equal copy would bring Edit back on paid invoices.
 */
const PAID: BadgeLook = { label: 'Paid', tone: 'success' };
const STATUSES: BadgeLook[] = [PAID, { label: 'Sent', tone: 'info' }, { label: 'Overdue', tone: 'danger' }];

/**
 * The value is a row count, except that a negative one makes the loader fail.
 */
const SIZES = [
  { value: 57, label: '57 rows' },
  { value: 50_000, label: '50,000 rows' },
  { value: 0, label: 'No rows' },
  { value: -1, label: 'A failure' },
];

/**
 * Depends on the index alone, so each load gives the same rows. Index 1 becomes INV-2 for the
 * second customer, status Sent, total (37 % 90 + 3) * 29,500 = 1,180,000. Customers repeat after 5
 * rows, statuses after 3, issue days after 300.
 */
function sampleInvoice(_: unknown, index: number): Invoice {
  return {
    reference: `INV-${index + 1}`,
    customer: CUSTOMERS[index % CUSTOMERS.length] ?? '',
    issued: addDays('2026-01-05', index % 300),
    total: (((index * 37) % 90) + 3) * 29_500,
    status: STATUSES[index % STATUSES.length] ?? PAID,
  };
}

const size = signal(57);
const invoices = createResource(async () =>
  size.value < 0 ? fail('The server is busy.') : succeed(Array.from({ length: size.value }, sampleInvoice)),
);

const columns: Column<Invoice>[] = [
  textColumn('Invoice #', (invoice) => invoice.reference, { strong: true, nowrap: true }),
  textColumn('Customer', (invoice) => invoice.customer),
  dateColumn('Date', (invoice) => invoice.issued),
  badgeColumn('Status', (invoice) => invoice.status),
  amountColumn('Amount', (invoice) => invoice.total, { total: true }),
];

function remove(chosen: Invoice[]) {
  return runRequest({
    confirm: { message: `Delete ${chosen.map((invoice) => invoice.reference).join(', ')}?`, danger: true },
    // `includes` compares objects, so `chosen` must hold the very rows the resource holds. The
    // removal touches the held rows alone: a later load generates the full sample again.
    request: async () => succeed(invoices.update((all) => all.filter((invoice) => !chosen.includes(invoice)))),
    success: 'Deleted',
  });
}

/**
 * The size is written before the invalidation because the loader reads it when it runs; the other
 * way round it could load the old count.
 */
function resize(rows: number) {
  size.value = rows;
  invoices.invalidate();
}

/**
 * Each list completes this in its own way: the list in hand adds a `value` function to filter by,
 * the paged one a `name` that arrives in `filters`.
 */
const statusFilter = { label: 'Status', all: 'All', options: STATUSES.map(({ label }) => ({ value: label, label })) };

function InvoicesInHand() {
  return (
    <RecordList
      source={invoices}
      columns={columns}
      rowKey={(invoice) => invoice.reference}
      filters={[{ ...statusFilter, tabs: true, value: (invoice) => invoice.status.label }]}
      actions={<FilterSelect label="Sample" options={SIZES} value={size.value} onChange={resize} />}
      onRowClick={(invoice) => toast(`Opened ${invoice.reference}`, 'info')}
      rowActions={(invoice) => [
        { label: 'View', run: () => toast(`Opened ${invoice.reference}`, 'info') },
        invoice.status !== PAID && { label: 'Edit', run: () => toast('Saved') },
        { label: 'Delete', danger: true, run: () => remove([invoice]) },
      ]}
      bulkActions={(chosen) => [{ label: 'Move to Trash', danger: true, run: () => remove(chosen) }]}
      empty="No invoices yet. Create your first invoice."
    />
  );
}

/**
 * Filters first and slices last, so `total` counts all matches and not just the page. With status
 * Paid, 15 of the 45 rows match: offset 10 and limit 10 return the last 5, with total 15.
 */
const archive = createPagedSource(async ({ offset, limit, search, filters }) => {
  // Without a chosen status the label is compared with itself and each row passes. The customer
  // search is case-sensitive, and an empty search matches all names.
  const found = Array.from({ length: 45 }, sampleInvoice).filter(
    ({ customer, status }) => customer.includes(search) && status.label === (filters.status ?? status.label),
  );
  return succeed({ rows: found.slice(offset, offset + limit), total: found.length });
});

function InvoicesByPage() {
  return (
    <RecordList
      label="Archive"
      source={archive}
      columns={columns.slice(0, 4)}
      rowKey={(invoice) => invoice.reference}
      filters={[{ ...statusFilter, name: 'status' }]}
      pageSize={10}
      bulkActions={(ticked, untick) => [
        { label: 'Remind', run: () => (toast(`Reminded ${ticked.map((one) => one.reference).join(', ')}.`), untick()) },
      ]}
    />
  );
}

export function Showcase() {
  const isPaged = useSignal(false);
  return (
    <Stack>
      {isPaged.value ? <InvoicesByPage /> : <InvoicesInHand />}
      <CheckboxField label="Let the server page the rows" field={isPaged} />
    </Stack>
  );
}

import type { AccountingDocument } from '#contract/accounting/document.ts';
import { mapResult, succeed, type Result } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { hasAppAccess } from '#core/session/access.ts';
import { getActiveBranchId } from '#core/session/active-location.ts';
import { companyData } from '#core/session/company-data.ts';
import { branches } from '#core/session/locations.ts';
import { receiptsOnInvoices } from '#features/business-overview/kpi-rules.ts';
import type {
  Contact,
  OverviewInvoice,
  OverviewSources,
  Receipt,
} from '#features/business-overview/overview-sources.ts';
import { computeKPIs } from '#features/financial-data/financial-kpis.ts';
import { fetchEmployees, fetchList, fetchStock, hasModule } from '#features/financial-data/module-lists.ts';
import { loadRatesFor, restate } from '#features/financial-data/restate.ts';
import { snapshotResult, loadData } from '#features/financial-data/snapshot.ts';
import {
  fetchCashFlow,
  fetchExecutiveDashboard,
  scopeStatementReads,
} from '#features/financial-data/statement-requests.ts';
import { partOf } from '#ui/loaded.tsx';
import { readActivity } from '#widgets/notification-bell/notification-feed.ts';

type InvoiceReply = OverviewInvoice &
  Partial<Pick<AccountingDocument, 'documentType' | 'currencyCode' | 'exchangeRate' | 'payments'>>;
type ContactReply = Contact & { created_at?: string; dateCreated?: string };

interface OrderReply {
  status?: string;
  supplierName?: string;
  vendorName?: string;
  vendor?: string;
  totalAmount?: number;
  currencyCode?: string;
  exchangeRate?: number;
}

scopeStatementReads(() => ({ branchId: getActiveBranchId() }));

let branchCheck: Promise<unknown> | undefined;

/** No figure is asked for until a chosen branch is checked: reading the list drops one that no longer exists. */
export function branchResource<Data>(read: () => Promise<Result<Data>>) {
  return createResource(async () => {
    if (getActiveBranchId()) await (branchCheck ??= branches.load());
    return read();
  });
}

async function readInvoices(): Promise<Result<OverviewInvoice[]>> {
  const result = await fetchList<InvoiceReply>('/accounting/invoices', 'invoices', {
    limit: 500,
    includeLines: 0,
    documentType: 'invoice',
  });
  if (result.ok) await loadRatesFor(result.data);
  return mapResult(result, (invoices) =>
    invoices
      .filter(({ documentType = 'invoice' }) => documentType === 'invoice')
      .map((invoice) => ({
        ...invoice,
        paidDate: invoice.paidDate ?? invoice.payments?.at(-1)?.paymentDate,
        totalAmount: restate(invoice, invoice.totalAmount),
        paidAmount: restate(invoice, invoice.paidAmount),
      })),
  );
}

/** Each payment counts in its own month. A member who may not read them sees what the invoices tell. */
async function readReceipts(): Promise<Result<Receipt[]>> {
  const query = { direction: 'in', branchId: getActiveBranchId() || undefined } as const;
  const payments = await companyData.rows('GET /accounting/payments', 'payments?', { query });
  if (!payments.ok) return payments.status === 403 ? mapResult(await invoices.load(), receiptsOnInvoices) : payments;
  await loadRatesFor(payments.data);
  return mapResult(payments, (all) =>
    all.map((payment) => ({
      invoiceId: payment.invoiceId,
      paidOn: payment.paymentDate,
      amount: restate(payment, payment.amount),
    })),
  );
}

async function readContacts() {
  const dated = (contact: ContactReply) => ({
    ...contact,
    createdAt: contact.createdAt ?? contact.created_at ?? contact.dateCreated,
  });
  const [customers, leads] = await Promise.all([
    fetchList<ContactReply>('/accounting/customers', 'customers'),
    hasModule('crm') ? fetchList<ContactReply>('/crm/leads', 'leads') : succeed([]),
  ]);
  if (!customers.ok) return customers;
  return mapResult(leads, (all) => ({ customers: customers.data.map(dated), leads: all.map(dated) }));
}

async function readPurchaseOrders() {
  const result = await fetchList<OrderReply>('/procurement/purchase-orders', 'purchaseOrders');
  if (result.ok) await loadRatesFor(result.data);
  return mapResult(result, (orders) =>
    orders.map((order) => ({
      status: order.status,
      vendorName: order.supplierName ?? order.vendorName ?? order.vendor,
      amount: restate(order, order.totalAmount),
    })),
  );
}

async function readReceiptStatuses() {
  const result = await fetchList<{ submissionStatus?: string; status?: string }>('/tra-vfd/receipts', 'receipts');
  return mapResult(result, (receipts) => receipts.map((receipt) => receipt.submissionStatus ?? receipt.status ?? ''));
}

export const snapshot = branchResource(() => loadData().then(snapshotResult));

const invoices = branchResource(readInvoices);

const common = {
  books: partOf(snapshot, computeKPIs),
  trend: branchResource(() => fetchExecutiveDashboard()),
  cashFlow: branchResource(() => fetchCashFlow()),
  invoices,
  received: branchResource(readReceipts),
  contacts: branchResource(readContacts),
  activity: createResource(readActivity),
};
const stock = branchResource(fetchStock);
const employees = branchResource(fetchEmployees);
const purchaseOrders = branchResource(readPurchaseOrders);
const receipts = branchResource(readReceiptStatuses);

/** Each source is read once, when the first card shows it. */
export function dashboardSources(): OverviewSources {
  return {
    ...common,
    stock: hasAppAccess('inventory') ? stock : undefined,
    employees: hasModule('hr_payroll') ? employees : undefined,
    purchaseOrders: hasModule('procurement') ? purchaseOrders : undefined,
    receipts: hasModule('tra_vfd') ? receipts : undefined,
  };
}

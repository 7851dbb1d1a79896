import { roundMoney, sumBy } from '../money.ts';
import type { CustomerFigures } from './executive-dashboard.ts';

/** Its amounts are in shillings. */
export interface RankedInvoice {
  customerId?: string;
  customerName?: string;
  status?: string;
  totalAmount?: number;
  paidAmount?: number;
}

const NOT_ISSUED = new Set(['draft', 'voided', 'cancelled']);

export function isIssued({ status }: { status?: string }): boolean {
  return !NOT_ISSUED.has(status?.toLowerCase() || 'draft');
}

/** Customers by what they were invoiced, best first. `allCount` is how many there are before the cut. */
export function aggregateTopCustomers(invoices: readonly RankedInvoice[], most = Infinity) {
  const byCustomer = Map.groupBy(
    invoices.filter(isIssued),
    (invoice) => invoice.customerId || invoice.customerName?.trim().toLowerCase(),
  );
  const ranked = [...byCustomer.values()].map((own): CustomerFigures => {
    const revenue = roundMoney(sumBy(own, (invoice) => invoice.totalAmount));
    const paid = sumBy(own, (invoice) => invoice.paidAmount);
    return {
      name: own[0]?.customerName || '—',
      revenue,
      invoiceCount: own.length,
      paymentRate: revenue > 0 ? Math.round((paid / revenue) * 100) : 0,
    };
  });
  return {
    rows: ranked.toSorted((first, second) => second.revenue - first.revenue).slice(0, most),
    allCount: ranked.length,
  };
}

import { roundMoney, sumBy } from '../money.ts';
import type { CustomerFigures } from './executive-dashboard.ts';

/** Its amounts are in shillings. */
export interface RankedInvoice {
  customerId?: string;
  customerName?: string;
  status?: string;
  totalAmount?: number;
  taxAmount?: number;
  paidAmount?: number;
  outstandingAmount?: number;
}

const NOT_ISSUED = new Set(['draft', 'voided', 'cancelled']);

export function isIssued({ status }: { status?: string }): boolean {
  return !NOT_ISSUED.has(status?.toLowerCase() || 'draft');
}

/** What credit notes left of an invoice, which is either paid or still owed. */
export function amountStanding({ totalAmount = 0, paidAmount = 0, outstandingAmount }: RankedInvoice): number {
  return outstandingAmount === undefined ? totalAmount : paidAmount + outstandingAmount;
}

/** Without VAT, as the ledger counts revenue. */
function revenueOf(invoice: RankedInvoice): number {
  const { totalAmount = 0, taxAmount = 0 } = invoice;
  return totalAmount > 0 ? amountStanding(invoice) * (1 - taxAmount / totalAmount) : 0;
}

/** Customers by the revenue that they brought, best first. `allCount` is how many there are before the cut. */
export function aggregateTopCustomers(invoices: readonly RankedInvoice[], most = Infinity) {
  const byCustomer = Map.groupBy(
    invoices.filter(isIssued),
    (invoice) => invoice.customerId || invoice.customerName?.trim().toLowerCase(),
  );
  const ranked = [...byCustomer.values()].map((own): CustomerFigures => {
    const [paid, due] = [sumBy(own, (invoice) => invoice.paidAmount), sumBy(own, amountStanding)];
    return {
      name: own[0]?.customerName || '—',
      revenue: roundMoney(sumBy(own, revenueOf)),
      invoiceCount: own.length,
      paymentRate: due > 0 ? Math.round((paid / due) * 100) : 0,
    };
  });
  return {
    rows: ranked.toSorted((first, second) => second.revenue - first.revenue).slice(0, most),
    allCount: ranked.length,
  };
}

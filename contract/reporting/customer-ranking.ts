import { nameKey } from '#contract/name-key.ts';
import { roundMoney, sumBy } from '../money.ts';
import { clamp } from '../numbers.ts';
import type { CustomerFigures } from './executive-dashboard.ts';

/** Its amounts are in shillings. */
export interface RankedInvoice {
  /** An invoice, unless it says that it is a credit note. */
  documentType?: string;
  customerId?: string;
  customerName?: string;
  status?: string;
  totalAmount?: number;
  taxAmount?: number;
  paidAmount?: number;
  outstandingAmount?: number;
  /** How many invoices are added up in it; one unless said. */
  count?: number;
}

const NOT_ISSUED = new Set(['draft', 'voided', 'cancelled']);

export function isIssued({ status }: { status?: string }): boolean {
  return !NOT_ISSUED.has(status?.toLowerCase() || 'draft');
}

/** What credit notes left of an invoice, which is either paid or still owed. */
export function amountStanding({ totalAmount = 0, paidAmount = 0, outstandingAmount }: RankedInvoice): number {
  return outstandingAmount === undefined ? totalAmount : paidAmount + outstandingAmount;
}

const signOf = ({ documentType }: RankedInvoice) => (documentType === 'credit_note' ? -1 : 1);

/** Without VAT, as the ledger counts revenue. */
const revenueOf = (sale: RankedInvoice) => signOf(sale) * ((sale.totalAmount ?? 0) - (sale.taxAmount ?? 0));

/**
 * Customers by the revenue that they brought, best first. Credit notes among the `sales` take back their part, whether
 * they name an invoice or not. `allCount` is how many there are before the cut.
 */
export function aggregateTopCustomers(
  sales: readonly RankedInvoice[],
  most = Infinity,
  /** What each customer is called now, by id. */
  names: ReadonlyMap<string, string> = new Map(),
) {
  const byCustomer = Map.groupBy(sales.filter(isIssued), (sale) => sale.customerId || nameKey(sale.customerName));
  const ranked = [...byCustomer.values()].map((own): CustomerFigures => {
    // What a credit paid was received for another invoice.
    const paid = sumBy(own, (sale) => signOf(sale) * (sale.paidAmount ?? 0));
    // Their payments settle also what is no sale, as the stamp duty that a client pays back.
    const due = sumBy(own, (sale) => signOf(sale) * Math.max(sale.totalAmount ?? 0, amountStanding(sale)));
    return {
      name: names.get(own[0]?.customerId ?? '') || own[0]?.customerName || '—',
      revenue: roundMoney(sumBy(own, revenueOf)),
      invoiceCount: sumBy(own, (sale) => (signOf(sale) > 0 ? (sale.count ?? 1) : 0)),
      paymentRate: due > 0 ? clamp(Math.round((paid / due) * 100), 0, 100) : 0,
    };
  });
  return {
    rows: ranked.toSorted((first, second) => second.revenue - first.revenue).slice(0, most),
    allCount: ranked.length,
  };
}

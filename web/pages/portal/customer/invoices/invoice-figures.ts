/*
 * Works out the figures and lists that the invoice screens show from the server's replies, whose
 * fields may be missing or come under more than one name. Small readers settle on one number, day
 * and amount for an invoice; `openInvoices` and `paymentHistory` build the sorted lists on top of
 * them. Nothing here keeps state or changes the arrays it is given.
 */
import { calendarDay, daysBetween, today } from '#contract/calendar-day.ts';
import type { PaymentReply, PortalInvoice, PortalPayment } from '#contract/customer-portal/invoice-requests.ts';
import { inOrder } from '#contract/in-order.ts';
import { BASE_CURRENCY, currencyCode, sumBy } from '#contract/money.ts';
import { formatMoney, formatNumber } from '#core/money.ts';

/** TSh 2.4M, TSh 400K, TSh 950; another currency in full. */
export function fmtTsh(amount = 0, currency?: string): string {
  // Short forms are for the base currency from 1,000 up: 399,600 is rounded to 400 thousands and
  // reads "TSh 400K".
  if (currencyCode(currency) !== BASE_CURRENCY || amount < 1000) return formatMoney(amount, currency);
  return amount < 1_000_000
    ? `TSh ${formatNumber(Math.round(amount / 1000))}K`
    : `TSh ${(amount / 1_000_000).toFixed(1)}M`;
}

export const numberOf = (invoice: PortalInvoice) => invoice.invoiceNumber || invoice.referenceNumber || 'Invoice';
export const dueDayOf = (invoice: PortalInvoice) => calendarDay(invoice.dueAt ?? invoice.dueDate);
export const issueDayOf = (invoice: PortalInvoice) => calendarDay(invoice.issuedAt ?? invoice.issueDate);
/**
 * Negative once the day has passed, 0 today.
 */
export const daysUntil = (day: string) => daysBetween(today(), day);

export function balanceOf({
  balanceAmount,
  outstandingAmount,
  totalAmount = 0,
  paidAmount = 0,
}: PortalInvoice): number {
  // `??` keeps a balance of 0 as an answer. The difference is used when both fields are missing,
  // and never falls below 0: a total of 500 with 600 paid gives 0.
  return balanceAmount ?? outstandingAmount ?? Math.max(0, totalAmount - paidAmount);
}

/** What is to be paid by the due date: of a sale in instalments, not the whole balance. */
export const dueAmountOf = (invoice: PortalInvoice) => invoice.dueAmount ?? balanceOf(invoice);

/**
 * Withheld money counts as paid but never arrived as cash: 100,000 paid with 5,000 withheld gives
 * 95,000.
 */
export const cashPaidOn = ({ paidAmount = 0, withheldAmount = 0 }: PortalInvoice) => paidAmount - withheldAmount;

const isWithdrawn = ({ status = '' }: PortalInvoice) => ['voided', 'cancelled', 'draft'].includes(status.toLowerCase());
export const isPayable = (invoice: PortalInvoice) =>
  !isWithdrawn(invoice) && invoice.status?.toLowerCase() !== 'paid' && balanceOf(invoice) > 0;

/** Earliest due first. */
export function openInvoices(invoices: PortalInvoice[]): PortalInvoice[] {
  // The day is worked out once for each invoice, not at each comparison of the sort.
  const dated = invoices.filter(isPayable).map((invoice) => ({ invoice, day: dueDayOf(invoice) }));
  return dated.sort((first, second) => inOrder(first.day, second.day)).map(({ invoice }) => invoice);
}

/** One text for each currency, since the reply has no rates to add them with. */
export function totalsOf<Row extends { currencyCode?: string }>(
  rows: Row[],
  amountOf: (row: Row) => number | undefined,
): string[] {
  // Two rows in shillings and one in dollars give two texts.
  const byCurrency = Map.groupBy(rows, (row) => currencyCode(row.currencyCode));
  // An empty list still gives one text, a zero, so a card is not left blank.
  return rows.length > 0
    ? Array.from(byCurrency, ([code, group]) => fmtTsh(sumBy(group, amountOf), code))
    : [fmtTsh(0)];
}

/**
 * Fills the gaps in a ledger row from its invoice, if that is among those loaded. The id falls
 * back to the invoice's own, so that the row has a key.
 */
function paymentFrom(reply: PaymentReply, invoices: PortalInvoice[]): PortalPayment {
  const { invoiceId = '' } = reply;
  const invoice = invoices.find((one) => one.invoiceId === invoiceId);
  return {
    ...reply,
    invoiceId,
    paymentId: reply.paymentId || reply.id || invoiceId,
    invoiceNumber: reply.invoiceNumber || (invoice ? numberOf(invoice) : reply.invoiceReference),
    amount: reply.amount ?? reply.totalAmount,
    paymentMethod: reply.provider || reply.paymentMethod || reply.gateway,
  };
}

/** The ledger's rows, and one for each invoice that has been paid without any. Newest first. */
export function paymentHistory(invoices: PortalInvoice[], ledger: PaymentReply[]): PortalPayment[] {
  // One ledger row is enough to keep an invoice from being added again below, which would count
  // its money twice.
  const listed = new Set(ledger.map(({ invoiceId }) => invoiceId));
  const unlisted = invoices
    .filter((invoice) => cashPaidOn(invoice) > 0 && !isWithdrawn(invoice) && !listed.has(invoice.invoiceId))
    .map((invoice) => ({
      paymentId: invoice.invoiceId,
      invoiceId: invoice.invoiceId,
      invoiceNumber: numberOf(invoice),
      amount: cashPaidOn(invoice),
      currencyCode: invoice.currencyCode,
      paymentMethod: invoice.paymentMethod ?? 'bank_transfer',
      paidAt: invoice.paidAt ?? invoice.paidDate ?? invoice.updatedAt,
    }));
  const payments = ledger.map((reply) => paymentFrom(reply, invoices));
  return [...payments, ...unlisted].sort((first, second) => inOrder(second.paidAt, first.paidAt));
}

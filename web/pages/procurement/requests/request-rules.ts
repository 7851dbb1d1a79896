/*
 * Derives what the request screens show and allow from a request or its orders, without keeping
 * state. Both the list and the review rely on these rules, so a change here reaches the two of
 * them.
 */
import type { OrderGroup, OrderRequest, RequestLine } from '#contract/procurement/order-request.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';

/** 2/5: the lines of which nothing is left to order, over all lines. */
export function coverage(lines: readonly Pick<RequestLine, 'quantityOpen' | 'quantityRequested'>[]): string {
  // A line with nothing requested counts only in the total. Open 0 of 4, 3 of 3 and 0 of 0 gives
  // 1/3.
  return `${lines.filter((line) => line.quantityOpen <= 0 && line.quantityRequested > 0).length}/${lines.length}`;
}

export function urgency({ priority }: OrderRequest): BadgeLook | false {
  return priority === 'urgent' && { tone: 'danger', label: lang('Urgent', 'Haraka') };
}

/**
 * A partly ordered request stays open so that the rest can go to another supplier.
 */
export function isOpenToOrder({ status }: OrderRequest): boolean {
  return status === 'submitted' || status === 'partially_ordered';
}

function paymentSummary({
  paymentStatus,
  totalAmount,
  amountPaid,
  balance = totalAmount,
  currencyCode,
}: OrderGroup): string {
  // Without a balance the full total counts as remaining.
  const [total, paid, left] = [totalAmount, amountPaid, balance].map((amount) => formatMoney(amount, currencyCode));
  if (paymentStatus === 'paid') return lang(`Paid in full · ${total}`, `Imelipwa yote · ${total}`);
  if (paymentStatus === 'partially_paid') {
    return lang(`Partial · paid ${paid} · remaining ${left}`, `Sehemu · imelipwa ${paid} · imebaki ${left}`);
  }
  return lang(`Unpaid · ${left} remaining`, `Haijalipwa · imebaki ${left}`);
}

/** How far an order made from the request is paid, and the bills booked for it. */
export function orMoney(group: OrderGroup): string {
  // An order with a total of zero or none shows no money text, and its bills are left out too.
  if (!group.totalAmount) return '';
  // A bill without a number is shown by its id, and one with neither is skipped.
  const bills = group.bills.map((bill) => bill.accountingBillNumber || bill.accountingBillId).filter(Boolean);
  return paymentSummary(group) + (bills.length > 0 ? ` · PI ${bills.join(', ')}` : '');
}

import { shownStatus } from '#contract/accounting/document-status.ts';
import { receivedAmount } from '#contract/accounting/held-money.ts';
import { packageParts } from '#contract/accounting/package-parts.ts';
import type { ServedDocument, ServedLine } from '#contract/accounting/served-document.ts';
import { isMoneyOnly } from '#contract/accounting/sold-lines.ts';
import type { Account } from '#contract/ledger/account.ts';
import { getDocumentPrimaryCategory } from '#features/financial-data/cost-category.ts';
import { restate } from '#features/financial-data/restate.ts';

interface ReportLine {
  /** Empty when the line has no name. */
  name: string;
  qty: number;
  total: number;
  /** Before tax. */
  net: number;
  cost: number;
}

/** The first line of a description is the item's name; the rest is detail. */
const firstLine = (text: string | undefined) => text?.split('\n')[0]?.trim() ?? '';

/** A package counts as the items in it. */
function expandLine(line: ServedLine): ReportLine[] {
  if (line.packageComponents?.length) {
    return packageParts(line).map(({ part, quantity, net, total }) => ({
      name: firstLine(part.itemName || part.description || line.description),
      qty: quantity,
      total,
      net,
      cost: (part.costPrice ?? part.standardCost ?? 0) * quantity,
    }));
  }
  const { quantity = 1, unitPrice = 0, costPrice = 0 } = line;
  const net = line.lineSubtotal ?? quantity * unitPrice;
  const total = line.lineTotal ?? net;
  return [
    { name: firstLine(line.description || line.itemName), qty: quantity, total, net, cost: costPrice * quantity },
  ];
}

const CREDITS: (string | undefined)[] = ['credit_note', 'vendor_credit'];

/** A document as the reports read it, with every amount in shillings. A credit takes off what was sold or bought. */
export function reportDocument(reply: ServedDocument, chart: readonly Account[] = []) {
  const { status = 'draft', totalAmount = 0, paidAmount = 0, lines = [] } = reply;
  const isCredit = CREDITS.includes(reply.documentType);
  const sign = isCredit ? -1 : 1;
  const owed = status === 'paid' || isCredit ? 0 : (reply.outstandingAmount ?? totalAmount - paidAmount);
  return {
    ...reply,
    isCredit,
    status: shownStatus({ ...reply, status }),
    party: reply.customerName || reply.vendorName || '—',
    category: getDocumentPrimaryCategory(reply, chart),
    totalAmount: sign * restate(reply, totalAmount),
    taxAmount: sign * restate(reply, reply.taxAmount),
    // What a credit leaves is money held, and no second receipt.
    paidAmount: isCredit ? 0 : restate(reply, receivedAmount(reply)),
    outstandingAmount: restate(reply, owed),
    lines: lines.flatMap((line) =>
      expandLine(line).map((part) => ({
        name: part.name,
        qty: isCredit && isMoneyOnly(line) ? 0 : sign * part.qty,
        total: sign * restate(reply, part.total),
        net: sign * restate(reply, part.net),
        cost: sign * restate(reply, part.cost),
      })),
    ),
  };
}

export type ReportDocument = ReturnType<typeof reportDocument>;

/** `owing` are the sales with what customers have owed since earlier books. */
export type ReportDocuments = Record<'sales' | 'owing' | 'expenses' | 'bills', ReportDocument[]>;

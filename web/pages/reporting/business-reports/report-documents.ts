import { receivedAmount } from '#contract/accounting/held-money.ts';
import type { ServedDocument, ServedLine } from '#contract/accounting/served-document.ts';
import type { Account } from '#contract/ledger/account.ts';
import { getDocumentPrimaryCategory } from '#features/financial-data/cost-category.ts';
import { restate } from '#features/financial-data/restate.ts';

interface ReportLine {
  /** Empty when the line has no name. */
  name: string;
  qty: number;
  total: number;
  cost: number;
}

/** The first line of a description is the item's name; the rest is detail. */
const firstLine = (text: string | undefined) => text?.split('\n')[0]?.trim() ?? '';

/** A package counts as the items in it. */
function expandLine(line: ServedLine): ReportLine[] {
  if (line.packageComponents?.length) {
    return line.packageComponents.map(({ quantity = 0, ...component }) => ({
      name: firstLine(component.itemName || component.description || line.description),
      qty: quantity,
      total: component.lineTotal ?? component.lineSubtotal ?? 0,
      cost: (component.costPrice ?? component.standardCost ?? 0) * quantity,
    }));
  }
  const { quantity = 1, unitPrice = 0, costPrice = 0 } = line;
  const total = line.lineTotal ?? line.lineSubtotal ?? quantity * unitPrice;
  return [{ name: firstLine(line.description || line.itemName), qty: quantity, total, cost: costPrice * quantity }];
}

/** A document as the reports read it, with every amount in shillings. */
export function reportDocument(reply: ServedDocument, chart: readonly Account[] = []) {
  const { status = 'draft', totalAmount = 0, paidAmount = 0, lines = [] } = reply;
  return {
    ...reply,
    status,
    party: reply.customerName || reply.vendorName || '—',
    category: getDocumentPrimaryCategory(reply, chart),
    totalAmount: restate(reply, totalAmount),
    taxAmount: restate(reply, reply.taxAmount),
    paidAmount: restate(reply, receivedAmount(reply)),
    outstandingAmount: status === 'paid' ? 0 : restate(reply, reply.outstandingAmount ?? totalAmount - paidAmount),
    lines: lines
      .flatMap(expandLine)
      .map((line) => ({ ...line, total: restate(reply, line.total), cost: restate(reply, line.cost) })),
  };
}

export type ReportDocument = ReturnType<typeof reportDocument>;

export type ReportDocuments = Record<'sales' | 'expenses' | 'bills', ReportDocument[]>;

import { isInForce } from '#contract/accounting/document-status.ts';
import { documentTotals, type PricedLine } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument, DocumentLine } from '#contract/accounting/document.ts';
import { restatedFor } from '#contract/accounting/held-money.ts';
import { NEGLIGIBLE_AMOUNT, roundMoney, sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';

type SoldLine = PricedLine & Pick<DocumentLine, 'itemName' | 'productId'>;

const worthOf = (line: PricedLine) => line.quantity * line.unitPrice * (1 + line.taxRate);

const isSameItem = (one: SoldLine, other: SoldLine) =>
  one.taxRate === other.taxRate &&
  (one.productId || other.productId ? one.productId === other.productId : one.itemName === other.itemName);

/** Lowers the prices of these lines alike by what was credited, VAT and all. Answers what they could not bear. */
function lowerPrices(lines: SoldLine[], credited: number): number {
  const worth = sumBy(lines, worthOf);
  const part = worth > 0 ? Math.min(credited / worth, 1) : 0;
  for (const line of lines) line.unitPrice *= 1 - part;
  return credited - worth * part;
}

/** Goods that came back leave their line, and any other credit makes the lines cheaper, those that it names first. */
function takeBack(lines: SoldLine[], returned: SoldLine): void {
  const same = lines.filter((line) => isSameItem(line, returned));
  let { quantity } = returned;
  for (const line of same) {
    if (Math.abs(line.unitPrice - returned.unitPrice) > NEGLIGIBLE_AMOUNT) continue;
    const back = Math.min(line.quantity, quantity);
    line.quantity = roundMoney(line.quantity - back);
    quantity -= back;
  }
  const atItsRate = lines.filter(({ taxRate }) => taxRate === returned.taxRate);
  let credited = worthOf({ ...returned, quantity });
  for (const bearers of [same, atItsRate, lines]) {
    if (credited > 0) credited = lowerPrices(bearers, credited);
  }
}

/** What is left of an invoice after its credit notes, in its own currency. */
export function soldPart(context: TenantContext, invoice: AccountingDocument) {
  const { lines, totalAmount, taxAmount, creditedAmount } = invoice;
  if (!creditedAmount) return { lines, totalAmount, taxAmount };
  const notes = documents
    .list(context, { linkedDocumentId: invoice.invoiceId })
    .filter((linked) => linked.documentType === 'credit_note' && isInForce(linked));
  const left: SoldLine[] = lines.map((line) => ({ ...line }));
  for (const note of notes)
    for (const line of note.lines) takeBack(left, { ...line, unitPrice: restatedFor(invoice, line.unitPrice, note) });
  const sold = left.filter((line) => worthOf(line) > NEGLIGIBLE_AMOUNT);
  return {
    lines: sold,
    totalAmount: roundMoney(totalAmount - creditedAmount),
    taxAmount: documentTotals(sold).taxAmount,
  };
}

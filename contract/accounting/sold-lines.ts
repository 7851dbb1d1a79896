import { NEGLIGIBLE_AMOUNT, roundMoney, sumBy } from '../money.ts';
import type { PricedLine } from './document-totals.ts';
import type { AccountingDocument, DocumentLine, LineInput } from './document.ts';
import { restatedFor } from './held-money.ts';

type SoldLine = PricedLine & Pick<DocumentLine, 'itemName' | 'productId'>;
type InCurrency = Pick<AccountingDocument, 'currencyCode' | 'exchangeRate'>;

const worthOf = (line: PricedLine) => line.quantity * line.unitPrice * (1 + line.taxRate);

const isSameItem = (one: SoldLine, other: SoldLine) =>
  one.taxRate === other.taxRate &&
  // A credit that leaves the goods with the customer names them only.
  (one.productId && other.productId ? one.productId === other.productId : one.itemName === other.itemName);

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

/**
 * A credited line whose goods stay with the customer, as when a claim was refused or a price was too high. It keeps the
 * item's code, by which it is no typed line either.
 */
export function withoutGoods<Line extends LineInput>({ productId: _item, costPrice: _cost, ...line }: Line) {
  const packageComponents = line.packageComponents?.map(({ costPrice: _own, standardCost: _usual, ...part }) => part);
  return { ...line, ...(packageComponents && { packageComponents }) };
}

/** Whether a credited line is such a one: it takes back money, and none of what was sold. */
export const isMoneyOnly = ({ productId, sku }: Pick<LineInput, 'productId' | 'sku'>) => !productId && !!sku;

/** What its credits have left of a document's lines, in its own currency. */
export function soldLines<Line extends SoldLine>(
  document: InCurrency & { lines: readonly Line[] },
  credits: readonly (InCurrency & { lines: readonly SoldLine[] })[],
): Line[] {
  const left = document.lines.map((line) => ({ ...line }));
  for (const credit of credits) {
    for (const line of credit.lines)
      takeBack(left, { ...line, unitPrice: restatedFor(document, line.unitPrice, credit) });
  }
  return left.filter((line) => worthOf(line) > NEGLIGIBLE_AMOUNT);
}

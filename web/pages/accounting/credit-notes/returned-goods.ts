import type { LineInput } from '#contract/accounting/document.ts';
import { withoutGoods } from '#contract/accounting/sold-lines.ts';
import { NEGLIGIBLE_AMOUNT } from '#contract/money.ts';
import { catalogue, knownItem } from '#features/item-catalogue/catalogue.ts';
import { linesFromRows } from '#features/line-sheet/sheet-lines.ts';
import type { DocumentValues } from '../documents/document-values.ts';

type Credit = Pick<DocumentValues, 'rows' | 'creditedLines' | 'restocks'>;

/** A line whose goods stayed with the customer names its item by the code alone. */
const itemOf = ({ productId, sku }: LineInput) =>
  productId ? knownItem(productId) : catalogue.data?.find((item) => sku && item.sku === sku);

export const hasGoods = ({ rows }: Credit) =>
  linesFromRows(rows).some((line) => (line.productId || line.sku) && (itemOf(line) ?? line).itemType !== 'service');

const isCheaper = (line: LineInput, sold: readonly LineInput[]) =>
  sold.length > 0 && sold.every(({ unitPrice }) => line.unitPrice < unitPrice - NEGLIGIBLE_AMOUNT);

/** Unless somebody says otherwise, goods come back with their whole price. A lower one is a price that was corrected. */
export function putsGoodsBack({ rows, creditedLines, restocks }: Credit): boolean {
  const soldAs = ({ productId }: LineInput) =>
    creditedLines.filter((sold) => productId && sold.productId === productId);
  return restocks ?? !linesFromRows(rows).some((line) => isCheaper(line, soldAs(line)));
}

/** The lines as they are saved. */
export function creditedGoods(values: Credit): LineInput[] {
  const isReturn = putsGoodsBack(values);
  return linesFromRows(values.rows).map((line) => {
    const item = itemOf(line);
    if (!isReturn) return { ...withoutGoods(line), sku: line.sku || item?.sku };
    return item ? { ...line, productId: item.itemId } : line;
  });
}

import type { AccountingDocument, LineInput, PackageComponent } from '#contract/accounting/document.ts';
import { currencyCode } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { items } from '#server/stock/items.ts';

function contentsOf(context: TenantContext, itemId: string, currency: string): PackageComponent[] | undefined {
  const { itemType, packageComponents = [] } = items.find(context, itemId) ?? {};
  if (itemType !== 'package') return undefined;
  const parts = packageComponents.flatMap(({ itemId: id, quantity }) => {
    const item = items.find(context, id);
    return item ? [{ item, quantity }] : [];
  });
  // Prices only tell how the parts share what the package is sold for, so they must be in one money.
  const isPriced = parts.every(({ item }) => currencyCode(item.currencyCode) === currency);
  return parts.map(({ item, quantity }) => {
    const unitPrice = isPriced ? (item.sellingPrice ?? 0) : 0;
    return { itemId: item.itemId, itemName: item.name, quantity, unitPrice, lineSubtotal: quantity * unitPrice };
  });
}

/**
 * A sold package keeps what it holds that day, so that its return brings the same goods back. The invoice editor sends
 * that with the line; the web shop, an import and other writers don't. `earlier` are the lines as they stood and those of the
 * invoice that is credited: what these say of the package holds.
 */
export function withPackageContents<Line extends LineInput>(
  context: TenantContext,
  line: Line,
  { documentType, currencyCode: currency }: Pick<AccountingDocument, 'documentType' | 'currencyCode'>,
  earlier: readonly LineInput[],
): Line {
  const isSale = documentType === 'invoice' || documentType === 'credit_note';
  if (!isSale || !line.productId || line.packageComponents?.length) return line;
  const known = earlier.find(({ productId }) => productId === line.productId);
  const packageComponents = known ? known.packageComponents : contentsOf(context, line.productId, currency);
  return packageComponents ? { ...line, packageComponents } : line;
}

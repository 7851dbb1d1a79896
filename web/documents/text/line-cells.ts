import type { PrintLine } from '#contract/documents/document-data.ts';
import { BASE_CURRENCY, currencyCode, roundMoney } from '#contract/money.ts';
import { formatDecimal } from '#core/money.ts';
import { formatCurrency } from './print-formats.ts';

const ITEM_IMAGE_PATH = '/inventory/item-images/';
const RASTER_DATA_ADDRESS = /^data:image\/(?:png|jpe?g|webp|gif)[;,]/i;

export interface PicturedItem {
  itemId?: string;
  productId?: string;
  imageUrl?: string | null;
  images?: string[];
  thumbnailUrl?: string | null;
}

export interface PictureSources {
  /** The page's origin first, then the API's: the only hosts a line picture may come from. */
  origins: string[];
  catalogue: readonly PicturedItem[];
}

export function hasLineDiscount(line: PrintLine): boolean {
  return (line.lineDiscountRate ?? 0) > 0 || (line.lineDiscountAmount ?? 0) > 0;
}

export function formatLineDiscount(line: PrintLine, currencyCode?: string): string {
  const rate = line.lineDiscountRate ?? 0;
  const amount = line.lineDiscountAmount ?? 0;
  if (rate > 0) return `${Number((rate <= 1 ? rate * 100 : rate).toFixed(2))}%`;
  return amount > 0 ? `-${formatCurrency(amount, currencyCode)}` : '-';
}

export function formatLineTax(line: PrintLine): string {
  return line.taxRateText || (line.taxRate ? `${line.taxRate}%` : '-');
}

/** To the cent where whole shillings would not multiply: 7 at 31,999.50 make 223,997, and 7 at 32,000 would not. */
export function formatUnitPrice(
  { quantity, unitPrice, unitPriceText }: Pick<PrintLine, 'quantity' | 'unitPrice' | 'unitPriceText'>,
  currency?: string,
): string {
  const [count, price] = [quantity || 1, roundMoney(unitPrice ?? 0)];
  const multiplies = Math.round(count * Math.round(price)) === Math.round(count * price);
  if (currencyCode(currency) === BASE_CURRENCY && !multiplies) return `TSh ${formatDecimal(price)}`;
  return unitPriceText || formatCurrency(unitPrice, currency);
}

/** A line's total holds its tax, which a reader without a tax column cannot see. */
function beforeTax(line: PrintLine): number {
  const { quantity, unitPrice, taxRate, total } = line;
  if (!taxRate) return total ?? 0;
  // The unit price of a discounted line is the one before its discount.
  const isPriced = unitPrice != null && !hasLineDiscount(line);
  return isPriced ? (quantity || 1) * unitPrice : (total ?? 0) / (1 + taxRate / 100);
}

/**
 * The amounts as they are printed, which add up to the printed total, or to the subtotal when no tax column
 * shows. Each takes on the rounding of those above it: 10.4, 10.4 and 10.4 print as 10, 11 and 10.
 */
export function printedAmounts(lines: readonly PrintLine[], hasTaxColumn: boolean, currency?: string): number[] {
  const printed = currencyCode(currency) === BASE_CURRENCY ? Math.round : roundMoney;
  let sum = 0;
  return lines.map((line) => {
    const above = printed(roundMoney(sum));
    sum += hasTaxColumn ? (line.total ?? 0) : beforeTax(line);
    return roundMoney(printed(roundMoney(sum)) - above);
  });
}

function cataloguePicture({ productId }: PrintLine, catalogue: readonly PicturedItem[]): string {
  if (!productId) return '';
  const item = catalogue.find((entry) => entry.itemId === productId || entry.productId === productId);
  return item?.imageUrl || item?.images?.[0] || item?.thumbnailUrl || '';
}

export function printLineImageSrc(line: PrintLine, { origins, catalogue }: PictureSources): string {
  const address = (line.imageUrl || line.image || cataloguePicture(line, catalogue)).trim();
  if (address.includes('..')) return '';
  if (RASTER_DATA_ADDRESS.test(address)) return address;

  const source = /^\/(?!api\/|[/\\])/.test(address) ? `/api${address}` : address;
  const url = URL.parse(source, origins[0]);
  // `origin` is "null" under the desktop's own scheme, so it is spelled out.
  const isOurs = url !== null && origins.includes(`${url.protocol}//${url.host}`);
  return isOurs && url.pathname.includes(ITEM_IMAGE_PATH) ? source : '';
}

import {
  discountedPrice,
  documentTotals,
  type DocumentTotals,
  type PricedLine,
  toFraction,
  toPercent,
} from '#contract/accounting/document-totals.ts';
import type { DocumentLine, LineInput } from '#contract/accounting/document.ts';
import { withoutGoods } from '#contract/accounting/sold-lines.ts';
import { roundMoney } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { normalizeLineDescription, splitLineDescription } from '#documents/text/line-description.ts';
import { itemPicture, knownItem, resolveDocumentLineUnit } from '#features/item-catalogue/catalogue.ts';
import { blankRow, isBlankRow, isItemRow, type ItemRow, type SheetRow } from './sheet-row.ts';

/** At most the price of the whole line. */
function fixedDiscountOf({ fixedDiscount = 0, quantity, price }: ItemRow): number {
  return Math.min(fixedDiscount, (quantity ?? 0) * (price ?? 0));
}

export function discountPercentOf(row: ItemRow): number | null {
  const fixed = fixedDiscountOf(row);
  return fixed > 0 ? roundMoney((fixed / ((row.quantity ?? 0) * (row.price ?? 0))) * 100) : row.discountPercent;
}

function pricedLine(row: ItemRow): PricedLine {
  const { quantity, price, discountPercent, taxRate } = row;
  const fixed = fixedDiscountOf(row);
  const unitPrice =
    fixed > 0 ? (price ?? 0) - fixed / (quantity ?? 1) : discountedPrice(price ?? 0, discountPercent ?? 0);
  return { quantity: quantity ?? 0, unitPrice, taxRate };
}

/** After the discount and before tax. */
export function rowAmount(row: ItemRow): number {
  const { quantity, unitPrice } = pricedLine(row);
  return quantity * unitPrice;
}

export function sheetTotals(rows: readonly SheetRow[]): DocumentTotals {
  return documentTotals(rows.filter(isItemRow).map(pricedLine));
}

/** By row key: each subtotal row sums the items above it, back to the last header or subtotal. */
export function sectionSubtotals(rows: readonly SheetRow[]): Map<number, number> {
  const subtotals = new Map<number, number>();
  let running = 0;
  for (const row of rows) {
    if (row.kind === 'subtotal') subtotals.set(row.key, running);
    running = row.kind === 'item' ? running + rowAmount(row) : 0;
  }
  return subtotals;
}

export interface RowProblems {
  name?: string;
  quantity?: string;
  price?: string;
}

/** What keeps a row from being saved as it is shown. */
export function rowProblems(row: ItemRow): RowProblems {
  if (isBlankRow(row)) return {};
  const problems: RowProblems = {};
  if (row.name.trim() === '') problems.name = lang('Name this item.', 'Andika jina la bidhaa hii.');
  if (!row.quantity || row.quantity < 0)
    problems.quantity = lang('Enter a quantity above 0.', 'Weka idadi zaidi ya 0.');
  if (row.price === null) problems.price = lang('Enter a price.', 'Weka bei.');
  return problems;
}

/** For a form's `validate`. The problems of single rows are shown on those rows. */
export function sheetProblem(rows: readonly SheetRow[]): string | undefined {
  const isEmpty = rows.filter(isItemRow).every(isBlankRow);
  return isEmpty ? lang('Add at least one line item.', 'Ongeza angalau bidhaa moja.') : undefined;
}

function composeDescription(row: ItemRow): string {
  const name = row.name.trim();
  const detail = normalizeLineDescription(row.detail);
  return detail === '' || detail === name ? name : `${name}\n${detail}`;
}

export function lineFromRow(row: ItemRow): LineInput {
  const unitOfMeasure = resolveDocumentLineUnit(row.facts) || undefined;
  const imageUrl = row.facts.imageUrl || itemPicture(knownItem(row.facts.productId)) || undefined;
  const line = { ...row.facts, unitOfMeasure, imageUrl, description: composeDescription(row), ...pricedLine(row) };
  const percent = Math.min(discountPercentOf(row) ?? 0, 100);
  if (percent <= 0) return line;
  const lineDiscountRate = Number(toFraction(percent).toFixed(4));
  const fixedDiscount = fixedDiscountOf(row) || undefined;
  return { ...line, listPrice: row.facts.listPrice ?? row.price ?? 0, lineDiscountRate, fixedDiscount };
}

export function linesFromRows(rows: readonly SheetRow[]): LineInput[] {
  return rows.filter(isItemRow).flatMap((row) => (isBlankRow(row) ? [] : [lineFromRow(row)]));
}

/** The lines that another state of a sheet has and the one on screen lacks: "Cement: 5 × 18,000". */
function otherLines(other: readonly SheetRow[], onScreen: readonly SheetRow[]): string {
  const textsOf = (rows: readonly SheetRow[]) =>
    linesFromRows(rows).map(
      ({ description, quantity, unitPrice }) =>
        `${splitLineDescription(description).title}: ${quantity} × ${unitPrice.toLocaleString('en-US')}`,
    );
  const shown = textsOf(onScreen);
  return textsOf(other)
    .filter((text) => !shown.includes(text))
    .join(', ');
}

/** Without what the goods cost: the books say that anew after each purchase, and nobody has typed it. */
const typedLines = (rows: readonly SheetRow[]) =>
  linesFromRows(rows).map((line) => ({ ...withoutGoods(line), productId: line.productId }));

/** For `editedRecord`: a colleague's changed line, price or rate is one change of the document, and of its total. */
export const pricesTogether = {
  together: ['rows', 'currencyCode', 'exchangeRate', 'hasOwnRate'],
  compared: { rows: typedLines },
  inWords: { rows: otherLines },
  total: ({ rows, currencyCode }: { rows: readonly SheetRow[]; currencyCode: string }) => [
    sheetTotals(rows).totalAmount,
    currencyCode,
  ],
} as const;

/**
 * The price and discount that give the stored charge again. `listPrice` alone will not do:
 * on a catalogue line it is the catalogue's price, also when another was typed over it.
 */
function typedPrice({ unitPrice, listPrice, lineDiscountRate }: LineInput): Partial<ItemRow> {
  if (!lineDiscountRate) return { price: unitPrice };
  const discountPercent = toPercent(lineDiscountRate);
  const price = [listPrice, roundMoney(unitPrice / (1 - lineDiscountRate))].find(
    (candidate) => candidate !== undefined && discountedPrice(candidate, discountPercent) === unitPrice,
  );
  return price === undefined ? { price: unitPrice } : { price, discountPercent };
}

/** What a stored line keeps beside what the sheet shows. A server's own fields, such as its totals, are not sent back. */
function factsOf({ productId, packageId, packageName, packageBasePrice, packageComponents, ...line }: LineInput) {
  const { costPrice, trackingMode, itemType, unitOfMeasure, unit, imageUrl, accountCode } = line;
  const { sku, note, category, weight, dimensions, sourceRecordId, includedTaxRate } = line;
  const ofPackage = { packageId, packageName, packageBasePrice, packageComponents };
  const ofItem = { productId, costPrice, trackingMode, itemType, sku, imageUrl };
  return {
    ...ofItem,
    ...ofPackage,
    unitOfMeasure,
    unit,
    accountCode,
    includedTaxRate,
    sourceRecordId,
    note,
    category,
    weight,
    dimensions,
  };
}

export function rowFromLine(line: LineInput & Partial<DocumentLine>): ItemRow {
  const { description, quantity, taxRate, listPrice } = line;
  const facts = factsOf(line);
  const { title, body } = splitLineDescription(description);
  return blankRow({
    name: title,
    detail: body.join('\n'),
    quantity: quantity || 1,
    taxRate,
    facts: line.productId ? { ...facts, listPrice } : facts,
    ...typedPrice(line),
  });
}

/** For the document that holds the lines. One made from a part of them, as a credit note is, takes that part's share. */
export function ownRowsFromLines(lines: readonly LineInput[] = []): SheetRow[] {
  if (lines.length === 0) return rowsFromLines();
  return lines.map((line) => {
    const { fixedDiscount, quantity, unitPrice } = line;
    const row = rowFromLine(line);
    if (!fixedDiscount) return row;
    return { ...row, price: roundMoney(unitPrice + fixedDiscount / quantity), discountPercent: null, fixedDiscount };
  });
}

export function rowsFromLines(lines: readonly LineInput[] = []): SheetRow[] {
  return lines.length > 0 ? lines.map(rowFromLine) : [blankRow()];
}

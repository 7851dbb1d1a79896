/*
 * Turns the raw cells of an items sheet into items to send, and into a message for a row that
 * cannot be read. rowsToItems takes the first row as headers and gives itemFrom a way to look up a
 * cell's text by column key. The readers for numbers, expiry and location throw a RowFault at text
 * they cannot accept. The loop catches it, notes it with the row number and goes on, so one bad
 * row does not stop the others.
 */
import { dayFromParts } from '#contract/calendar-day.ts';
import type { NewItem } from '#contract/inventory/item.ts';
import type { SheetCell } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { toDate, toNumber } from '#widgets/data-import/cell-values.ts';
import { sanitizeItemCategory } from '../catalog/categories.ts';
import { locationsNamed, type StockLocation } from '../locations/location-rules.ts';
import { columnIndex, IMPORT_COLUMNS, type ImportKey } from './import-columns.ts';

export interface ImportItem extends NewItem {
  /** Its row in the sheet, which the server gives back with a problem. */
  row: number;
}

/**
 * Holds the first fault of its row, since reading stops there; a second bad cell shows up once the
 * first is mended.
 */
export interface RowProblem {
  row: number;
  problem: string;
}

export interface ParsedImport {
  items: ImportItem[];
  errors: RowProblem[];
}

/** Ends the reading of one row. */
class RowFault extends Error {}

/** Empty for a blank cell, null for no date. A bare number is a misplaced price, never a serial day. */
export function parseImportExpiry(text: string): string | null {
  if (!text) return '';
  const yearFirst = /^(\d{4})-(\d{1,2})-(\d{1,2})(?:[T ].*)?$/.exec(text)?.slice(1);
  // Reversing the groups brings both forms to year, month, day: "3/4/2026" gives 2026, 4, 3, the
  // third of April. Without a match the three parts are 0.
  const dayFirst = /^(\d{1,2})[/.-](\d{1,2})[/.-](\d{4})$/.exec(text)?.slice(1).toReversed();
  const [year = 0, month = 0, day = 0] = (yearFirst ?? dayFirst ?? []).map(Number);
  return dayFromParts(year, month, day);
}

/** A blank cell counts as 0. */
function numberIn(text: string, key: ImportKey): number {
  // The test is for undefined, so that a real 0 passes and just unreadable text becomes a fault.
  const number = text ? toNumber(text) : 0;
  if (number !== undefined) return number;
  const { label } = IMPORT_COLUMNS[key];
  throw new RowFault(lang(`${label} is not a number`, `${label} si namba`));
}

function expiryIn(text: string): string {
  const day = parseImportExpiry(text);
  if (day !== null) return day;
  throw new RowFault(
    lang(
      'ExpiryDate is not a real date — write YYYY-MM-DD or DD/MM/YYYY',
      'ExpiryDate si tarehe halisi — andika YYYY-MM-DD au DD/MM/YYYY',
    ),
  );
}

/** Without the list, a name cannot be checked; sent as it is, it would be taken for an id. */
function locationIn(text: string, locations: readonly StockLocation[] | undefined): string {
  // A blank stays blank, which itemFrom turns into no warehouse. With the list at hand, even text
  // that looks like an id goes through the search below.
  if (!text || (!locations && /^(wh|branch)-/.test(text))) return text;
  if (!locations) {
    throw new RowFault(
      lang(
        `Could not check Location "${text}" against your shops just now — reload the page and import again.`,
        `Imeshindwa kuhakiki eneo "${text}" na maduka yako kwa sasa — pakia ukurasa upya kisha uingize tena.`,
      ),
    );
  }
  const matches = locationsNamed(locations, text);
  if (matches.length > 1) {
    const labels = matches.map(({ label }) => `"${label}"`).join(lang(' or ', ' au '));
    throw new RowFault(
      lang(
        `Location "${text}" could mean more than one place — write ${labels} (see the Locations sheet).`,
        `Eneo "${text}" linaweza kumaanisha zaidi ya sehemu moja — andika ${labels} (angalia laha ya Locations).`,
      ),
    );
  }
  if (matches[0]) return matches[0].id;
  throw new RowFault(
    lang(
      `Location "${text}" is not one of your shops or warehouses — copy one from the Locations sheet of the template.`,
      `Eneo "${text}" si duka wala ghala lako — nakili moja kutoka laha ya Locations ya kiolezo.`,
    ),
  );
}

function itemFrom(cell: (key: ImportKey) => string, locations: readonly StockLocation[] | undefined): NewItem {
  if (!cell('name')) throw new RowFault(lang('Name is required', 'Jina linahitajika'));
  const number = (key: ImportKey) => numberIn(cell(key), key);
  // The start of the word decides, in capitals or not: "Non-stock" and "Huduma" both make a
  // service. trackingMode is read when itemType is blank, so an itemType of "Goods" wins over a
  // trackingMode of "service".
  const isService = /^(service|huduma|non)/i.test(cell('itemType') || cell('trackingMode'));
  const expiryDate = expiryIn(cell('expiryDate'));
  return {
    name: cell('name'),
    sku: cell('sku'),
    category: sanitizeItemCategory(cell('category')),
    itemType: isService ? 'service' : 'goods',
    trackingMode: isService ? 'service' : 'stocked',
    unitOfMeasure: cell('unitOfMeasure') || 'pcs',
    sellingPrice: number('sellingPrice'),
    standardCost: number('standardCost'),
    quantity: number('quantity'),
    reorderLevel: number('reorderLevel'),
    barcode: cell('barcode'),
    brand: cell('brand'),
    warehouseId: locationIn(cell('warehouseId'), locations) || undefined,
    ...(expiryDate && { tracksExpiry: true, expiryDate }),
  };
}

/**
 * A missing cell gives empty text, while a numeric 0 becomes "0" and is kept.
 */
const textOf = (cell: SheetCell | undefined) =>
  cell instanceof Date ? (toDate(cell) ?? String(cell)) : String(cell ?? '').trim();

/** Each row after the headers becomes one item or one problem. */
export function rowsToItems(
  [headers = [], ...rows]: SheetCell[][],
  locations: readonly StockLocation[] | undefined,
): ParsedImport {
  // Remembers the column found for a key, so that the headers need not be searched again for later
  // rows.
  const places: Partial<Record<ImportKey, number>> = {};
  const parsed: ParsedImport = { items: [], errors: [] };
  for (const [index, cells] of rows.entries()) {
    // Sheet rows count from 1 and the first holds the headers, so index 0 is row 2.
    const row = index + 2;
    try {
      parsed.items.push({
        row,
        ...itemFrom((key) => textOf(cells[(places[key] ??= columnIndex(headers, key))]), locations),
      });
    } catch (fault) {
      // A RowFault belongs to the row; another error is a failure of the program and must not pass
      // for a bad cell.
      if (!(fault instanceof RowFault)) throw fault;
      parsed.errors.push({ row, problem: fault.message });
    }
  }
  return parsed;
}

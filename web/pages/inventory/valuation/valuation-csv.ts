/*
 * Turns stock balances into a CSV file and saves it under a name made of the shown place and
 * today's date. Costs and values come from the same functions as the printed report, so both use
 * the same figures.
 */
import { today } from '#contract/calendar-day.ts';
import { CSV_MEDIA_TYPE, writeCsv } from '#contract/files/csv.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { currencyCode } from '#contract/money.ts';
import { saveFile } from '#core/files/save-file.ts';
import { stemOnPaper } from '#features/branch-select.tsx';
import { shownPlace } from '../catalog/inventory-data.ts';
import { placeOnPaper } from '../locations/stock-locations.ts';
import { balanceCost, balanceValue } from './valuation-page.tsx';

const CSV_HEADER = 'Item,SKU,Qty on Hand,Unit,Currency,Avg Cost (TZS),Total Value (TZS)';

export function exportValuationCSV(balances: readonly StockBalance[]) {
  // The order must match the header. The currency is the row's own, while the last two columns are
  // in shillings.
  const rows = balances.map((row) => [
    row.itemName,
    row.sku,
    row.quantityOnHand,
    row.unitOfMeasure,
    currencyCode(row.currencyCode),
    balanceCost(row),
    balanceValue(row),
  ]);
  const stem = stemOnPaper('valuation', placeOnPaper(shownPlace.peek()));
  // An empty body is dropped, so that no line break trails the header.
  const text = [CSV_HEADER, writeCsv(rows, 'quoted')].filter(Boolean).join('\n');
  return saveFile(new Blob([text], { type: CSV_MEDIA_TYPE }), `${stem}-${today()}.csv`);
}

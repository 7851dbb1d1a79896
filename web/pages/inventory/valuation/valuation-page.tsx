/*
 * Works out the value and unit cost of a stock balance in shillings, and prints a valuation report
 * from them. The two calculations are exported so that the table on screen and the CSV file use
 * the same figures. The report is rendered to a string and written as a complete document into a
 * window of its own, which is then printed.
 */
import { renderToString } from 'preact-render-to-string';
import { today } from '#contract/calendar-day.ts';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { companyName } from '#core/session/session-store.ts';
import { formatMonth } from '#core/time/dates.ts';
import { PlainTable } from '#documents/layouts/plain-table.tsx';
import { openPrintableWindow, writePage } from '#documents/output/document-window.ts';
import { WORDS } from '#ui/common-words.ts';
import { shownPlace } from '../catalog/inventory-data.ts';
import { invTzs } from '../catalog/item-money.ts';
import { locationName, placeOnPaper } from '../locations/stock-locations.ts';
import styles from './valuation-page.css?inline';

export const balanceValue = (row: StockBalance) => roundMoney(invTzs(row.inventoryValue, row));
/**
 * Derived from the rounded value, so that cost times quantity gives that value again: 4 held at
 * 1,000 cost 250 each. With nothing or less than nothing on hand the division would be
 * meaningless, so the recorded average is used.
 */
export const balanceCost = (row: StockBalance) =>
  row.quantityOnHand > 0 ? balanceValue(row) / row.quantityOnHand : invTzs(row.averageUnitCost, row);

const shillings = (amount: number) => `TSh ${formatQuantity(amount)}`;

function ValuationPage({ balances }: { balances: readonly StockBalance[] }) {
  const headers = [
    WORDS.item(),
    'SKU',
    lang('Qty on Hand', 'Idadi Iliyopo'),
    lang('Avg Cost', 'Gharama ya Wastani'),
    lang('Total Value', 'Thamani'),
  ];
  const cellsOf = (row: StockBalance) => [
    // An item has a row for each place that holds it.
    dotted(row.itemName || '—', locationName(row)),
    row.sku || '—',
    formatQuantity(row.quantityOnHand),
    shillings(balanceCost(row)),
    shillings(balanceValue(row)),
  ];
  return (
    <body>
      <h1>
        {(companyName() || lang('My Company', 'Kampuni Yangu')) +
          lang(' - Inventory Valuation', ' - Uthamini wa Stoki')}
      </h1>
      <p>{dotted(`${Number(today().slice(8))} ${formatMonth(today())}`, placeOnPaper(shownPlace.peek()))}</p>
      <PlainTable headers={headers} rows={balances.map(cellsOf)}>
        <tr class="total">
          <td colSpan={4}>{lang('TOTAL INVENTORY VALUE', 'JUMLA YA THAMANI YA STOKI')}</td>
          <td>{shillings(sumBy(balances, balanceValue))}</td>
        </tr>
      </PlainTable>
    </body>
  );
}

/**
 * The window must be open before the page can be written, and the page written before it is
 * printed. The styles go inline, so the document needs no stylesheet from elsewhere. Rendering
 * escapes the names of items and places, which therefore cannot break the markup.
 */
export function printValuationReport(balances: readonly StockBalance[]): void {
  const target = openPrintableWindow();
  const head = `<meta charset="utf-8"><title>${lang('Valuation Report', 'Ripoti ya Uthamini')}</title><style>${styles}</style>`;
  writePage(
    target,
    `<!doctype html><html><head>${head}</head>${renderToString(<ValuationPage balances={balances} />)}</html>`,
  );
  target.focus();
  target.print();
}

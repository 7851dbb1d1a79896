/*
 * Shows the stock on hand with its average cost and value, one row for each item and place, and
 * offers the same balances as a CSV file or a printed report. Everything comes from the shared
 * catalogue, and the cost and value functions are those of the report, so the three agree on how
 * an amount is worked out. Until the balances are loaded, both actions are disabled.
 */
import { Download, Printer } from 'lucide-preact';
import type { StockBalance } from '#contract/inventory/stock.ts';
import { lang } from '#core/language.ts';
import { formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, numberColumn, textColumn, type Column } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { BranchFilter, hasPlaceChoice, isPlaceChosen } from '../catalog/branch-filter.tsx';
import { catalog, codeLabel } from '../catalog/inventory-data.ts';
import { locationName } from '../locations/stock-locations.ts';
import { exportValuationCSV } from './valuation-csv.ts';
import { balanceCost, balanceValue, printValuationReport } from './valuation-page.tsx';

/**
 * Quantity and value are totalled, but the average cost is not, since a sum of unit costs means
 * nothing.
 */
function columns(): Column<StockBalance>[] {
  return [
    textColumn<StockBalance>(WORDS.item(), (row) => row.itemName, { strong: true, detail: locationName }),
    textColumn(codeLabel(), (row) => row.sku, { nowrap: true }),
    {
      ...numberColumn(lang('Qty on Hand', 'Idadi Iliyopo'), (row: StockBalance) => row.quantityOnHand, { total: true }),
      // Replaces the cell of the number column to add the unit, while the plain number stays the
      // value that is totalled.
      cell: (row) => `${formatQuantity(row.quantityOnHand)} ${row.unitOfMeasure ?? ''}`,
    },
    amountColumn(lang('Avg Cost', 'Gharama ya Wastani'), balanceCost),
    amountColumn(lang('Total Value', 'Thamani'), balanceValue, { total: true }),
  ];
}

export function View() {
  // Undefined until the catalogue is loaded. An empty list still counts as loaded, so it can be
  // exported or printed.
  const balances = catalog.data?.balances;
  return (
    <Screen
      title={lang('Valuation', 'Uthamini')}
      description={lang(
        'Stock on hand at its moving-average cost, in shillings.',
        'Stoki iliyopo kwa gharama ya wastani, kwa shilingi.',
      )}
      moreActions={[
        {
          label: lang('Export CSV', 'Hamisha CSV'),
          icon: Download,
          disabled: !balances,
          // The check repeats what `disabled` ensures, because the type still allows undefined
          // here.
          run: () => balances && exportValuationCSV(balances),
        },
        {
          label: WORDS.print(),
          icon: Printer,
          disabled: !balances,
          run: () => balances && printValuationReport(balances),
        },
      ]}
    >
      <RecordList
        id="valuationTable"
        source={partOf(catalog, (loaded) => loaded.balances)}
        rowKey={(row) => `${row.itemId}:${row.warehouseId ?? row.branchId}`}
        columns={columns()}
        controls={hasPlaceChoice() && <BranchFilter />}
        isNarrowed={isPlaceChosen()}
        totalLabel={lang('TOTAL', 'JUMLA')}
        empty={lang(
          'No valuation data. Add products and record stock movements first.',
          'Hakuna data ya uthamini. Ongeza bidhaa na urekodi stoki kwanza.',
        )}
      />
    </Screen>
  );
}

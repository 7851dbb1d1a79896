import { useMemo } from 'preact/hooks';
import { documentFrom } from '#contract/accounting/served-document.ts';
import type { Period } from '#contract/ledger/report-period.ts';
import { platformRates } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { activeSection, showSection } from '#core/page-navigation.ts';
import { mapResult } from '#core/requests/request.ts';
import { ReportCenter } from '#documents/report-center.tsx';
import type { Report, ReportDefinition } from '#documents/reports/report.ts';
import { branchOnPaper } from '#features/branch-select.tsx';
import { stockLocations } from '#features/stock-locations/stock-locations.ts';
import { catalog, inventoryData, shownPlace } from '../catalog/inventory-data.ts';
import type { StockItem } from '../catalog/stock-item.ts';
import { placeOnPaper } from '../locations/stock-locations.ts';
import { fetchMovements } from '../stock/movement-data.ts';
import { closingDay, dailyClosingReport, purchasingReport, transferReport, type LedgerView } from './ledger-reports.ts';
import { positionKpis, reorderReport, stockCapitalReport, stockStatusReport } from './position-reports.ts';
import { INV_REPORTS, reportSectionId, type ReportKey } from './report-list.ts';
import { supplierCreditReport } from './supplier-credit-report.ts';

/** The locations are awaited for their names alone: without them a report shows ids. */
async function readItems() {
  const [items] = await Promise.all([catalog.load(), stockLocations.load()]);
  return mapResult(items, ({ stocked }) => stocked);
}

function fromItems<Built>(build: (items: readonly StockItem[]) => Built) {
  return async () => mapResult(await readItems(), build);
}

type Part = Parameters<typeof fetchMovements>[0];

function fromLedger(
  build: (view: LedgerView) => Report,
  partOf: (range: Period | null) => Part,
): ReportDefinition['build'] {
  return async (range) => {
    const [items, ledger] = await Promise.all([readItems(), fetchMovements(partOf(range))]);
    if (!items.ok) return items;
    return mapResult(ledger, (rows) => build({ items: items.data, ledger: rows, place: shownPlace.peek(), range }));
  };
}

async function buildSupplierCredit() {
  const query = { documentType: 'bill', summed: 'settled', includeLines: 0 } as const;
  const bills = await inventoryData.rows('GET /accounting/invoices', 'invoices?', { query });
  return mapResult(bills, (rows) => supplierCreditReport(rows.map(documentFrom)));
}

const during = (range: Period | null) => ({ periodStart: range?.start, periodEnd: range?.end });

const BUILDERS: Record<ReportKey, ReportDefinition['build']> = {
  'stock-status': fromItems(stockStatusReport),
  'daily-closing': fromLedger(dailyClosingReport, (range) => ({ periodStart: closingDay(range) })),
  'stock-purchases': fromLedger(purchasingReport, during),
  'supplier-credit': buildSupplierCredit,
  'stock-capital': fromItems(stockCapitalReport),
  reorder: fromItems(reorderReport),
  transfers: fromLedger(transferReport, (range) => ({ ...during(range), type: 'transfer_' })),
};

/** Movements are those of every branch, and bills those of the chosen one. The rest follows the products' own filter. */
function placeOf(key: ReportKey): string {
  if (key === 'stock-purchases' || key === 'transfers') return branchOnPaper('');
  return key === 'supplier-credit' ? branchOnPaper() : placeOnPaper(shownPlace.value);
}

const hubKpis = fromItems((items) => Object.values(positionKpis(items)));

export function View() {
  const title = lang('Stock Reports', 'Ripoti za Stoki');
  const revision = useMemo(Symbol, [catalog.data, platformRates.value]);
  return (
    <ReportCenter
      idPrefix="invRc"
      moduleLabel={title}
      filePrefix="StockReports"
      managementTitle={lang('Inventory — Stock Management Report', 'Stoki — Ripoti ya Usimamizi wa Stoki')}
      defs={INV_REPORTS.map(({ key, name, desc, icon, isUndated }) => ({
        key,
        isUndated,
        place: placeOf(key),
        label: name(),
        desc: desc(),
        icon,
        build: BUILDERS[key],
      }))}
      hub={{ title, kpis: hubKpis }}
      reportKey={INV_REPORTS.find(({ key }) => reportSectionId(key) === activeSection.value)?.key}
      revision={revision}
      onHub={() => showSection('reports')}
      onOpen={(key) => showSection(reportSectionId(key))}
    />
  );
}

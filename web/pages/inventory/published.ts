/*
 * Gathers the inventory section's actions under one set of names, mostly as thin calls to the
 * modules that do the work. The exports load the catalogue first and do nothing if that fails,
 * while printing uses what is already there.
 */
import { rateFor } from '#core/exchange-rates.ts';
import { runPageAction, showSection } from '#core/page-navigation.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { catalog, expiryAlerts, lowStockAlerts } from './catalog/inventory-data.ts';
import { openProduct } from './products/product-search.ts';
import { exportItemsCSV as exportRegister } from './products/stock-register.ts';
import { INV_REPORTS, reportSectionId } from './reports/report-list.ts';
import { movements } from './stock/movement-data.ts';
import { exportValuationCSV as exportBalances } from './valuation/valuation-csv.ts';
import { printValuationReport as printBalances } from './valuation/valuation-page.tsx';

export { openAdjustStockModal } from './stock/adjust-stock-dialog.tsx';

export const _invReportDefs = INV_REPORTS;

export const switchTab = showSection;
export const openInvReport = (key: string) => showSection(reportSectionId(key));
export const showInvReportsHub = () => showSection('reports');
export const openNewItemModal = () => runPageAction('add-product');
export const openImportItemsModal = () => runPageAction('openImportItemsModal');
/**
 * Takes an item id, unlike the function of the same name in the item dialog, which takes a row.
 * Packages open in their own dialog.
 */
export const openItemDetail = openProduct;
/**
 * Any truthy `isError` makes it an error, not only `true`.
 */
export const showInvToast = (message: string, isError?: unknown) => toast(message, isError ? 'error' : 'success');
export const invRate = (currency: string) => rateFor(currency, 1);

export const loadItems = () => catalog.reload();
/**
 * `current` is read at each call, so the reload goes to whatever it holds then.
 */
export const loadMovements = () => movements.current.reload();
/**
 * Both reloads start together.
 */
export const loadAlerts = () => Promise.all([lowStockAlerts.reload(), expiryAlerts.reload()]);

export async function exportItemsCSV(): Promise<void> {
  const result = await catalog.load();
  if (result.ok) await exportRegister(result.data.all);
}

export async function exportValuationCSV(): Promise<void> {
  const result = await catalog.load();
  if (result.ok) await exportBalances(result.data.balances);
}

/** Prints what is loaded, since a window opened after a request would be refused. */
export function printValuationReport(): void {
  // With no catalogue loaded, it prints an empty list.
  printBalances(catalog.data?.balances ?? []);
}

/*
 * Holds what the catalog screens share: the list itself, the rules for naming, pricing and
 * previewing an item, the table columns and the sync action. Wording is produced inside functions,
 * so lang() runs when a screen asks for it and not once at module load.
 */
import { RefreshCw } from 'lucide-preact';
import type { CatalogItem } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { act } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';

/**
 * One list object at module level, used by both the sync and the publish screen.
 */
export const catalog = connector.list('GET /whmcs-connector/catalog', 'items');

/**
 * Any source type other than client_service reads as product catalog, including a missing one.
 */
export const sourceOf = ({ sourceType }: CatalogItem) =>
  sourceType === 'client_service'
    ? lang('Client service', 'Huduma ya mteja')
    : lang('Product catalog', 'Katalogi ya bidhaa');
/**
 * Takes the first non-zero amount: recurring 0 with a setup fee of 5000 gives 5000, and neither
 * gives 0.
 */
export const priceOf = (item: CatalogItem) => item.recurringAmount || item.setupFee || 0;
export const notPublished = () => lang('Not published', 'Haijachapishwa');
export const emptyCatalog = () =>
  lang('No catalog items yet. Sync the catalog first.', 'Bado hakuna bidhaa. Sawazisha katalogi kwanza.');

/**
 * Joins the name and the first line of the description: "Basic" with "10 GB disk\nEmail" gives
 * "Basic — 10 GB disk". A blank description gives the name alone, and one equal to the name apart
 * from case is not repeated.
 */
export function invoiceLinePreview({ name = '', description = '' }: CatalogItem): string {
  const [firstLine = ''] = description.trim().split(/\r?\n/);
  if (!firstLine) return name;
  return name && name.toLowerCase() !== description.trim().toLowerCase() ? `${name} — ${firstLine}` : firstLine;
}

export const catalogColumns = (): Column<CatalogItem>[] => [
  textColumn(WORDS.name(), (item) => item.name, { strong: true, detail: (item) => item.groupName }),
  textColumn(lang('Source', 'Chanzo'), sourceOf),
  amountColumn(WORDS.price(), priceOf, { currency: (item) => item.currencyCode }),
  badgeColumn(lang('Inventory', 'Stoki'), (item) =>
    item.inventoryItemId ? { label: lang('Published', 'Imechapishwa'), tone: 'success' } : { label: notPublished() },
  ),
];

/**
 * Counts that the reply leaves out are reported as 0.
 */
export function syncCatalog() {
  return act({
    key: 'sync',
    request: () => connector.call('POST /whmcs-connector/sync'),
    done: ({ productsFetched = 0, servicesFetched = 0 }) =>
      lang(
        `WHMCS sync completed. Products: ${productsFetched}, services: ${servicesFetched}.`,
        `Usawazishaji umekamilika. Bidhaa: ${productsFetched}, huduma: ${servicesFetched}.`,
      ),
    failed: lang('WHMCS sync failed', 'Imeshindwa kusawazisha na WHMCS'),
  });
}

export const syncAction = () => ({
  label: lang('Sync catalog', 'Sawazisha katalogi'),
  icon: RefreshCw,
  run: syncCatalog,
});

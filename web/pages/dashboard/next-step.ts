/*
 * Chooses the one suggestion for a company without sales: add an item, or record the first sale
 * once an item exists. It looks at the dashboard's invoices first and at the items after that, and
 * answers undefined while either is unknown, so that no advice appears which the next reply would
 * take back.
 */
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { seesWholeCompany } from '#core/session/whole-company.ts';
import { hasModule } from '#features/financial-data/module-lists.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import { dataOf } from '#ui/feedback/loaded.tsx';
import type { NextStep } from '#ui/feedback/next-step.tsx';
import { dashboardSources } from './dashboard-sources.ts';

/** Asked only while nothing has been sold. */
const hasItems = createResource(async (): Promise<Result<boolean>> => {
  // Without the inventory module there is no item to add, so true leads on to the sales step
  // without a request.
  if (!hasModule('inventory')) return succeed(true);
  // One row is enough to tell an empty list from a filled one.
  const listed = await companyData.rows('GET /inventory/items', 'items?', { query: { limit: 1 } });
  return mapResult(listed, (items) => items.length > 0);
});

/** What a company that has sold nothing does first. */
export function nextStep(): NextStep | undefined {
  const sales = dataOf(dashboardSources().invoices);
  // Invoices not yet loaded give undefined, which also differs from 0 and ends here. Returning
  // before hasItems is read keeps its request for companies without sales.
  if (sales?.length !== 0 || !seesWholeCompany() || !hasModule('accounting')) return undefined;
  // False is a real answer, so only undefined means not known yet.
  if (hasItems.data === undefined) return undefined;
  return hasItems.data
    ? {
        text: lang(
          'Record your first sale to see your figures here.',
          'Rekodi mauzo yako ya kwanza uone takwimu zako hapa.',
        ),
        label: lang('New sales receipt', 'Risiti mpya ya mauzo'),
        run: () => askAndGoTo(moduleLink('accounting', { action: 'openNewSalesReceiptModal' })),
      }
    : {
        text: lang('Add the first thing that you sell.', 'Ongeza bidhaa ya kwanza unayouza.'),
        label: lang('New item', 'Bidhaa mpya'),
        run: () => askAndGoTo(moduleLink('inventory', { action: 'add-product' })),
      };
}

/*
 * Lets the page search find sales of the past month in the current branch scope and open one in
 * its drawer. The list is a resource shared by all searches and renewed at the start of each.
 * Opening a result may first move the report's scope to the day of that sale, because the drawer
 * relies on the report.
 */
import { addMonths, calendarDay, today } from '#contract/calendar-day.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { inBranch } from '#features/branch-select.tsx';
import type { SearchRecord } from '#shell/page-declaration.ts';
import { searchList } from '#shell/search/search-list.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { dashboard, scope, scopeBranchId } from './report/pos-data.ts';
import { customerOf, receiptOf } from './sales/sale-labels.ts';

/** A receipt that a customer brings back is seldom older than a month. */
const recentSales = createResource(async () => {
  const { query, headers } = inBranch(scopeBranchId());
  const period = { from: addMonths(today(), -1), to: today() };
  return mapResult(
    await companyData.call('GET /pos/report', { query: { ...query, ...period }, headers }),
    ({ sales }) => sales,
  );
});

export function searchRecords(query: string): Promise<SearchRecord[]> {
  recentSales.renew(MINUTE_MS);
  // Where a sale has no source reference, its receipt text is the reference number itself, and the
  // set drops the repeat.
  return searchList(query, {
    list: recentSales,
    badge: () => lang('Sale', 'Mauzo'),
    texts: (sale) => [...new Set([receiptOf(sale), sale.referenceNumber, customerOf(sale)])],
    async open(sale) {
      const code = await forDialog(import('./sales/sale-drawer.tsx'));
      // Without the drawer's code, the report's scope is left as it was.
      if (!code) return;
      // One day serves as both start and end, so the report narrows to that day and keeps the rest
      // of its scope.
      const day = calendarDay(sale.createdAt || sale.issueDate);
      const isShown = dashboard.peek().data?.sales.some(({ invoiceId }) => invoiceId === sale.invoiceId);
      // The drawer takes the seller and the later payments from the report.
      if (!isShown) scope.value = { ...scope.peek(), type: 'custom', start: day, end: day };
      void code.openSaleDrawer(sale);
    },
  });
}

/*
 * Declares the dashboard as a module page with a single section, its early reads and the create
 * actions that lead into accounting and inventory. The actions are built by one helper, which ties
 * each of them to the module that it opens, so a company without that module is not offered the
 * form. The view, the published part and the phone figures are dynamic imports, fetched when the
 * shell calls their loaders.
 */
import { FilePlus, PackagePlus, Receipt, ReceiptText, UserPlus, type LucideIcon } from 'lucide-preact';
import { isCashierInBooks } from '#contract/auth/role-access.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { actor } from '#core/session/session-store.ts';
import { hasModule } from '#features/financial-data/module-lists.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import type { Label, PageAction } from '#shell/page-declaration.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';

/** Leads to a create form of another module. */
function formOf(module: ModuleKey, action: string, icon: LucideIcon, label: Label): PageAction {
  // Both closures work at the time of the call, so the module check and the address are not fixed
  // when the page is declared.
  return {
    label,
    icon,
    visible: () => hasModule(module),
    // The action's name travels in the link, and the form belongs to the page that it leads to. A
    // name changed here must still be known there.
    run: () => askAndGoTo(pageAddress(moduleLink(module, { action }))),
  };
}

startModulePage({
  module: 'dashboard',
  // Kept as a function, so that the import starts when it is called and not while the page is
  // being declared.
  published: () => import('#features/financial-data/published.tsx'),
  sections: [
    {
      id: 'overview',
      label: WORDS.dashboard,
      view: () => import('./overview.tsx'),
      // A browser sends six at a time. The small replies come back first, and let the cards' own requests go.
      firstReads: [
        '/accounting/customers?tenantId=:tenant&branchId=:branch',
        '/accounting/reports/balance-sheet?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:year-12-31T23:59:59.999Z&branchId=:branch',
        '/accounting/reports/profit-loss?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:year-12-31T23:59:59.999Z&branchId=:branch',
        '/accounting/reports/cash-flow?tenantId=:tenant&branchId=:branch',
        '/accounting/payments?tenantId=:tenant&direction=in&periodStart=:halfYearAgo&summed=month&branchId=:branch',
        '/accounting/invoices?tenantId=:tenant&limit=500&includeLines=0&documentType=invoice&branchId=:branch',
        '/reporting/executive-dashboard?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:todayT23:59:59.999Z&branchId=:branch',
      ],
    },
  ],
  actions: {
    newInvoice: formOf('accounting', 'openNewInvoiceModal', FilePlus, () => WORDS.invoice()),
    newSalesReceipt: formOf('accounting', 'openNewSalesReceiptModal', ReceiptText, () =>
      lang('Sales receipt', 'Risiti ya mauzo'),
    ),
    newExpense: {
      ...formOf('accounting', 'openNewExpenseModal', Receipt, () => lang('Expense', 'Matumizi')),
      // Must stand after the spread, or the plain module check from formOf would win. A cashier in
      // the books gets false here even where accounting is on.
      visible: () => hasModule('accounting') && !isCashierInBooks(actor.value),
    },
    newCustomer: formOf('accounting', 'openNewCustomerModal', UserPlus, () => WORDS.customer()),
    newItem: formOf('inventory', 'add-product', PackagePlus, () => WORDS.item()),
  },
  phoneHome: { load: () => import('./home-figures.ts'), tiles: 'apps' },
  // Every figure is a resource, and resources follow a switch of branch by themselves.
  reloadData: () => undefined,
});

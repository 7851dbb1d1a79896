import { FilePlus, PackagePlus, Receipt, UserPlus, type LucideIcon } from 'lucide-preact';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { hasModule } from '#features/financial-data/module-lists.ts';
import type { Label, PageAction } from '#shell/page-declaration.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';

/** Leads to a create form of another module. */
function formOf(module: ModuleKey, action: string, icon: LucideIcon, label: Label): PageAction {
  return {
    label,
    icon,
    visible: () => hasModule(module),
    run: () => location.assign(pageAddress(moduleLink(module, { action }))),
  };
}

startModulePage({
  module: 'dashboard',
  published: () => import('#features/financial-data/published.tsx'),
  sections: [{ id: 'overview', label: WORDS.dashboard, view: () => import('./overview.tsx') }],
  actions: {
    newInvoice: formOf('accounting', 'openNewInvoiceModal', FilePlus, () => WORDS.invoice()),
    newExpense: formOf('accounting', 'openNewExpenseModal', Receipt, () => lang('Expense', 'Matumizi')),
    newCustomer: formOf('accounting', 'openNewCustomerModal', UserPlus, () => WORDS.customer()),
    newItem: formOf('inventory', 'add-product', PackagePlus, () => WORDS.item()),
  },
  phoneHome: { load: () => import('./home-figures.ts'), tiles: 'apps' },
  // Every figure is a resource, and resources follow a switch of branch by themselves.
  reloadData: () => undefined,
});

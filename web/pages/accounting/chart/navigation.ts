/*
 * Registers the chart of accounts as a section and "Add Account" as an action. Both load their
 * code through a dynamic import when run, so this module stays light. `firstReads` names the
 * section's requests, with placeholders for the tenant and the years: accounts, trial balance, and
 * two reports for this year and last.
 */
import { ListTree } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'coa',
      label: () => lang('Chart of Accounts', 'Orodha ya Akaunti'),
      icon: ListTree,
      view: () => import('./chart-of-accounts.tsx'),
      firstReads: [
        '/accounting/accounts?tenantId=:tenant',
        '/accounting/trial-balance?tenantId=:tenant',
        '/accounting/reports/profit-loss?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:year-12-31T23:59:59.999Z',
        '/accounting/reports/balance-sheet?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:year-12-31T23:59:59.999Z',
        '/accounting/reports/profit-loss?tenantId=:tenant&periodStart=:lastYear-01-01T00:00:00.000Z&periodEnd=:lastYear-12-31T23:59:59.999Z',
        '/accounting/reports/balance-sheet?tenantId=:tenant&periodStart=:lastYear-01-01T00:00:00.000Z&periodEnd=:lastYear-12-31T23:59:59.999Z',
      ],
    },
  ],
  actions: {
    openNewAccountModal: {
      label: () => lang('Add Account', 'Ongeza Akaunti'),
      icon: ListTree,
      // Called without a wish, so the dialog leaves the type open to choice.
      run: async () => (await import('./account-dialog.tsx')).openNewAccountModal(),
      linkable: true,
    },
  },
};

import { Wallet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { AccountingNavigation } from '../frame/join-navigation.ts';

export const navigation: AccountingNavigation = {
  sections: [
    {
      id: 'expenses',
      label: () => lang('Expenses', 'Matumizi'),
      icon: Wallet,
      view: () => import('./expense-list.tsx'),
      createAction: 'openNewExpenseModal',
    },
  ],
  actions: {
    openNewExpenseModal: {
      label: () => lang('New Expense', 'Matumizi Mapya'),
      icon: Wallet,
      run: async () => (await import('./expense-editor.tsx')).openNewExpenseModal(),
      linkable: true,
    },
  },
};

/*
 * Registers the expenses section and the action that opens a new expense, loading the code of each
 * only when it is used.
 */
import { Wallet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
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
      // Called without an expense, so the editor opens empty.
      run: async () => (await import('./expense-editor.tsx')).openNewExpenseModal(),
      linkable: true,
    },
  },
};

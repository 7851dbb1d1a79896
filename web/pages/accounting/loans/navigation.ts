/*
 * Declares the loans section and its action for a new loan, both loading their code on demand. The
 * key openNewLoan is also named by createAction and the register's main action, so all three must
 * match.
 */
import { Landmark } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'loans',
      label: () => lang('Loans', 'Mikopo'),
      icon: Landmark,
      view: () => import('./loan-register.tsx'),
      createAction: 'openNewLoan',
    },
  ],
  actions: {
    openNewLoan: {
      label: () => lang('New Loan', 'Mkopo Mpya'),
      icon: Landmark,
      run: async () => (await import('./loan-dialog.tsx')).openNewLoan(),
      linkable: true,
    },
  },
};

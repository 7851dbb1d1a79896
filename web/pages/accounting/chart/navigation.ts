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
    },
  ],
  actions: {
    openNewAccountModal: {
      label: () => lang('Add Account', 'Ongeza Akaunti'),
      icon: ListTree,
      run: async () => (await import('./account-dialog.tsx')).openNewAccountModal(),
      linkable: true,
    },
  },
};

import { HandCoins } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'loans',
      label: () => lang('Loans', 'Mikopo'),
      icon: HandCoins,
      view: () => import('./loan-list.tsx'),
      isMainList: true,
      firstReads: ['/mf/loans?tenantId=:tenant', '/mf/applications?tenantId=:tenant&status=approved'],
    },
  ],
  recordOpeners: { loan: async (id) => (await import('./loan-detail.tsx')).viewLoan(id) },
};

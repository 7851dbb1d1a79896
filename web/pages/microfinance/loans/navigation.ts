/*
 * Registers the loans section and how a loan is opened by its id.
 */
import { HandCoins } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'loans',
      label: () => lang('Loans', 'Mikopo'),
      icon: HandCoins,
      // The list and the detail dialog are imported inside functions, so their code is requested
      // only when one is opened.
      view: () => import('./loan-list.tsx'),
      isMainList: true,
      firstReads: ['/mf/loans?tenantId=:tenant', '/mf/applications?tenantId=:tenant&status=approved'],
    },
  ],
  recordOpeners: { loan: async (id) => (await forDialog(import('./loan-detail.tsx')))?.viewLoan(id) },
};

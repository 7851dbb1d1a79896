/*
 * Registers the contract selling section and the action that starts a new contract. Labels are
 * functions, so they are worded when read, and the screens are imported on demand.
 */
import { Handshake } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'contract-sales',
      label: () => lang('Contract Selling', 'Mauzo kwa Mkataba'),
      icon: Handshake,
      view: () => import('./contract-selling.tsx'),
      createAction: 'openNewContractSale',
      keywords: ['instalment', 'hire purchase', 'marejesho'],
    },
  ],
  actions: {
    openNewContractSale: {
      label: () => lang('New contract sale', 'Mauzo mapya kwa mkataba'),
      icon: Handshake,
      // The section is shown before the dialog is imported, so the dialog opens over the contracts
      // rather than over whatever page the action was started from.
      async run() {
        showSection('contract-sales');
        return (await import('./new-contract/new-contract-dialog.tsx')).openNew();
      },
      linkable: true,
    },
  },
};

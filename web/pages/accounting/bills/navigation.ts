/*
 * Tells the shell about the bills section and its two actions, with each screen or dialog imported
 * on demand. The section also names the request its list starts with, whose query must stay the
 * same as the one the list sends for an early read to be of use.
 */
import { ReceiptText, Banknote } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'bills',
      label: () => lang('Bills', 'Bili'),
      icon: ReceiptText,
      view: () => import('./bill-list.tsx'),
      firstReads: ['/accounting/invoices?tenantId=:tenant&includeLines=0&limit=500&documentType=bill'],
      createAction: 'openNewBillModal',
    },
  ],
  actions: {
    openNewBillModal: {
      label: () => lang('New Bill', 'Bili Mpya'),
      icon: ReceiptText,
      run: async () => (await import('./bill-editor.tsx')).openNewBillModal(),
      linkable: true,
    },
    openNewPaymentMadeModal: {
      label: () => lang('Pay a Bill', 'Lipa Bili'),
      icon: Banknote,
      // The payment dialog belongs to the purchases folder, and is only offered from here.
      run: async () => (await import('../purchases/payment-made-dialog.ts')).openNewPaymentMadeModal(),
      linkable: true,
    },
  },
};

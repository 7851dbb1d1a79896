/*
 * Declares the sales receipts section and its create action, importing the list and the editor
 * only when they are called for.
 */
import { ReceiptText } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

/**
 * The section's createAction must match a key under actions, and the list's main button asks for
 * the same key, so a rename has to reach all three.
 */
export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'sales-receipts',
      label: () => lang('Sales Receipts', 'Risiti za Mauzo'),
      icon: ReceiptText,
      view: () => import('./sales-receipt-list.tsx'),
      firstReads: ['/accounting/invoices?tenantId=:tenant&includeLines=0&limit=500&documentType=invoice'],
      createAction: 'openNewSalesReceiptModal',
    },
  ],
  actions: {
    openNewSalesReceiptModal: {
      label: () => lang('New Sales Receipt', 'Risiti Mpya ya Mauzo'),
      icon: ReceiptText,
      run: async () => (await import('./sales-receipt-editor.tsx')).openNewSalesReceiptModal(),
      linkable: true,
    },
  },
};

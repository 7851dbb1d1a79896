/*
 * Registers the invoice section and its actions with the shell. Labels are functions, so the
 * language is read when they are shown, and screens and dialogs sit behind dynamic imports that
 * start only when opened or run. The section names its create action by the key used under
 * actions, so the two must be renamed together.
 */
import { Banknote, FileText, HandCoins } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

/**
 * Shared by the receipt and payment actions. Being a function, it starts no import until one of
 * them runs.
 */
const payments = () => import('../payments/payment-dialog.tsx');

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'invoices',
      label: () => lang('Invoices', 'Ankara'),
      icon: FileText,
      view: () => import('./invoice-list.tsx'),
      isMainList: true,
      firstReads: [
        '/accounting/invoices?tenantId=:tenant&includeLines=0&limit=500&documentType=invoice',
        '/tenants/settings?tenantId=:tenant',
        '/accounting/exchange-rates/current',
      ],
      createAction: 'openNewInvoiceModal',
    },
  ],
  actions: {
    openNewInvoiceModal: {
      label: () => lang('New Invoice', 'Ankara Mpya'),
      icon: FileText,
      run: async () => (await import('./invoice-editor.tsx')).openNewInvoiceModal(),
      linkable: true,
    },
    openNewReceiptModal: {
      label: () => lang('Payment Received', 'Malipo Yaliyopokelewa'),
      icon: HandCoins,
      run: async () => (await payments()).openNewReceiptModal(),
      linkable: true,
    },
    openRecordPaymentModal: {
      label: () => lang('Record Payment', 'Rekodi Malipo'),
      icon: Banknote,
      run: async () => (await payments()).openRecordPaymentModal(),
      linkable: true,
    },
  },
  recordOpeners: { invoice: async (id) => (await forDialog(import('./invoice-detail.tsx')))?.viewInvoice(id) },
};

/*
 * Registers the recurring invoices section and the action that opens a new one, importing the list
 * and the editor on demand.
 */
import { Repeat } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'recurring-invoices',
      // A function, so the language is read when the label is asked for, not when this module
      // loads.
      label: () => lang('Recurring Invoices', 'Ankara za Kujirudia'),
      icon: Repeat,
      view: () => import('./recurring-invoice-list.tsx'),
      createAction: 'openNewRecurringInvoiceModal',
    },
  ],
  actions: {
    openNewRecurringInvoiceModal: {
      label: () => lang('New Recurring Invoice', 'Ankara Mpya ya Kujirudia'),
      icon: Repeat,
      run: async () => (await import('./recurring-invoice-editor.tsx')).openNewRecurringInvoiceModal(),
      linkable: true,
    },
  },
};

/*
 * Describes the customers section, its New Customer action and the opener of a customer's record
 * as plain data; the modules behind them are imported only when one of these functions is called.
 */
import { Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'customers',
      // Labels are functions, so the language is asked at each call.
      label: () => lang('Customers', 'Wateja'),
      icon: Users,
      view: () => import('./customer-list.tsx'),
      createAction: 'openNewCustomerModal',
    },
  ],
  actions: {
    openNewCustomerModal: {
      label: () => lang('New Customer', 'Mteja Mpya'),
      icon: Users,
      run: async () => (await import('./customer-dialog.tsx')).openNewCustomerModal(),
      linkable: true,
    },
  },
  recordOpeners: { customer: async (id) => (await forDialog(import('./customer-actions.ts')))?.viewCustomerById(id) },
};

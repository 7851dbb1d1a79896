/*
 * Registers the sales order list as a section and the creation of an order as an action, tied
 * together by the action's key.
 */
import { ClipboardList } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'sales-orders',
      label: () => lang('Sales Orders', 'Oda za Mauzo'),
      icon: ClipboardList,
      // Imported inside a function, so the list's code is fetched only when the view is asked for.
      view: () => import('./sales-order-list.tsx'),
      firstReads: ['/accounting/invoices?tenantId=:tenant&includeLines=0&limit=500&documentType=sales_order'],
      createAction: 'openNewSalesOrderModal',
    },
  ],
  actions: {
    openNewSalesOrderModal: {
      label: () => lang('New Sales Order', 'Oda Mpya ya Mauzo'),
      icon: ClipboardList,
      run: async () => (await import('./sales-order-editor.tsx')).openNewSalesOrderModal(),
      linkable: true,
    },
  },
};

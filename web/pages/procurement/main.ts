/*
 * Sets up the procurement page and starts it: its sections, the actions that create records, its
 * search and its home screen on a phone. Sections, the phone rail and the actions are tied
 * together by plain strings, so a renamed action key must be changed wherever it is used. Views
 * and search load on demand, which keeps them out of the first download. The wording for unsaved
 * changes is set before the page starts.
 */
import {
  ClipboardList,
  Factory,
  LayoutDashboard,
  PackageCheck,
  ReceiptText,
  ShoppingCart,
  Trash2,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { discardWording } from '#ui/overlay/unsaved-guard.ts';
import { openNewPOModal, openNewSupplierModal, openOrderRequest } from './frame/openers.ts';
import { canRemovePO } from './frame/rights.ts';

// A function and not a fixed object, so the texts are put together when the question is asked, in
// the language of that moment.
discardWording.value = () => ({
  title: lang('Unsaved Changes', 'Mabadiliko Hayajahifadhiwa'),
  message: lang('You have unsaved changes. Discard them?', 'Una mabadiliko ambayo hayajahifadhiwa. Yatupe?'),
  cancelText: lang('Keep Editing', 'Endelea Kuhariri'),
});

startModulePage({
  module: 'procurement',
  defaultSection: 'pos',
  sections: [
    {
      id: 'dashboard',
      // Labels are functions throughout for the same reason: a text computed here would be fixed
      // before the user could switch language.
      group: () => lang('Procurement', 'Manunuzi'),
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      view: () => import('./dashboard/dashboard.tsx'),
    },
    {
      id: 'requests',
      label: () => lang('Order Requests', 'Maombi ya Oda'),
      icon: ClipboardList,
      createAction: 'openOrderRequest',
      // A dynamic import, so the code of a section is fetched when its view is called for. The
      // module must export what the shell expects, as the invoice list does with its View.
      view: () => import('./requests/request-list.tsx'),
    },
    {
      id: 'pos',
      label: () => lang('Purchase Orders', 'Oda za Manunuzi'),
      icon: ShoppingCart,
      createAction: 'new-po',
      // This section is also the default one above and the home section on a phone, so its id is
      // used in three places.
      view: () => import('./orders/order-list.tsx'),
      isMainList: true,
      firstReads: ['/procurement/purchase-orders?tenantId=:tenant', '/accounting/vendors?tenantId=:tenant'],
    },
    {
      id: 'invoices',
      label: () => lang('Purchase Invoices', 'Ankara za Manunuzi'),
      icon: ReceiptText,
      // The reads named below are the ones this list is built from: bills, expenses, procurement's
      // invoices and the orders. If the list comes to need other data, the paths here should
      // follow.
      view: () => import('./invoices/invoice-list.tsx'),
      firstReads: [
        '/accounting/invoices?tenantId=:tenant&limit=500&documentType=bill',
        '/accounting/invoices?tenantId=:tenant&limit=500&documentType=expense',
        '/procurement/purchase-invoices?tenantId=:tenant',
        '/procurement/purchase-orders?tenantId=:tenant',
      ],
    },
    {
      id: 'grn',
      label: () => lang('Goods Received', 'Mapokezi ya Bidhaa'),
      icon: PackageCheck,
      view: () => import('./receiving/receipt-list.tsx'),
    },
    {
      id: 'vendors',
      label: () => lang('Suppliers', 'Wasambazaji'),
      icon: Factory,
      createAction: 'openNewSupplierModal',
      view: () => import('./suppliers/supplier-list.tsx'),
    },
    {
      id: 'trash',
      label: WORDS.trash,
      icon: Trash2,
      visible: canRemovePO,
      // The right to remove orders decides whether this section shows, and the same right is
      // needed before an order can be moved to the trash. It is passed as a function, so it is
      // checked when asked and not while this module loads.
      view: () => import('./orders/order-trash.tsx'),
    },
  ],
  actions: {
    'new-po': {
      label: () => lang('New Purchase Order', 'Oda Mpya ya Manunuzi'),
      icon: ShoppingCart,
      linkable: true,
      // Wrapped so that it runs without arguments. The function takes an order when one is to be
      // edited, and anything handed over by the caller would be taken for it.
      run: () => openNewPOModal(),
    },
    openOrderRequest: {
      label: () => lang('New Order Request', 'Ombi Jipya la Oda'),
      icon: ClipboardList,
      linkable: true,
      run: () => openOrderRequest(),
    },
    openNewSupplierModal: {
      label: () => lang('Add Supplier', 'Ongeza Msambazaji'),
      icon: Factory,
      linkable: true,
      run: openNewSupplierModal,
    },
  },
  // The search code is fetched with the first query; later ones reuse the loaded module.
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  phoneHome: {
    section: 'pos',
    // The rail below names keys of the actions above, with shorter labels of its own.
    load: () => import('./dashboard/home-figures.ts'),
    rail: [
      { action: 'new-po', label: () => lang('Order', 'Oda') },
      { action: 'openOrderRequest', label: () => lang('Request', 'Ombi') },
      { action: 'openNewSupplierModal', label: WORDS.supplier },
    ],
  },
  // Every list of the page is a resource, and those follow a switch of branch by themselves.
  reloadData: () => undefined,
});

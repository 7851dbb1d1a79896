/*
 * Adds purchase orders to the accounting navigation, with actions to write an order and to receive
 * goods. Screens and dialogs are imported only when opened, and labels are functions, so the
 * language is read when they are shown.
 */
import { ShoppingCart, PackageCheck } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'purchase-orders',
      label: () => lang('Purchase Orders', 'Oda za Manunuzi'),
      icon: ShoppingCart,
      view: () => import('./purchase-order-list.tsx'),
      createAction: 'openNewPurchaseOrderModal',
    },
  ],
  actions: {
    openNewPurchaseOrderModal: {
      label: () => lang('New Purchase Order', 'Oda Mpya ya Manunuzi'),
      icon: ShoppingCart,
      async run() {
        const { openOrderEditor } = await import('#features/purchase-orders/order-editor.tsx');
        return openOrderEditor({ id: 'newPurchaseOrderModal', allowsUnlistedSupplier: true });
      },
      linkable: true,
    },
    openNewGRNModal: {
      label: () => lang('Receive Goods', 'Pokea Bidhaa'),
      icon: PackageCheck,
      // No order is passed, so the form opens empty and the user picks one.
      run: async () => (await import('./goods-received-dialog.tsx')).openNewGRNModal(),
      linkable: true,
    },
  },
};

/*
 * Registers the suppliers section, its New Supplier action and the opener for a single vendor
 * record. Their code is imported inside functions, so this entry doesn't load it up front. The
 * action is reached by its key, so openNewVendorModal must match createAction here and the
 * supplier list's main button.
 */
import { Store } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'vendors',
      label: () => lang('Suppliers', 'Wasambazaji'),
      icon: Store,
      view: () => import('./supplier-list.tsx'),
      firstReads: ['/accounting/vendors?tenantId=:tenant'],
      createAction: 'openNewVendorModal',
    },
  ],
  actions: {
    openNewVendorModal: {
      label: () => lang('New Supplier', 'Msambazaji Mpya'),
      icon: Store,
      run: async () => (await import('./supplier-dialog.tsx')).openNewVendorModal(),
      linkable: true,
    },
  },
  recordOpeners: { vendor: async (id) => (await forDialog(import('./supplier-actions.ts')))?.viewVendorById(id) },
};

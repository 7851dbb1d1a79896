/*
 * Declares the delivery note and packing slip sections, and the actions that open their dialogs.
 * The page's main module loads this one eagerly, so screens and dialogs are imported inside
 * functions and fetched when first needed.
 */
import { PackageCheck, Truck } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

/**
 * The main module picks this export by its name. Each section's `createAction` has to match a key
 * under `actions`.
 */
export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'delivery-notes',
      // A function, because this object is built once on import, while the wording should be
      // chosen when it is shown.
      label: () => lang('Delivery Notes', 'Hati za Uwasilishaji'),
      icon: Truck,
      view: () => import('./delivery-note-list.tsx'),
      firstReads: ['/accounting/invoices?tenantId=:tenant&includeLines=0&limit=500&documentType=delivery_note'],
      createAction: 'openNewDeliveryNoteModal',
    },
    {
      id: 'packing-slips',
      label: () => lang('Packing Slips', 'Hati za Ufungashaji'),
      icon: PackageCheck,
      view: () => import('./packing-slip-list.tsx'),
      firstReads: ['/accounting/invoices?tenantId=:tenant&includeLines=0&limit=500&documentType=packing_slip'],
      createAction: 'openNewPackingSlipModal',
    },
  ],
  actions: {
    openNewDeliveryNoteModal: {
      label: () => lang('New Delivery Note', 'Hati Mpya ya Uwasilishaji'),
      icon: Truck,
      run: async () => (await import('./delivery-note-dialog.tsx')).openNewDeliveryNoteModal(),
      linkable: true,
    },
    openNewPackingSlipModal: {
      label: () => lang('New Packing Slip', 'Hati Mpya ya Ufungashaji'),
      icon: PackageCheck,
      run: async () => (await import('./packing-slip-dialog.tsx')).openNewPackingSlipModal(),
      linkable: true,
    },
  },
};

/*
 * Declares the shop page's actions, each with a label, an icon and a function that loads its
 * module when it runs. Dialogs and publishing code are therefore not fetched until someone uses
 * them. Screens take an action for their heading through buttonFor.
 */
import {
  ExternalLink,
  FilePlus,
  FolderPlus,
  PackagePlus,
  Rocket,
  TicketPercent,
  Truck,
  Warehouse,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { PageAction } from '#shell/page-declaration.ts';
import type { Action } from '#ui/actions/menu.tsx';

/**
 * Shared by preview and publish, which live in the same module; the browser fetches it once.
 */
const publishing = () => import('./setup/publishing.ts');

export const ACTIONS = {
  openAddProductModal: {
    label: () => lang('Add Product', 'Bidhaa Mpya'),
    icon: PackagePlus,
    linkable: true,
    // The void drops what openAddProduct returns, so run does not wait for it. Entries without
    // void hand their result on to the caller.
    run: async () => void (await import('./products/add-product.tsx')).openAddProduct(),
  },
  importFromInventory: {
    label: () => lang('From Inventory', 'Kutoka Stoo'),
    icon: Warehouse,
    run: async () => (await import('./products/import-dialog.tsx')).openImport(),
  },
  ecAddCategory: {
    label: () => lang('Add Category', 'Ongeza Kundi'),
    icon: FolderPlus,
    run: async () => (await import('./products/add-category.ts')).addCategory(),
  },
  ecCreateCoupon: {
    label: () => lang('Create Coupon', 'Tengeneza Kuponi'),
    icon: TicketPercent,
    linkable: true,
    run: async () => void (await import('./coupons/coupon-dialogs.tsx')).createCoupon(),
  },
  ecAddShippingZone: {
    label: () => lang('Add Shipping Zone', 'Ongeza Eneo'),
    icon: Truck,
    run: async () => (await import('./shipping/zone-dialogs.tsx')).addZone(),
  },
  ecAddPage: {
    label: () => lang('Add Page', 'Ongeza Ukurasa'),
    icon: FilePlus,
    run: async () => (await import('./content/page-dialogs.tsx')).addPage(),
  },
  ecPreviewStore: {
    label: () => lang('Preview Store', 'Angalia Duka'),
    icon: ExternalLink,
    run: async () => (await publishing()).previewStore(),
  },
  ecPublishStore: {
    label: () => lang('Publish Store', 'Chapisha Duka'),
    icon: Rocket,
    run: async () => (await publishing()).publishStore(),
  },
} satisfies Record<string, PageAction>;

/** One of the page's actions, for a screen's heading. */
export function buttonFor(name: keyof typeof ACTIONS): Action {
  // The label is turned into text here, so call buttonFor while drawing; a button kept from
  // earlier would hold the words of an earlier language.
  const { label, icon, run } = ACTIONS[name];
  return { label: label(), icon, run };
}

/*
 * Describes the products section and its create action to the shell, importing the list and the
 * form only when they are opened.
 */
import { Package } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'products',
      label: () => lang('Products', 'Bidhaa'),
      icon: Package,
      // `createAction` refers to a key of `actions` below, so the two names must change together.
      view: () => import('./product-list.tsx'),
      createAction: 'newProduct',
    },
  ],
  actions: {
    newProduct: {
      label: () => lang('New loan product', 'Bidhaa mpya ya mkopo'),
      icon: Package,
      run: async () => (await import('./product-form.tsx')).newProduct(),
      visible: () => mfCan('manage_products'),
      linkable: true,
    },
  },
};

/*
 * Declares the supplier credits section and its create action, both under vendor-credit names, and
 * loads the list and the editor on demand.
 */
import { FileOutput } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'vendor-credits',
      label: () => lang('Supplier Credits', 'Krediti za Wasambazaji'),
      icon: FileOutput,
      view: () => import('./supplier-credit-list.tsx'),
      createAction: 'openNewVendorCreditModal',
    },
  ],
  actions: {
    openNewVendorCreditModal: {
      // Labels are functions, so the language is read when they are shown and not when the module
      // loads.
      label: () => lang('New Supplier Credit', 'Krediti Mpya ya Msambazaji'),
      icon: FileOutput,
      run: async () => (await import('./supplier-credit-editor.tsx')).openNewVendorCreditModal(),
      linkable: true,
    },
  },
};

/*
 * Declares the payments section and the action that records a payment, loading their screens on
 * first use.
 */
import { Banknote } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'payments',
      label: () => lang('Payments', 'Malipo'),
      icon: Banknote,
      view: () => import('./payment-list.tsx'),
      createAction: 'recordPayment',
    },
  ],
  actions: {
    recordPayment: {
      // A function, so the language is looked up when the label is drawn, not when this module
      // loads.
      label: () => lang('Record payment', 'Rekodi malipo'),
      icon: Banknote,
      run: async () => (await import('./payment-actions.tsx')).recordPayment(),
      visible: () => mfCan('record_payment'),
      linkable: true,
    },
  },
};

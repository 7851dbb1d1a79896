/*
 * Declares the savings section and the action that opens an account. The section names that action
 * by its key in createAction, so the two must be renamed together. Screen and form are imported on
 * demand.
 */
import { PiggyBank } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'savings',
      label: () => lang('Savings', 'Akiba'),
      icon: PiggyBank,
      view: () => import('./savings-list.tsx'),
      createAction: 'openSavingsAccount',
    },
  ],
  actions: {
    openSavingsAccount: {
      // A function, so the wording is worked out when the label is asked for and not once on
      // import.
      label: () => lang('Open savings account', 'Fungua akaunti ya akiba'),
      icon: PiggyBank,
      run: async () => (await import('./account-forms.tsx')).openSavingsAccount(),
      // Asks for the same permission as the button on the savings screen, which opens the same
      // form.
      visible: () => mfCan('record_payment'),
      linkable: true,
    },
  },
};

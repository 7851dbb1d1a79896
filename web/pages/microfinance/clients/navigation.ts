/*
 * Declares the clients section of the navigation and its action for a new client, loading the list
 * and the form on demand.
 */
import { UserPlus, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'clients',
      // A function, so the label is worked out in the language current when it is called.
      label: () => lang('Clients', 'Wateja'),
      icon: Users,
      view: () => import('./client-list.tsx'),
      keywords: ['kyc', 'borrowers', 'wakopaji'],
      createAction: 'newClient',
    },
  ],
  actions: {
    newClient: {
      label: () => lang('New client', 'Mteja mpya'),
      icon: UserPlus,
      run: async () => (await import('./client-form.tsx')).newClient(),
      visible: () => mfCan('manage_clients'),
      linkable: true,
    },
  },
};

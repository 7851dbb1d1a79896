/*
 * Registers the clients section and the action that adds a client; the list and the dialog are
 * imported only when opened, and the labels are functions, so the language is read when they are
 * called.
 */
import { UserPlus, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'clients',
      label: () => lang('Clients', 'Wateja'),
      icon: Users,
      createAction: 'client',
      view: () => import('./client-list.tsx'),
    },
  ],
  actions: {
    client: {
      label: () => lang('Add client', 'Ongeza mteja'),
      icon: UserPlus,
      linkable: true,
      run: async () => void (await import('./client-dialog.tsx')).openClientDialog(),
    },
  },
};

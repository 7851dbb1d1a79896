/*
 * Adds a groups list and a "New group" action to the shell's navigation. The list and the form are
 * each imported only when opened, and the action is visible only while `mfCan('manage_clients')`
 * holds.
 */
import { Handshake } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'groups',
      label: () => lang('Groups', 'Vikundi'),
      icon: Handshake,
      view: () => import('./group-list.tsx'),
      createAction: 'newGroup',
    },
  ],
  actions: {
    newGroup: {
      label: () => lang('New group', 'Kikundi kipya'),
      icon: Handshake,
      run: async () => (await import('./group-form.tsx')).newGroup(),
      visible: () => mfCan('manage_clients'),
      linkable: true,
    },
  },
};

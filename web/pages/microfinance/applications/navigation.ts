/*
 * Registers the applications section and the action that starts a new application, both loading
 * their screens on demand.
 */
import { ClipboardList } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'applications',
      label: () => lang('Applications', 'Maombi'),
      icon: ClipboardList,
      view: () => import('./application-list.tsx'),
      createAction: 'newApplication',
    },
  ],
  actions: {
    newApplication: {
      label: () => lang('New application', 'Ombi jipya'),
      icon: ClipboardList,
      run: async () => (await import('./application-form.tsx')).newApplication(),
      // The same right guards the button on the list, so change both together.
      visible: () => mfCan('manage_clients'),
      linkable: true,
    },
  },
};

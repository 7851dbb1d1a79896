/*
 * Declares the complaints section and its one action, which the section names as its
 * `createAction`. Screen and dialogs are imported on demand, so this declaration stays light.
 */
import { MessageSquareWarning } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'complaints',
      label: () => lang('Complaints', 'Malalamiko'),
      icon: MessageSquareWarning,
      view: () => import('./complaint-list.tsx'),
      createAction: 'createComplaint',
    },
  ],
  actions: {
    createComplaint: {
      label: () => lang('Log complaint', 'Andika lalamiko'),
      icon: MessageSquareWarning,
      run: async () => (await import('./complaint-dialogs.tsx')).createComplaint(),
      // A function, so the permission is read when asked for and not when the module loads.
      visible: () => mfCan('keep:complaints'),
      linkable: true,
    },
  },
};

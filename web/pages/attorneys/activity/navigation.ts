/*
 * Registers the activity log and the action that adds an entry. The section's `createAction` must
 * match the key under `actions`. Screen and drawer are imported when `view` or `run` is called,
 * not with this module.
 */
import { NotebookPen } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'fieldlog',
      label: () => lang('Activity log', 'Kumbukumbu za shughuli'),
      icon: NotebookPen,
      createAction: 'activity',
      view: () => import('./activity-list.tsx'),
    },
  ],
  actions: {
    activity: {
      label: () => lang('Log activity', 'Rekodi shughuli'),
      icon: NotebookPen,
      linkable: true,
      run: async () => void (await import('../field-log/log-drawer.tsx')).openFieldLog(),
    },
  },
};

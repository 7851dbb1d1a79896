/*
 * Describes the section and its create action for the shell, tied together by the action's key,
 * and imports the list and the dialog only when they are asked for.
 */
import { PiggyBank } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'paid-advances',
      label: () => lang('Paid Advances', 'Malipo ya Awali'),
      icon: PiggyBank,
      view: () => import('./advance-list.tsx'),
      createAction: 'openNewAdvanceModal',
    },
  ],
  actions: {
    openNewAdvanceModal: {
      label: () => lang('Record Advance', 'Rekodi Malipo ya Awali'),
      icon: PiggyBank,
      run: async () => (await import('./advance-dialog.tsx')).openNewAdvanceModal(),
      linkable: true,
    },
  },
};

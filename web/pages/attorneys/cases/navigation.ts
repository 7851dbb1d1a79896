/*
 * Describes the case list and the new-case form as two sections, plus the 'new-matter' action that
 * the list names as its create action.
 */
import { FolderPlus, Gavel, Scale } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

const newCase = () => lang('New case', 'Shauri jipya');

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'matters',
      aliases: ['matter'],
      label: () => lang('Litigation / Cases', 'Mashauri'),
      tileLabel: () => lang('Cases', 'Mashauri'),
      icon: Scale,
      createAction: 'new-matter',
      // The module is imported when view is called, not along with the navigation.
      view: () => import('./case-list.tsx'),
      isMainList: true,
      firstReads: ['/attorneys/matters', '/attorneys/clients'],
    },
    { id: 'new', label: newCase, icon: FolderPlus, view: () => import('./case-intake.tsx') },
  ],
  actions: {
    'new-matter': {
      label: newCase,
      icon: Gavel,
      linkable: true,
      // Uses the dialog from the module whose View fills the 'new' section.
      run: async () => (await import('./case-intake.tsx')).openCaseIntake(),
    },
  },
};

/*
 * Declares a single folder section whose label is worked out on call and whose workspace module is
 * imported when `view` runs.
 */
import { FilePen } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'create-report',
      label: () => lang('Create Report', 'Unda Ripoti'),
      icon: FilePen,
      view: () => import('./workspace.tsx'),
    },
  ],
};

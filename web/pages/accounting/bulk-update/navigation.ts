/*
 * Describes the bulk update section for the shell, with its screen imported when first opened and
 * no create action.
 */
import { ListChecks } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'bulk-update',
      label: () => lang('Bulk Update', 'Sasisha kwa Wingi'),
      icon: ListChecks,
      view: () => import('./bulk-update.tsx'),
    },
  ],
};

/*
 * Registers the arrears section in the navigation; its screen is imported only when view is
 * called, and its label follows the current language.
 */
import { TriangleAlert } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'arrears',
      label: () => lang('Arrears', 'Madeni'),
      icon: TriangleAlert,
      view: () => import('./arrears-list.tsx'),
      keywords: ['par', 'overdue', 'late'],
    },
  ],
};

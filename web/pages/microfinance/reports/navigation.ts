/*
 * Declares the reports section; its screen is imported when `view` is called, and its label is
 * worked out on each call.
 */
import { FileChartColumn } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'reports',
      label: () => lang('Reports & Downloads', 'Ripoti na Vipakuzi'),
      icon: FileChartColumn,
      view: () => import('./reports-screen.tsx'),
    },
  ],
};

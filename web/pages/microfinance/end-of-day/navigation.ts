/*
 * Registers the end-of-day section, whose page is imported only when the section is opened.
 */
import { MoonStar } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'eod',
      label: () => lang('End of Day', 'Mwisho wa Siku'),
      icon: MoonStar,
      view: () => import('./end-of-day.tsx'),
    },
  ],
};

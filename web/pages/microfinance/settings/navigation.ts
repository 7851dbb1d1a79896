/*
 * Registers the settings screen as one section, with English and Swahili search keywords.
 */
import { Settings } from 'lucide-preact';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'settings',
      label: WORDS.settings,
      icon: Settings,
      // The dynamic import loads the screen's module when this function is called, not when the
      // navigation is built.
      view: () => import('./settings-screen.tsx'),
      keywords: [
        'users',
        'branches',
        'form fields',
        'logo',
        'policy',
        'notifications',
        'integrations',
        'security',
        'sera',
        'arifa',
        'usalama',
      ],
    },
  ],
};

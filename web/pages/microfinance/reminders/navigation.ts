/*
 * Describes the reminders section for the navigation; its label is worded when asked for and its
 * view loaded on demand.
 */
import { BellRing } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'reminders',
      label: () => lang('Reminders', 'Arifa'),
      icon: BellRing,
      view: () => import('./reminder-list.tsx'),
    },
  ],
};

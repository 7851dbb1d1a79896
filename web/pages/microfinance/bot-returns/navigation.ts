/*
 * Registers the BOT returns section in the navigation; the list screen is imported only when view
 * is called.
 */
import { Landmark } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'bot-returns',
      label: () => lang('BOT Returns', 'Ripoti za BOT'),
      icon: Landmark,
      view: () => import('./return-list.tsx'),
    },
  ],
};

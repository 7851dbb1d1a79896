/*
 * Registers the conflict check section, with a shorter label for its tile; the screen is imported
 * only when the section is opened.
 */
import { ShieldAlert } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'conflict',
      label: () => lang('Conflict check', 'Ukaguzi wa mgongano'),
      tileLabel: () => lang('Conflicts', 'Migongano ya maslahi'),
      icon: ShieldAlert,
      view: () => import('./conflict-screen.tsx'),
    },
  ],
};

/*
 * Registers the website section; its studio is imported when view is called, so it loads on
 * demand.
 */
import { Globe } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    { id: 'website', label: () => lang('Website', 'Tovuti'), icon: Globe, view: () => import('./studio.tsx') },
  ],
};

/*
 * Registers the blog as a section and imports its list of posts only when `view` is called.
 */
import { Newspaper } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    { id: 'blog', label: () => lang('Blog', 'Blogu'), icon: Newspaper, view: () => import('./post-list.tsx') },
  ],
};

/*
 * Adds the reports section to the navigation and imports its screen only when the view is
 * requested.
 */
import { ChartColumn } from 'lucide-preact';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

export const navigation: FolderNavigation = {
  sections: [{ id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./reports-screen.tsx') }],
};

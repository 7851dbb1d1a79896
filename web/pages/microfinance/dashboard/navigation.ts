/*
 * Declares the dashboard section and the phone home, which loads its figures separately and refers
 * to its rail actions by name.
 */
import { LayoutDashboard } from 'lucide-preact';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

export const navigation: FolderNavigation = {
  sections: [{ id: 'dashboard', label: WORDS.dashboard, icon: LayoutDashboard, view: () => import('./dashboard.tsx') }],
  phoneHome: {
    section: 'dashboard',
    load: () => import('./home-figures.ts'),
    rail: ['recordPayment', 'newApplication', 'newClient'],
  },
};

import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

export const navigation: FolderNavigation = {
  sections: [
    { id: 'dashboard', aliases: ['today'], label: WORDS.dashboard, icon: '📊', view: () => import('./dashboard.tsx') },
  ],
};

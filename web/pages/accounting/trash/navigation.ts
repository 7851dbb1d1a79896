import { Trash2 } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'trash',
      label: () => lang('Trash', 'Trash'),
      icon: Trash2,
      view: () => import('./trash.tsx'),
      keywords: ['deleted', 'restore', 'zilizofutwa'],
    },
  ],
};

/*
 * Adds the tasks section and its add-task action to the navigation. Both import their screens only
 * when used, and createAction must name a key under actions.
 */
import { ListTodo } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'tasks',
      label: () => lang('Tasks', 'Kazi'),
      icon: ListTodo,
      createAction: 'task',
      view: () => import('./task-list.tsx'),
    },
  ],
  actions: {
    task: {
      label: () => lang('Add task', 'Ongeza kazi'),
      icon: ListTodo,
      linkable: true,
      run: async () => void (await import('./task-dialog.tsx')).openTaskDialog(),
    },
  },
};

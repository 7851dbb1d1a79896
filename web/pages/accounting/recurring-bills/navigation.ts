/*
 * Registers the recurring bills section and the action that opens a new one, importing the list
 * and the editor on demand.
 */
import { CalendarSync } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'recurring-bills',
      // A function, so the language is read when the label is asked for, not when this module
      // loads.
      label: () => lang('Recurring Bills', 'Bili za Kujirudia'),
      icon: CalendarSync,
      view: () => import('./recurring-bill-list.tsx'),
      createAction: 'openNewRecurringBillModal',
    },
  ],
  actions: {
    openNewRecurringBillModal: {
      label: () => lang('New Recurring Bill', 'Bili Mpya ya Kujirudia'),
      icon: CalendarSync,
      run: async () => (await import('./recurring-bill-editor.tsx')).openNewRecurringBillModal(),
      linkable: true,
    },
  },
};

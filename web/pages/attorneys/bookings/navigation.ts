/*
 * Registers the bookings section and the action that books an appointment. The section names that
 * action by its key, so the two must match.
 */
import { CalendarDays, CalendarPlus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'calendar',
      // Labels are functions so the language is read when they are shown.
      label: () => lang('Bookings', 'Ratiba'),
      icon: CalendarDays,
      keywords: ['calendar', 'diary', 'kalenda'],
      createAction: 'appointment',
      view: () => import('./booking-screen.tsx'),
    },
  ],
  actions: {
    appointment: {
      label: () => lang('Book appointment', 'Weka miadi'),
      icon: CalendarPlus,
      linkable: true,
      // Called without an opening, so the form starts on today.
      run: async () => void (await import('./booking-dialog.tsx')).openBookingDialog(),
    },
  },
};

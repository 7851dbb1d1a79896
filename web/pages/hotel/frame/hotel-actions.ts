/*
 * Declares the hotel's page actions, each of which opens a form for a new record. An action is
 * visible to those who can open its tab and also hold the matching write ability. The form modules
 * are imported only when an action runs, and actionButton reuses the same entries as buttons on a
 * screen.
 */
import { BedDouble, CalendarPlus, MessageSquareWarning, Sparkles, UserPlus, Wrench } from 'lucide-preact';
import type { Ability, HotelTab } from '#contract/hotel/roles.ts';
import { lang } from '#core/language.ts';
import type { PageAction } from '#shell/page-declaration.ts';
import { canAccessTab, may } from './access.ts';

/**
 * A function rather than a fixed value, so access is worked out when asked and follows a change of
 * role.
 */
const formOf = (tab: HotelTab, ability: Ability) => ({
  linkable: true,
  visible: () => canAccessTab(tab) && may(ability),
});

export const HOTEL_ACTIONS = {
  'new-reservation': {
    ...formOf('stays', 'stays.write'),
    // Labels are functions too, so they are worded in the language in use when they are shown.
    label: () => lang('New reservation', 'Nafasi mpya'),
    icon: CalendarPlus,
    // Waits for the module but not for the form: void drops what the form returns.
    run: async () => void (await import('../stays/booking-form.tsx')).openBookingForm(),
  },
  'new-guest': {
    ...formOf('guests', 'guests.write'),
    label: () => lang('Register guest', 'Sajili mgeni'),
    icon: UserPlus,
    run: async () => void (await import('../guests/guest-form.tsx')).registerGuest(),
  },
  'new-complaint': {
    ...formOf('complaints', 'complaints.write'),
    label: () => lang('Log complaint', 'Andika lalamiko'),
    icon: MessageSquareWarning,
    run: async () => void (await import('../guests/complaint-forms.tsx')).logComplaint(),
  },
  'new-room': {
    ...formOf('rooms', 'rooms.write'),
    label: () => lang('New room', 'Chumba kipya'),
    icon: BedDouble,
    run: async () => void (await import('../rooms/room-forms.tsx')).addRoom(),
  },
  'new-task': {
    ...formOf('housekeeping', 'housekeeping.write'),
    label: () => lang('New task', 'Kazi mpya'),
    icon: Sparkles,
    run: async () => void (await import('../upkeep/upkeep-forms.tsx')).addTask(),
  },
  'new-ticket': {
    ...formOf('maintenance', 'maintenance.write'),
    label: () => lang('New ticket', 'Tiketi mpya'),
    icon: Wrench,
    run: async () => void (await import('../upkeep/upkeep-forms.tsx')).raiseTicket(),
  },
} satisfies Record<string, PageAction>;

/** A page action as a screen's button, for those who may run it. */
export function actionButton(name: keyof typeof HOTEL_ACTIONS) {
  // Gives false for a hidden action, so the caller must accept false in place of a button.
  const { visible, label, run } = HOTEL_ACTIONS[name];
  return visible() && { label: label(), run };
}

/*
 * Describes the car rental area as one plain object: its sections, the forms that create records,
 * its settings and the record types that take part in search. Nothing runs here beyond building
 * labels and form entries. Each screen is a function around a dynamic import, so its module is
 * fetched when that function is called and not when this object is read.
 */
import {
  CalendarCheck,
  Car,
  ChartColumn,
  Globe,
  KeyRound,
  LayoutDashboard,
  ShieldAlert,
  TrendingUp,
  Undo2,
  Users,
  Wallet,
} from 'lucide-preact';
import { WORDS, word } from '#ui/common-words.ts';
import { type FleetMode, form } from '../frame/fleet-mode.ts';

/**
 * Serves both as the group of the bookings section and as the heading of the first set of forms,
 * so a new wording changes both places. BUSINESS is shared in the same way.
 */
const DESK = word('Desk', 'Dawati');
const BUSINESS = word('Business', 'Biashara');

/**
 * The last argument of form() repeats a section id, as with 'bookings' or 'fleet', so an id that
 * is renamed has to change in both lists. The deposit and return forms name no section.
 */
export const mode: FleetMode = {
  id: 'rental',
  sections: [
    { id: 'overview', label: WORDS.overview, icon: LayoutDashboard, view: () => import('./overview.tsx') },
    {
      id: 'bookings',
      label: word('Bookings', 'Ukodishaji'),
      icon: CalendarCheck,
      group: DESK,
      createAction: 'new-rental',
      view: () => import('./bookings/bookings.tsx'),
      isMainList: true,
      firstReads: ['/tarvolt360/rental-bookings', '/tarvolt360/vehicles'],
    },
    {
      id: 'handovers',
      label: word('Handovers', 'Makabidhiano'),
      icon: KeyRound,
      view: () => import('./checks/handovers.tsx'),
    },
    { id: 'damage', label: word('Damage', 'Uharibifu'), icon: ShieldAlert, view: () => import('./checks/damage.tsx') },
    {
      id: 'fleet',
      label: word('Fleet & rates', 'Magari na bei'),
      icon: Car,
      group: BUSINESS,
      // This screen opens with the vehicle list and the rate plan list, and the paths of both
      // stand in firstReads.
      view: () => import('./rental-fleet.tsx'),
      firstReads: ['/tarvolt360/vehicles', '/tarvolt360/rental-rate-plans', '/tarvolt360/rental-bookings'],
    },
    { id: 'customers', label: word('Customers', 'Wateja'), icon: Users, view: () => import('./customers.tsx') },
    { id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./reports.tsx') },
  ],
  creates: [
    {
      heading: DESK,
      forms: [
        form('rental', word('Booking', 'Ukodishaji'), CalendarCheck, 'bookings'),
        form('rentalDeposit', word('Deposit', 'Amana'), Wallet),
        form('handover', word('Handover', 'Kabidhi gari'), KeyRound, 'handovers'),
        form('return', word('Return', 'Pokea gari'), Undo2),
        form('damage', word('Damage', 'Uharibifu'), ShieldAlert, 'damage'),
      ],
    },
    {
      heading: BUSINESS,
      forms: [
        form('ratePlan', word('Rate plan', 'Mpango wa bei'), TrendingUp, 'fleet'),
        form('kyc', word('KYC doc', 'Kitambulisho'), Users, 'customers'),
      ],
    },
  ],
  settings: [
    { id: 'g0', label: word('Online bookings', 'Maombi ya mtandaoni'), icon: Globe },
    { id: 'g1', label: word('Dynamic pricing', 'Bei inayobadilika'), icon: TrendingUp },
    { id: 'g2', label: word('Damage', 'Uharibifu'), icon: ShieldAlert },
  ],
  searched: ['rental_booking', 'rental_contract', 'vehicle'],
  // The overview screen takes its cards and totals from this same module, so a change there
  // reaches both places.
  phoneHome: () => import('./rental-totals.ts'),
};

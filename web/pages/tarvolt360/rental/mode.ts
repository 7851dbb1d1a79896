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
import type { FleetMode } from '../frame/fleet-mode.ts';

export const mode: FleetMode = {
  id: 'rental',
  sections: [
    { id: 'overview', label: WORDS.overview, icon: LayoutDashboard, view: () => import('./overview.tsx') },
    {
      id: 'bookings',
      label: word('Bookings', 'Ukodishaji'),
      icon: CalendarCheck,
      group: word('Desk', 'Dawati'),
      createAction: 'new-rental',
      view: () => import('./bookings/bookings.tsx'),
      firstReads: [
        '/tarvolt360/rental-bookings',
        '/tarvolt360/vehicles',
        '/tarvolt360/rental-contracts',
        '/tarvolt360/rental-deposits',
        '/tarvolt360/rental-extras',
      ],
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
      group: word('Business', 'Biashara'),
      view: () => import('./rental-fleet.tsx'),
      earlyReads: ['/tarvolt360/vehicles', '/tarvolt360/rental-rate-plans', '/tarvolt360/rental-bookings'],
    },
    { id: 'customers', label: word('Customers', 'Wateja'), icon: Users, view: () => import('./customers.tsx') },
    { id: 'reports', label: WORDS.reports, icon: ChartColumn, view: () => import('./reports.tsx') },
  ],
  creates: [
    {
      heading: word('Desk', 'Dawati'),
      forms: [
        { kind: 'rental', label: word('Booking', 'Ukodishaji'), icon: CalendarCheck, section: 'bookings' },
        { kind: 'rentalDeposit', label: word('Deposit', 'Amana'), icon: Wallet },
        { kind: 'handover', label: word('Handover', 'Kabidhi gari'), icon: KeyRound, section: 'handovers' },
        { kind: 'return', label: word('Return', 'Pokea gari'), icon: Undo2 },
        { kind: 'damage', label: word('Damage', 'Uharibifu'), icon: ShieldAlert, section: 'damage' },
      ],
    },
    {
      heading: word('Business', 'Biashara'),
      forms: [
        { kind: 'ratePlan', label: word('Rate plan', 'Mpango wa bei'), icon: TrendingUp, section: 'fleet' },
        { kind: 'kyc', label: word('KYC doc', 'Kitambulisho'), icon: Users, section: 'customers' },
      ],
    },
  ],
  settings: [
    { id: 'g0', label: word('Online bookings', 'Maombi ya mtandaoni'), icon: Globe },
    { id: 'g1', label: word('Dynamic pricing', 'Bei inayobadilika'), icon: TrendingUp },
    { id: 'g2', label: word('Damage', 'Uharibifu'), icon: ShieldAlert },
  ],
  searched: ['rental_booking', 'rental_contract', 'vehicle'],
  phoneHome: () => import('./rental-totals.ts'),
};

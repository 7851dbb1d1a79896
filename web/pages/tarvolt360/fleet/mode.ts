import { LayoutDashboard } from 'lucide-preact';
import { WORDS } from '#ui/common-words.ts';
import type { FleetMode } from '../frame/fleet-mode.ts';

export const mode: FleetMode = {
  id: 'fleet',
  sections: [
    { id: 'overview', label: WORDS.overview, icon: LayoutDashboard, view: () => import('./overview/overview.tsx') },
  ],
  creates: [],
  settings: [],
  searched: ['vehicle', 'trip', 'driver', 'work_order', 'fuel_tank', 'maintenance'],
  phoneHome: () => import('./overview/fleet-figures.ts'),
};

import { Handshake, Route } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FarmingMode } from '../frame/farming-mode.ts';

export const mode: FarmingMode = {
  id: 'contract',
  label: () => lang('Contract', 'Mkataba'),
  icon: Handshake,
  sections: [
    {
      id: 'trace',
      label: () => lang('Traceability', 'Historia'),
      icon: Route,
      view: () => import('./trace/trace-screen.tsx'),
    },
  ],
  newMenu: [],
};

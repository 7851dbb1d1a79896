import { startModulePage } from '#shell/start-module-page.tsx';
import { hrSections, ModeSwitch } from './hr-mode.tsx';
import { PEOPLE_ACTIONS } from './people-actions.ts';
import { RECRUITING_ACTIONS } from './recruiting/recruiting-sections.ts';

startModulePage({
  module: 'hr-payroll',
  sections: hrSections,
  Banner: ModeSwitch,
  actions: { ...PEOPLE_ACTIONS, ...RECRUITING_ACTIONS },
  recordOpeners: { employee: async (id) => (await import('./employees/employee-detail.tsx')).viewEmployee(id) },
  phoneHome: {
    section: 'dashboard',
    load: () => import('./dashboard/home-figures.ts'),
    rail: Object.keys(PEOPLE_ACTIONS),
  },
});

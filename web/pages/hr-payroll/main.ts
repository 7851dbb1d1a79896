import { startModulePage } from '#shell/start-module-page.tsx';
import { PEOPLE_ACTIONS } from './people-actions.ts';
import { PEOPLE_SECTIONS } from './people-sections.ts';

startModulePage({
  module: 'hr-payroll',
  sections: PEOPLE_SECTIONS,
  actions: PEOPLE_ACTIONS,
  recordOpeners: { employee: async (id) => (await import('./employees/employee-detail.tsx')).viewEmployee(id) },
  phoneHome: {
    section: 'dashboard',
    load: () => import('./dashboard/home-figures.ts'),
    rail: Object.keys(PEOPLE_ACTIONS),
  },
});

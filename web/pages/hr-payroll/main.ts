/*
 * Starts the HR and payroll page by giving the shell its modes, actions and record handling. The
 * employee view, the search and the dashboard figures are imported only when they are called for,
 * which keeps them out of the first load.
 */
import { startModulePage } from '#shell/start-module-page.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { HR_MODES } from './hr-modes.ts';
import { PEOPLE_ACTIONS } from './people-actions.ts';
import { RECRUITING_ACTIONS } from './recruiting/recruiting-sections.ts';

// Both sets of actions end up in one object, so their keys must differ: on a clash the recruiting
// one would win.
startModulePage({
  module: 'hr-payroll',
  modes: HR_MODES,
  actions: { ...PEOPLE_ACTIONS, ...RECRUITING_ACTIONS },
  recordOpeners: {
    // If forDialog yields nothing, the optional call is skipped and no employee opens.
    employee: async (id) => (await forDialog(import('./employees/employee-detail.tsx')))?.viewEmployee(id),
  },
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  phoneHome: {
    section: 'dashboard',
    load: () => import('./dashboard/home-figures.ts'),
    rail: Object.keys(PEOPLE_ACTIONS),
  },
});

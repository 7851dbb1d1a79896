/*
 * Gives outside callers one object for running reports and forms, opening the section and reading
 * or setting filters. The two runners are imported on call, so the static imports of their modules
 * are for types alone.
 */
import { chooseSection } from '#shell/sections/section-navigation.ts';
import type { runForm } from './forms/run-form.ts';
import { filterState, NO_FILTERS } from './report-filters.ts';
import type { runReport } from './run-report.ts';

/** The report workspace, for the shells and the console. */
export const MfReports = {
  runReport: async (...run: Parameters<typeof runReport>) => (await import('./run-report.ts')).runReport(...run),
  runForm: async (...run: Parameters<typeof runForm>) => (await import('./forms/run-form.ts')).runForm(...run),
  renderWorkspace: () => chooseSection('reports'),
  filterState: new Proxy(NO_FILTERS, {
    // `peek` reads the current filters without subscribing the caller to the signal.
    get: (_blank, key) => Reflect.get(filterState.peek(), key),
    set(_blank, key, value) {
      // A new object is assigned because changing a field in place would not notify the signal's
      // subscribers. Null and undefined become '', which means not set.
      filterState.value = { ...filterState.peek(), [key]: String(value ?? '') };
      return true;
    },
  }),
};

export function runClientFilledForm(formId: string, clientId: string): Promise<void> {
  return MfReports.runForm(formId, 'preview', { clientId });
}

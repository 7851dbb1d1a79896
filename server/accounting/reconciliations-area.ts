import type { Reconciliation } from '#contract/accounting/reconciliation.ts';
import { defineArea } from '#server/platform/area.ts';
import { route } from '#server/platform/route.ts';

const reconciliations: Reconciliation[] = [];

/** Reconciliations are recorded by the assistant, which the local server does not run. */
export const reconciliationsArea = defineArea({
  prefix: '/api/accounting/reconciliations',
  modules: ['accounting'],
  routes: [route('GET /', () => ({ reconciliations }))],
});

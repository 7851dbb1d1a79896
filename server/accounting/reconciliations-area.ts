import type { Reconciliation } from '#contract/accounting/reconciliation-requests.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';

const reconciliations: Reconciliation[] = [];

/** Reconciliations are recorded by the assistant, which the local server does not run. */
export const reconciliationsArea = defineArea({
  modules: ['accounting'],
  closedToCashiers: true,
  routes: [serve('GET /accounting/reconciliations', () => ({ reconciliations }))],
});

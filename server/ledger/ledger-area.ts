import { defineArea } from '#server/platform/area.ts';
import { seedChart } from './accounts.ts';

/** The ledger's own routes are accounting's; here a new company only gets its chart. */
export const ledgerArea = defineArea({ prefix: '/api/accounting', routes: [], onCompanyCreated: seedChart });

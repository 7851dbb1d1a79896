import type { FiscalState } from '#contract/accounting/fiscal-state.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { Condition } from '#server/platform/store/query.ts';
import './document-figures.ts';
import { whollyCredited } from './open-documents.ts';

/** Paid invoices, and others that are on their way to a receipt. One that was taken back whole needs none. */
const FISCAL = `SELECT document FROM document_figures AS figures
  WHERE tenant_id = ? AND type = 'invoice' AND (fiscal > ''
    OR (outstanding <= 0 AND status NOT IN ('draft', 'voided') AND NOT ${whollyCredited('figures')}))`;

/** What `fiscalState` answers, as the database can work it out. What came in from earlier books had its receipt there. */
const STATE = `iif(fiscal IN ('submitted', 'prepared', 'failed'), fiscal, iif(imported, 'earlier', 'not_prepared'))`;

export function inFiscalState({ tenantId }: TenantContext, state: FiscalState | 'any' | (string & {})): Condition {
  return state === 'any'
    ? [`position IN (${FISCAL})`, tenantId]
    : [`position IN (${FISCAL} AND ${STATE} = ?)`, tenantId, state];
}

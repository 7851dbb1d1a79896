import type { FiscalState } from '#contract/accounting/fiscal-state.ts';
import type { Condition } from '#server/platform/store/query.ts';

/** What `fiscalState` answers, as the database can work it out. */
export const FISCAL_STATE = `CASE
  WHEN data ->> '$.fiscalizationStatus' IN ('submitted', 'prepared', 'failed') THEN data ->> '$.fiscalizationStatus'
  WHEN ifnull(data ->> '$.fiscalizationStatus', '') = '' AND data ->> '$.fiscalReceiptNumber' > '' THEN 'submitted'
  ELSE 'not_prepared' END`;

/** Paid invoices, and others that are on their way to a receipt. */
const IS_FISCAL = `data ->> '$.documentType' = 'invoice' AND (data ->> '$.fiscalizationStatus' > ''
  OR data ->> '$.fiscalReceiptNumber' > ''
  OR (data ->> '$.outstandingAmount' <= 0 AND data ->> '$.status' NOT IN ('draft', 'voided')))`;

export function inFiscalState(state: FiscalState | 'any' | (string & {})): Condition {
  return state === 'any' ? [`(${IS_FISCAL})`] : [`(${IS_FISCAL}) AND ${FISCAL_STATE} = ?`, state];
}

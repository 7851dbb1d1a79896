import type { DocumentType } from '#contract/accounting/document.ts';
import { namesPay, PAY_WORDS } from '#contract/accounting/staff-costs.ts';
import { accounts } from '#server/ledger/accounts.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { Condition } from '#server/platform/store/query.ts';
import './document-figures.ts';

const PURCHASE_TYPES: DocumentType[] = ['bill', 'expense'];

/** By the kept figures, so that no sale is looked at. */
const IS_PURCHASE = `position IN (
  SELECT document FROM document_figures WHERE tenant_id = ? AND type IN (SELECT value FROM json_each(?)))`;

/** What `namesPay` answers, as the database can work it out. */
const saysPay = (text: string) =>
  PAY_WORDS.map((word) => `lower(concat(' ', ${text}, ' ')) GLOB '*[^a-z0-9_]${word}[^a-z0-9_]*'`).join(' OR ');

const IS_STAFF_COST = `ifnull(data ->> '$.sourceModule', '') = 'hr'
  OR lower(concat(data ->> '$.customerName', ' ')) GLOB 'staff payroll[^a-z0-9_]*'
  OR ${saysPay(`data ->> '$.category'`)}
  OR EXISTS (SELECT 1 FROM json_each(data, '$.lines') AS line
    WHERE line.value ->> 'accountCode' IN (SELECT value FROM json_each(?)) OR ${saysPay(`line.value ->> 'category'`)})`;

/** Pay and staff claims are no purchases, and buyers have no business seeing them. */
export function boughtOnly(context: TenantContext): Condition[] {
  const paying = accounts.list(context).filter(({ name }) => namesPay(name));
  return [
    [IS_PURCHASE, context.tenantId, JSON.stringify(PURCHASE_TYPES)],
    [`NOT (${IS_STAFF_COST})`, JSON.stringify(paying.map(({ accountCode }) => accountCode))],
  ];
}

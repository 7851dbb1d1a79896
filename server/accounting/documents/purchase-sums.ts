import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { Condition } from '#server/platform/store/query.ts';
import './document-figures.ts';
import { REFUND } from './open-documents.ts';
import { sumDocument } from './sum-document.ts';

/** Of a `line`, which may leave it to its document. */
export const ACCOUNT_CODE = `coalesce(nullif(line.value ->> 'accountCode', ''), nullif(data ->> '$.accountCode', ''), '')`;

/** Takes the account. A document without lines names it itself. */
export const onAccount = (accountCode: string): Condition => [
  `(EXISTS (SELECT 1 FROM json_each(data, '$.lines') AS line WHERE ${ACCOUNT_CODE} = ?)
    OR (ifnull(json_array_length(data, '$.lines'), 0) = 0 AND data ->> '$.accountCode' = ?))`,
  accountCode,
  accountCode,
];

interface AccountSum {
  branchId: string;
  documentType: DocumentType;
  accountCode: string;
  count: number;
  net: number;
}

/**
 * Purchases in force as one document for each kind, branch and account, before tax and in shillings. Of a bill for fuel
 * and rent, each account has its own part.
 */
export function sumsByAccount(
  { db, tenantId }: TenantContext,
  { from, to }: { from: string; to: string },
): AccountingDocument[] {
  const sums = db.all<AccountSum>(
    `SELECT branchId, documentType, accountCode, count(*) AS count,
       total(rate * iif(ownLines = allLines, net, part)) AS net
     FROM (SELECT branch_id AS branchId, figures.type AS documentType, ${ACCOUNT_CODE} AS accountCode,
         total - ifnull(tax, 0) AS net, ifnull(rate, 1) AS rate, count(line.key) AS ownLines,
         ifnull(json_array_length(data, '$.lines'), 0) AS allLines, total(line.value ->> 'lineSubtotal') AS part
       FROM document_figures AS figures JOIN records ON position = document LEFT JOIN json_each(data, '$.lines') AS line
       WHERE figures.tenant_id = ? AND figures.type IN ('bill', 'expense', 'vendor_credit') AND day BETWEEN ? AND ?
         AND status NOT IN ('draft', 'voided', 'cancelled') AND NOT (figures.type = 'expense' AND ${REFUND})
       GROUP BY document, ${ACCOUNT_CODE})
     GROUP BY 1, 2, 3`,
    tenantId,
    from,
    to,
  );
  return sums.map(({ branchId, documentType, accountCode, count, net }, place) =>
    sumDocument(
      { documentType, branchId, accountCode, summedCount: count, subtotalAmount: net, totalAmount: net },
      place,
    ),
  );
}

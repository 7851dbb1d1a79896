import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { Condition } from '#server/platform/store/query.ts';
import { defineRecordFigures } from '#server/platform/store/record-figures.ts';
import { documents } from './document-store.ts';

const HOLDERS = `('customer_advance', 'credit_note', 'vendor_credit')`;
export const HELD_ACCOUNTS = `('2300', '1200', '2000', 'account:2300', 'account:1200', 'account:2000')`;

/**
 * All that `openItems` needs for what is owed: open documents, advances and credits with the documents that they credit,
 * and whatever drew on them. Tax that a document states itself keeps it here too.
 */
const isOpen = (data: string) => `(${data} ->> '$.outstandingAmount' <> 0 OR ${data} ->> '$.documentType' IN ${HOLDERS}
  OR ${data} ->> '$.paidAmount' + ${data} ->> '$.creditedAmount' > ${data} ->> '$.totalAmount'
  OR ${data} ->> '$.creditedAmount' <> 0
  OR (${data} ->> '$.documentType' = 'expense' AND ${data} ->> '$.linkedDocumentId' > '')
  OR EXISTS (SELECT 1 FROM json_each(${data}, '$.payments') AS payment
    WHERE payment.value ->> 'accountCode' IN ${HELD_ACCOUNTS} OR payment.value ->> 'paymentMethod' IN ${HELD_ACCOUNTS}
      OR payment.value ->> 'isKeptBack'))`;

/** However long a company trades, few documents are open. */
defineRecordFigures({
  table: 'open_documents',
  of: documents,
  key: 'tenant_id, document',
  figures: () => ({}),
  only: (record) => isOpen(`${record}.data`),
});

const field = (name: keyof AccountingDocument) => `json_extract(data, '$.${name}')`;

/** What `isRefund` says. */
export const REFUND = `ifnull(${field('linkedDocumentId')}, '') > ''
  AND (ifnull(coalesce(nullif(data ->> '$.lines[0].accountCode', ''), ${field('accountCode')}), '') IN ${HELD_ACCOUNTS}
    OR ifnull(${field('paymentMethod')}, '') IN ${HELD_ACCOUNTS})`;

/** Takes the company. */
export const IS_OPEN = 'position IN (SELECT document FROM open_documents WHERE tenant_id = ?)';

/** What `isWhollyCredited` says of a document among the kept figures, which `of` names. Whatever was credited is open. */
export const whollyCredited = (of: string) => `EXISTS (
  SELECT 1 FROM open_documents AS open JOIN records AS credited ON credited.position = open.document
  WHERE open.tenant_id = ${of}.tenant_id AND open.document = ${of}.document
    AND credited.data ->> '$.creditedAmount' > 0
    AND credited.data ->> '$.creditedAmount' >= credited.data ->> '$.totalAmount')`;

/** Of a table with a `document`: without the expenses that gave held money back, which are among the open documents. */
export const withoutRefunds = ({ tenantId }: TenantContext): Condition => [
  `document NOT IN (SELECT document FROM open_documents AS open JOIN records ON position = document
    WHERE open.tenant_id = ? AND json_extract(data, '$.documentType') = 'expense' AND ${REFUND})`,
  tenantId,
];

import type { AccountingDocument } from '#contract/accounting/document.ts';
import { defineRecordFigures } from '#server/platform/store/record-figures.ts';
import { documents } from './document-store.ts';

const SEARCHED: (keyof AccountingDocument)[] = [
  'referenceNumber',
  'customerName',
  'writtenTo',
  'subject',
  'notes',
  'orderNumber',
  'issueDate',
  'customerPhone',
  'customerEmail',
  'salesPersonName',
  'fiscalReceiptNumber',
  'shippingMethod',
  'trackingNumber',
];

/** What of a document is only owed from earlier books, or was paid for a client. */
export const NOT_TRADED = '(owed_before + laid_out)';

export const IS_TRADE = `(${NOT_TRADED} = 0 OR ${NOT_TRADED} < total)`;

/** As `laidOutOn` tells it. */
export const IS_LAID_OUT = `(ifnull(line.value ->> 'accountCode', 0) + 0 BETWEEN 1460 AND 1499
  AND ifnull(line.value ->> 'taxRate', 0) = 0)`;

/** Apart from its lines and details, which are some twenty times as long. */
defineRecordFigures({
  table: 'document_figures',
  of: documents,
  key: 'tenant_id, type, day, document',
  figures: (record) => {
    const field = (name: keyof AccountingDocument) => `${record}.data ->> '$.${name}'`;
    return {
      'type TEXT NOT NULL': `ifnull(${field('documentType')}, '')`,
      'day TEXT NOT NULL': `ifnull(${field('issueDate')}, '')`,
      'id TEXT NOT NULL': `${record}.id`,
      status: field('status'),
      'branch_id TEXT NOT NULL': `ifnull(${field('branchId')}, '')`,
      'customer_id TEXT NOT NULL': `ifnull(${field('customerId')}, '')`,
      'customer_name TEXT NOT NULL': `ifnull(${field('customerName')}, '')`,
      currency: field('currencyCode'),
      rate: field('exchangeRate'),
      total: field('totalAmount'),
      tax: field('taxAmount'),
      'owed_before REAL NOT NULL': `ifnull(${field('owedBefore')}, 0)`,
      'laid_out REAL NOT NULL': `(SELECT round(total(line.value ->> 'lineTotal'), 2)
        FROM json_each(${record}.data, '$.lines') AS line WHERE ${IS_LAID_OUT})`,
      paid: field('paidAmount'),
      credited: field('creditedAmount'),
      outstanding: field('outstandingAmount'),
      'due_day TEXT NOT NULL': `ifnull(${field('dueDate')}, '')`,
      'fiscal TEXT NOT NULL': `coalesce(nullif(${field('fiscalizationStatus')}, ''),
        iif(${field('fiscalReceiptNumber')} > '', 'submitted', ''))`,
      imported: field('isImported'),
      listed: `round(${field('totalAmount')} + ifnull(${field('paidBefore')}, 0), 2)`,
      'source TEXT NOT NULL': `ifnull(${field('sourceModule')}, '')`,
      // As `isPayOrTaxDebt` tells, on every line.
      'settles_debt INTEGER NOT NULL': `ifnull((
        SELECT min(ifnull(line.value ->> 'accountCode', 0) + 0 BETWEEN 2030 AND 2039
          OR ifnull(line.value ->> 'accountCode', 0) + 0 BETWEEN 2100 AND 2199)
        FROM json_each(${record}.data, '$.lines') AS line), 0)`,
      // Without its rates, an older document does not tell whether some of its tax is no VAT.
      other_tax: `iif(${field('otherTaxRates')} IS NULL, NULL, ${field('otherTaxAmount')})`,
      'text TEXT NOT NULL': `lower(concat_ws(' ', ${SEARCHED.map(field).join(', ')}) || char(10) || ifnull((
        SELECT group_concat(line.value ->> 'description', char(10)) FROM json_each(${record}.data, '$.lines') AS line), ''))`,
    };
  },
});

import type { AccountingDocument } from '#contract/accounting/document.ts';
import { defineKeptFigures } from '#server/platform/store/database.ts';
import { documents } from './document-store.ts';

const SEARCHED: (keyof AccountingDocument)[] = [
  'referenceNumber',
  'customerName',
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

const IS_DOCUMENT = `collection = '${documents.name}'`;

const figuresOf = (record: string) => {
  const field = (name: keyof AccountingDocument) => `${record}.data ->> '$.${name}'`;
  return `
    SELECT ${record}.tenant_id, ifnull(${field('documentType')}, ''), ifnull(${field('issueDate')}, ''), ${record}.position,
      ${record}.id, ${field('status')}, ifnull(${field('branchId')}, ''), ifnull(${field('customerId')}, ''),
      ifnull(${field('customerName')}, ''), ${field('currencyCode')}, ${field('exchangeRate')},
      ${field('totalAmount')}, ${field('taxAmount')}, ${field('paidAmount')}, ${field('outstandingAmount')},
      ifnull(${field('dueDate')}, ''),
      coalesce(nullif(${field('fiscalizationStatus')}, ''), iif(${field('fiscalReceiptNumber')} > '', 'submitted', '')),
      lower(concat_ws(' ', ${SEARCHED.map(field).join(', ')}) || char(10) || ifnull((
        SELECT group_concat(line.value ->> 'description', char(10)) FROM json_each(${record}.data, '$.lines') AS line), ''))`;
};

/**
 * What sums and searches ask of a document, apart from its lines and details, which are some twenty times as long. The
 * triggers reach whoever writes to a document.
 */
defineKeptFigures(`
  CREATE TABLE IF NOT EXISTS document_figures (
    tenant_id TEXT NOT NULL, type TEXT NOT NULL, day TEXT NOT NULL, document INTEGER NOT NULL,
    id TEXT NOT NULL, status, branch_id TEXT NOT NULL, customer_id TEXT NOT NULL, customer_name TEXT NOT NULL,
    currency, rate, total, tax, paid, outstanding, due_day TEXT NOT NULL, fiscal TEXT NOT NULL, text TEXT NOT NULL,
    PRIMARY KEY (tenant_id, type, day, document)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS document_figures_of_document ON document_figures (document);

  DROP TRIGGER IF EXISTS document_figures_with_document;
  CREATE TRIGGER document_figures_with_document AFTER INSERT ON records WHEN new.${IS_DOCUMENT} AND NOT new.trashed BEGIN
    INSERT INTO document_figures ${figuresOf('new')};
  END;
  DROP TRIGGER IF EXISTS document_figures_of_changed_document;
  CREATE TRIGGER document_figures_of_changed_document AFTER UPDATE ON records WHEN new.${IS_DOCUMENT} BEGIN
    DELETE FROM document_figures WHERE document = old.position;
    INSERT INTO document_figures ${figuresOf('new')} WHERE NOT new.trashed;
  END;
  DROP TRIGGER IF EXISTS document_figures_without_document;
  CREATE TRIGGER document_figures_without_document AFTER DELETE ON records WHEN old.${IS_DOCUMENT} BEGIN
    DELETE FROM document_figures WHERE document = old.position;
  END;

  -- Documents that are older than this table.
  INSERT INTO document_figures ${figuresOf('document')} FROM records AS document
    WHERE document.${IS_DOCUMENT} AND NOT document.trashed AND NOT EXISTS (SELECT 1 FROM document_figures)`);

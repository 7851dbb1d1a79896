import { defineKeptFigures } from '#server/platform/store/database.ts';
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

const isLive = (record: string) => `${record}.collection = '${documents.name}' AND NOT ${record}.trashed`;

const addOpen = (record: string, from = '', where = '') => `
  INSERT INTO open_documents SELECT ${record}.tenant_id, ${record}.position ${from}
    WHERE ${isLive(record)} AND ${isOpen(`${record}.data`)} ${where}`;

const TAKE_OLD = 'DELETE FROM open_documents WHERE tenant_id = old.tenant_id AND document = old.position';

/** However long a company trades, few documents are open. The triggers reach whoever writes to one. */
defineKeptFigures(`
  CREATE TABLE IF NOT EXISTS open_documents (
    tenant_id TEXT NOT NULL, document INTEGER NOT NULL, PRIMARY KEY (tenant_id, document)
  ) WITHOUT ROWID;

  DROP TRIGGER IF EXISTS open_documents_with_document;
  CREATE TRIGGER open_documents_with_document AFTER INSERT ON records WHEN ${isLive('new')} BEGIN ${addOpen('new')};
  END;
  DROP TRIGGER IF EXISTS open_documents_of_changed_document;
  CREATE TRIGGER open_documents_of_changed_document AFTER UPDATE ON records
  WHEN new.collection = '${documents.name}' BEGIN ${TAKE_OLD}; ${addOpen('new')};
  END;
  DROP TRIGGER IF EXISTS open_documents_without_document;
  CREATE TRIGGER open_documents_without_document AFTER DELETE ON records WHEN ${isLive('old')} BEGIN ${TAKE_OLD};
  END;

  -- Documents that are older than this table.
  ${addOpen('document', 'FROM records AS document', 'AND NOT EXISTS (SELECT 1 FROM open_documents)')}`);

/** Takes the company. */
export const IS_OPEN = 'position IN (SELECT document FROM open_documents WHERE tenant_id = ?)';

import type { DatabaseSync } from 'node:sqlite';
import { WALK_IN } from '#contract/accounting/walk-in.ts';
import { inBoth } from '#contract/both-languages.ts';
import { withRecoveries } from '#server/microfinance/loans/loan-book.ts';
import { TYPED_SUPPLIERS } from './typed-suppliers.ts';
import { withWholeNames } from './whole-names.ts';

const ATTACHMENT_OWNERS = `
  UPDATE records SET data = json_remove(json_set(data, '$.ownerId', data ->> '$.invoiceId'), '$.invoiceId')
  WHERE collection = 'accounting-attachments' AND data ->> '$.invoiceId' IS NOT NULL`;

const sentTo = (group: string, recipients: string) => `
  UPDATE records SET data = json_set(data, '$.messageGroup', '${group}')
  WHERE collection = 'notification-deliveries' AND data ->> '$.messageGroup' IS NULL
    AND data ->> '$.templateKey' IS NULL AND data ->> '$.aboutId' IS NULL AND (${recipients})`;
const isKnownTo = (field: string, contact: string, collections: string) => `(tenant_id, data ->> '$.${field}') IN (
  SELECT tenant_id, data ->> '$.${contact}' FROM records WHERE collection IN (${collections}))`;

/** Messages of a mailbox, of HR and of lending are read there alone, which older ones do not say of themselves. */
const PRIVATE_MESSAGES = [
  sentTo(
    'mail',
    `(tenant_id, data ->> '$.renderedSubject') IN (SELECT tenant_id, data ->> '$.content.subject' FROM records
      WHERE collection = 'hosting-sandbox-letters' AND data ->> '$.folder' = 'Sent')`,
  ),
  sentTo('hr', isKnownTo('recipientEmail', 'email', `'hr-employees', 'recruiting-candidates'`)),
  sentTo(
    'microfinance',
    `${isKnownTo('recipientEmail', 'email', `'mf-clients'`)} OR ${isKnownTo('recipientPhone', 'phoneNumber', `'mf-clients'`)}`,
  ),
].join(';');

/** An item's name that was cut at a line break within a text of two languages is taken from its description again. */
const ITEM_NAMES = `
  UPDATE records SET data = with_whole_names(data)
  WHERE collection IN ('accounting-documents', 'procurement-orders') AND instr(data, '"itemName":"' || char(57360)) > 0`;

/** Each cashier's language had made a customer of its own. */
const WALK_INS = `
  UPDATE records SET data = json_set(data, '$.customerName', '${inBoth(WALK_IN)}')
  WHERE collection = 'accounting-documents' AND ifnull(data ->> '$.customerId', '') = ''
    AND lower(trim(data ->> '$.customerName')) IN (${WALK_IN.map((name) => `'${name.toLowerCase()}'`).join(', ')})`;

/**
 * An invoice of earlier books had its receipt there, which those that were imported before this was noted do not say. They
 * came several in a second, under their own numbers and without terms of payment, as nobody enters them by hand.
 */
const IMPORTED_INVOICES = `
  UPDATE records SET data = json_set(data, '$.isImported', json('true')) WHERE rowid IN (
    SELECT place FROM (
      SELECT place, moment - lag(moment) OVER entered AS after, lead(moment) OVER entered - moment AS before FROM (
        SELECT rowid AS place, tenant_id, data ->> '$.createdByUserId' AS member,
          unixepoch(data ->> '$.createdAt', 'subsec') AS moment
        FROM records WHERE collection = 'accounting-documents' AND data ->> '$.documentType' = 'invoice'
          AND coalesce(data ->> '$.sourceModule', data ->> '$.paymentTerms', data ->> '$.linkedDocumentId') IS NULL
          AND data ->> '$.referenceNumber' NOT GLOB 'INV-[0-9][0-9][0-9][0-9]-[0-9]*')
      WINDOW entered AS (PARTITION BY tenant_id, member ORDER BY moment))
    WHERE min(ifnull(after, 9), ifnull(before, 9)) < 1)`;

const LOAN_RECOVERIES = `UPDATE records SET data = with_recoveries(data) WHERE collection = 'mf-loans'`;

/**
 * Entry n is the SQL that takes data of version n to n + 1, or `null` where there is no way. Add one when stored data
 * changes its shape; new tables, indexes and collections need none. Version 0 differs only in having no stamp.
 * Backups carry no version: `server/backup/older-backups.ts` must learn the same change.
 */
const UPGRADES: readonly (string | null)[] = [
  '',
  ATTACHMENT_OWNERS,
  PRIVATE_MESSAGES,
  ITEM_NAMES,
  [WALK_INS, ...TYPED_SUPPLIERS].join(';'),
  IMPORTED_INVOICES,
  LOAN_RECOVERIES,
];

function numberFrom(sqlite: DatabaseSync, sql: string): number {
  return Number(Object.values(sqlite.prepare(sql).get() ?? {})[0]);
}

/** Brings stored data up to this server's version, or throws one line that says why it cannot be used. */
export function upgradeData(sqlite: DatabaseSync, folder: string, upgrades = UPGRADES): void {
  const isNew = numberFrom(sqlite, 'SELECT count(*) FROM sqlite_schema') === 0;
  const version = isNew ? upgrades.length : numberFrom(sqlite, 'PRAGMA user_version');
  const steps = upgrades.slice(version);
  if (version > upgrades.length || steps.includes(null)) {
    const age = version > upgrades.length ? 'a newer' : 'too old a';
    throw new Error(
      `The data in ${folder} is from ${age} version of Vexla Business: move it away, or set VEXLA_DATA_DIR to another folder.`,
    );
  }
  sqlite.function('with_whole_names', (data) => withWholeNames(String(data)));
  sqlite.function('with_recoveries', (data) => withRecoveries(String(data)));
  sqlite.exec(`BEGIN; ${steps.join(';\n')}; PRAGMA user_version = ${upgrades.length}; COMMIT`);
}

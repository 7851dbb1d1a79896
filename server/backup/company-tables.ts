import { readFileSync } from 'node:fs';
import type { DataOwner } from '#contract/company/module-keys.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { definedCollections } from '#server/platform/store/collection.ts';
import type { Database, SqlValue } from '#server/platform/store/database.ts';
import { companyFolder } from './backup-folder.ts';
import { restoreRuleOf } from './restore-rules.ts';
import { type ReadPlan, uploadPath } from './write-backup.ts';

type Cell = string | number | null | { base64: string };
type Cells = Record<string, Cell>;

export interface Row {
  cells: Cells;
  /** The rows of other tables that belong to it and come back only with it, as an entry's lines, by table. */
  parts?: Record<string, Cells[]>;
}

export interface Table {
  name: string;
  /** In the store: the collection's or the SQL table's. */
  storedName: string;
  primaryKey: string[];
  /** How a backup reads it, which another thread does. */
  plan(tenantId: string): ReadPlan;
  /** Its rows come back as they are, whatever stands in other tables. */
  isPlain: boolean;
  /** Whether the company still has the row. */
  holds(context: TenantContext, row: Row): boolean;
  /** Gives the function that puts one row back and answers whether it had to be written. */
  restorer(context: TenantContext): (row: Row) => boolean;
}

/**
 * Collections are backed up one by one; the sums and figures beside them follow what they tell of. The rest is
 * what the server remembers of requests and messages.
 */
const NOT_COMPANY_DATA = [
  'records',
  'ledger_sums',
  'payment_figures',
  'withheld_figures',
  'sold_parts',
  'goods_costs',
  'billed_goods',
  'document_figures',
  'open_documents',
  'load_papers',
  'replies',
  'outbox',
  'occasions',
];

/** The owners of the tables that are not collections. The rest are the company's own. */
const SQL_TABLE_OWNERS: [RegExp, DataOwner][] = [
  [/^(ledger|journal)/, 'accounting'],
  [/^stock/, 'inventory'],
];

/** A backup lists a table under the module that its name begins with: `hr-goals` is `hr_payroll_goals`. */
function backupName(owner: DataOwner, name: string): string {
  const ownerWords = owner.split('_');
  const words = name.toLowerCase().split(/[\W_]/);
  const firstOwnWord = words.findIndex((word, index) => word !== ownerWords[index]);
  return [owner, ...(firstOwnWord < 0 ? words : words.slice(firstOwnWord))].join('_');
}

const sqlTableOwner = (name: string) => SQL_TABLE_OWNERS.find(([pattern]) => pattern.test(name))?.[1] ?? 'tenant';

/** The uploaded files, whose content lies beside the backups. */
const UPLOADS_TABLE = 'files';

/** Backups of earlier versions hold the content of uploaded files. */
const toSql = (cell: Cell = null): SqlValue =>
  typeof cell === 'object' && cell !== null ? Buffer.from(cell.base64, 'base64') : cell;

const textOf = (cell: Cell = '') => (typeof cell === 'string' ? cell : '');

// The names that are written into SQL below come from the database's own catalogue, never from a request or a backup.
function columnsOf(db: Database, table: string) {
  return db.all<{ name: string; pk: number; type: string }>('SELECT name, pk, type FROM pragma_table_info(?)', table);
}

function inserterInto(db: Database, table: string): (cells: Cells) => void {
  const names = columnsOf(db, table).map(({ name }) => name);
  const sql = `INSERT INTO "${table}" VALUES (${names.map(() => '?').join(', ')})`;
  return (cells) => void db.run(sql, ...names.map((name) => toSql(cells[name])));
}

/** Trashed since the backup, or deleted for good: its postings are then still in the journal, as voided. */
function isOutOfBooks({ db, tenantId }: TenantContext, collection: string, id: string): boolean {
  const stored = db.first<{ trashed: number }>(
    'SELECT trashed FROM records WHERE collection = ? AND tenant_id = ? AND id = ?',
    collection,
    tenantId,
    id,
  );
  if (stored) return stored.trashed === 1;
  return Boolean(db.first('SELECT 1 FROM journal_entries WHERE tenant_id = ? AND source_id = ?', tenantId, id));
}

/** A record that has gone to the trash since the backup counts as lost, and comes back. */
function collectionTable(owner: DataOwner, collection: string): Table {
  const name = backupName(owner, collection);
  // In the order of the index, so that nothing has to be sorted: the trash comes last.
  const sql = 'SELECT id, trashed, data FROM records WHERE collection = ? AND tenant_id = ? ORDER BY trashed, position';
  const liveSql = 'SELECT 1 FROM records WHERE collection = ? AND tenant_id = ? AND id = ? AND NOT trashed';
  const writeSql = `INSERT INTO records (collection, tenant_id, id, trashed, data) VALUES (?, ?, ?, ?, ?)
    ON CONFLICT DO UPDATE SET trashed = 0, data = excluded.data WHERE trashed AND NOT excluded.trashed`;
  const trashSql = `INSERT INTO records (collection, tenant_id, id, trashed, data) VALUES (?, ?, ?, 1, ?)
    ON CONFLICT DO UPDATE SET data = excluded.data`;
  return {
    name,
    storedName: collection,
    isPlain: Object.keys(restoreRuleOf(collection)).length === 0,
    primaryKey: ['id'],
    plan: (tenantId) => ({ name, primaryKey: ['id'], sql, values: [collection, tenantId], parts: [] }),
    holds: ({ db, tenantId }, { cells }) => Boolean(db.first(liveSql, collection, tenantId, textOf(cells.id))),
    restorer(context) {
      const { db, tenantId } = context;
      const { revive, sifter, afterwards } = restoreRuleOf(collection);
      const fits = sifter?.(context) ?? (() => true);
      return ({ cells }) => {
        const { trashed } = cells;
        const [id, data] = [textOf(cells.id), textOf(cells.data)];
        if (db.first(liveSql, collection, tenantId, id)) return false;
        const record = JSON.parse(data);
        if (!fits(record)) return false;
        if (!revive || trashed || !isOutOfBooks(context, collection, id)) {
          const isWritten = db.run(writeSql, collection, tenantId, id, toSql(trashed), data) > 0;
          if (isWritten) afterwards?.(context, id);
          return isWritten;
        }
        const deleted = JSON.stringify({ ...record, deletedAt: new Date().toISOString() });
        db.run(trashSql, collection, tenantId, id, deleted);
        revive(context, id);
        return true;
      };
    },
  };
}

const HAS_TENANT = `EXISTS (SELECT 1 FROM pragma_table_info(tables.name) WHERE name = 'tenant_id')`;

function sqlTable(db: Database, name: string): Table {
  const columns = columnsOf(db, name);
  const keyColumns = columns.filter((column) => column.pk > 0);
  const primaryKey = (keyColumns.length > 0 ? keyColumns : columns).map((column) => column.name);
  const keyOf = (cells: Cells) => primaryKey.map((column) => toSql(cells[column]));
  const findSql = `SELECT 1 FROM "${name}" WHERE tenant_id = ? AND ${primaryKey.map((key) => `"${key}" IS ?`).join(' AND ')}`;
  const partTables = db.all<{ name: string; link: string }>(
    `SELECT tables.name, keys."from" AS link FROM sqlite_schema AS tables, pragma_foreign_key_list(tables.name) AS keys
     WHERE tables.type = 'table' AND keys."table" = ? AND NOT ${HAS_TENANT}`,
    name,
  );
  const movementSql = `SELECT 1 FROM records WHERE collection = 'stock-movements' AND tenant_id = ? AND id = ?`;
  const kept = columns.filter(({ type }) => type !== 'BLOB').map((column) => `"${column.name}"`);
  const hasSource = columns.some((column) => column.name === 'source_id');
  const backedUpAs = backupName(sqlTableOwner(name), name);

  return {
    name: backedUpAs,
    storedName: name,
    isPlain: false,
    primaryKey,
    plan: (tenantId) => ({
      name: backedUpAs,
      primaryKey,
      // Rows that have nothing else to order them by, such as a day's entries, come back as they were made.
      sql: `SELECT ${kept.join(', ')} FROM "${name}" WHERE tenant_id = ? ORDER BY rowid`,
      values: [tenantId],
      parts: partTables.map((part) => ({
        name: part.name,
        sql: `SELECT * FROM "${part.name}" WHERE "${part.link}" = ? ORDER BY rowid`,
      })),
    }),
    holds: (context, { cells }) => Boolean(context.db.first(findSql, context.tenantId, ...keyOf(cells))),
    restorer(context) {
      const { tenantId } = context;
      // A document that was edited has been posted afresh: its old posting must not come back beside the new one.
      const sourceSql = `SELECT 1 FROM "${name}" WHERE tenant_id = ? AND source_id = ?`;
      /** By source, as it was before the first of its rows came back. */
      const posted = new Map<Cell, boolean>();
      function isPosted(source: Cell): boolean {
        const found = posted.get(source) ?? Boolean(db.first(sourceSql, tenantId, toSql(source)));
        posted.set(source, found);
        return found;
      }
      const insert = inserterInto(db, name);
      const partInserters = partTables.map((part) => ({ name: part.name, insert: inserterInto(db, part.name) }));
      const contentOf = (cells: Cells): Cells =>
        name === UPLOADS_TABLE && !cells.bytes
          ? { bytes: { base64: readFileSync(uploadPath(companyFolder(context), textOf(cells.name)), 'base64') } }
          : {};
      return ({ cells, parts }) => {
        // Nor may that of goods whose movement was undone.
        const isUndone =
          cells.source_type === 'stock_movement' && !db.first(movementSql, tenantId, toSql(cells.source_id));
        const isAfresh = hasSource && isPosted(cells.source_id ?? null);
        if (isUndone || isAfresh || db.first(findSql, tenantId, ...keyOf(cells))) return false;
        insert({ ...cells, ...contentOf(cells), tenant_id: tenantId });
        for (const part of partInserters) parts?.[part.name]?.forEach(part.insert);
        return true;
      };
    },
  };
}

/** Every table that holds a company's data, each before those that refer to it. */
export function companyTables(db: Database): Table[] {
  const sqlTables = db.all<{ name: string }>(
    `SELECT name FROM sqlite_schema AS tables WHERE type = 'table' AND ${HAS_TENANT} ORDER BY rowid`,
  );
  return [
    ...definedCollections().flatMap(({ name, module, inBackups }) =>
      inBackups ? [collectionTable(module, name)] : [],
    ),
    ...sqlTables.filter(({ name }) => !NOT_COMPANY_DATA.includes(name)).map(({ name }) => sqlTable(db, name)),
  ];
}

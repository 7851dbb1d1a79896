import type { DataOwner } from '#contract/company/module-keys.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { definedCollections } from '#server/platform/store/collection.ts';
import type { Database, SqlValue } from '#server/platform/store/database.ts';
import { restoreRuleOf } from './restore-rules.ts';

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
  read(context: TenantContext): Row[];
  /** Gives the function that puts one row back and answers whether it had to be written. */
  restorer(context: TenantContext): (row: Row) => boolean;
}

/** Collections are backed up one by one; the rest is what the server remembers of requests and messages. */
const NOT_COMPANY_DATA = ['records', 'replies', 'outbox', 'occasions'];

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

const toCell = (value: Cell | Uint8Array): Cell =>
  value instanceof Uint8Array ? { base64: Buffer.from(value).toString('base64') } : value;

const toSql = (cell: Cell = null): SqlValue =>
  typeof cell === 'object' && cell !== null ? Buffer.from(cell.base64, 'base64') : cell;

const textOf = (cell: Cell = '') => (typeof cell === 'string' ? cell : '');

function selectCells(db: Database, sql: string, ...values: SqlValue[]): Cells[] {
  return db
    .all<Record<string, Cell | Uint8Array>>(sql, ...values)
    .map((row) => Object.fromEntries(Object.entries(row).map(([column, value]) => [column, toCell(value)])));
}

// The names that are written into SQL below come from the database's own catalogue, never from a request or a backup.
function columnsOf(db: Database, table: string) {
  return db.all<{ name: string; pk: number }>('SELECT name, pk FROM pragma_table_info(?)', table);
}

function insertCells(db: Database, table: string, cells: Cells): void {
  const values = columnsOf(db, table).map(({ name }) => toSql(cells[name]));
  db.run(`INSERT INTO "${table}" VALUES (${values.map(() => '?').join(', ')})`, ...values);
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
  const readSql = 'SELECT id, trashed, data FROM records WHERE collection = ? AND tenant_id = ? ORDER BY position';
  const writeSql = `INSERT INTO records (collection, tenant_id, id, trashed, data) VALUES (?, ?, ?, ?, ?)
    ON CONFLICT DO UPDATE SET trashed = 0, data = excluded.data WHERE trashed AND NOT excluded.trashed`;
  const trashSql = `INSERT INTO records (collection, tenant_id, id, trashed, data) VALUES (?, ?, ?, 1, ?)
    ON CONFLICT DO UPDATE SET data = excluded.data`;
  return {
    name: backupName(owner, collection),
    storedName: collection,
    primaryKey: ['id'],
    read: ({ db, tenantId }) => selectCells(db, readSql, collection, tenantId).map((cells) => ({ cells })),
    restorer(context) {
      const { db, tenantId } = context;
      const { revive, sifter, afterwards } = restoreRuleOf(collection);
      const fits = sifter?.(context) ?? (() => true);
      return ({ cells }) => {
        const { trashed } = cells;
        const [id, data] = [textOf(cells.id), textOf(cells.data)];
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
  const partsOf = (cells: Cells) =>
    Object.fromEntries(
      partTables.map((part) => [
        part.name,
        selectCells(db, `SELECT * FROM "${part.name}" WHERE "${part.link}" = ? ORDER BY rowid`, ...keyOf(cells)),
      ]),
    );
  const movementSql = `SELECT 1 FROM records WHERE collection = 'stock-movements' AND tenant_id = ? AND id = ?`;
  // Rows that have nothing else to order them by, such as a day's entries, come back as they were made.
  const liveRows = (tenantId: string) =>
    selectCells(db, `SELECT * FROM "${name}" WHERE tenant_id = ? ORDER BY rowid`, tenantId);

  return {
    name: backupName(sqlTableOwner(name), name),
    storedName: name,
    primaryKey,
    read: ({ tenantId }) => liveRows(tenantId).map((cells) => ({ cells, parts: partsOf(cells) })),
    restorer({ tenantId }) {
      // A document that was edited has been posted afresh: its old posting must not come back beside the new one.
      const postedSources = new Set(liveRows(tenantId).flatMap((cells) => cells.source_id ?? []));
      return ({ cells, parts }) => {
        // Nor may that of goods whose movement was undone.
        const isUndone =
          cells.source_type === 'stock_movement' && !db.first(movementSql, tenantId, toSql(cells.source_id));
        if (isUndone || postedSources.has(cells.source_id ?? '') || db.first(findSql, tenantId, ...keyOf(cells)))
          return false;
        insertCells(db, name, { ...cells, tenant_id: tenantId });
        for (const part of partTables) for (const line of parts?.[part.name] ?? []) insertCells(db, part.name, line);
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

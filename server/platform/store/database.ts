import { createHash } from 'node:crypto';
import { dirname } from 'node:path';
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import { setImmediate } from 'node:timers/promises';
import { fieldsOf } from '#contract/fields.ts';
import { upgradeData } from './data-version.ts';

export type SqlValue = SQLInputValue;

export interface Database {
  all<Row>(sql: string, ...values: SqlValue[]): Row[];
  first<Row>(sql: string, ...values: SqlValue[]): Row | undefined;
  /** Answers the number of rows changed. */
  run(sql: string, ...values: SqlValue[]): number;
  /** All or nothing. May be nested: an inner failure that is caught undoes only the inner work. */
  transaction<Result>(work: () => Result): Result;
  /** All or nothing across awaits. Whatever else writes meanwhile is undone with it, so it is for start-up only. */
  longTransaction(work: () => Promise<void> | void): Promise<void>;
  /**
   * All or nothing across awaits, while others go on reading. Whatever they wrote meanwhile would be undone with it, so
   * each write of a request waits for `whenFree` first.
   */
  alone(work: () => Promise<void>): Promise<void>;
  whenFree(): Promise<void>;
  isFree(): boolean;
  /** For effects that cannot be undone: runs once the open transaction has been committed. */
  afterCommit(effect: () => void): void;
  /** Reads row by row, for what is too much to hold: `all` answers every row at once. */
  statement(sql: string): StatementSync;
  /** The file that holds the data, for a second connection; empty when all is kept in memory. */
  file(): string;
  close(): void;
}

const schema: string[] = [];

/** Declares tables and indexes (`CREATE … IF NOT EXISTS`), at module load, beside the code that uses them. */
export function defineTables(sql: string): void {
  schema.push(sql);
}

/** By table of kept figures: a mark of the SQL that is its rule. */
const rules = new Map<string, string>();

/**
 * Like `defineTables`, for one table whose rows are worked out from others, with its triggers and what fills it while it
 * is empty. The data remember the rule that filled it. When this SQL changes in any way, the next start drops the table
 * with every trigger that names it, and fills it afresh: no old row keeps to an old rule, and no old trigger writes on.
 */
export function defineKeptFigures(sql: string): void {
  const [, table = ''] = /CREATE TABLE IF NOT EXISTS (\w+)/.exec(sql) ?? [];
  rules.set(table, createHash('sha256').update(sql.replaceAll(/\s+/g, ' ')).digest('hex').slice(0, 16));
  defineTables(sql);
}

/** The rest of the schema then makes and fills these tables. */
function dropOutdatedFigures(sqlite: DatabaseSync): void {
  sqlite.exec('CREATE TABLE IF NOT EXISTS figure_rules (name TEXT PRIMARY KEY, rule TEXT NOT NULL)');
  const isCurrent = sqlite.prepare('SELECT 1 FROM figure_rules WHERE name = ? AND rule = ?');
  const remember = sqlite.prepare('INSERT OR REPLACE INTO figure_rules VALUES (?, ?)');
  const triggers = sqlite.prepare(`SELECT name, sql FROM sqlite_schema WHERE type = 'trigger'`);
  for (const [table, rule] of rules) {
    if (isCurrent.get(table, rule)) continue;
    const namesIt = new RegExp(String.raw`\b${table}\b`);
    for (const { name, sql } of triggers.all()) {
      if (namesIt.test(String(sql))) sqlite.exec(`DROP TRIGGER "${String(name)}"`);
    }
    sqlite.exec(`DROP TABLE IF EXISTS "${table}"`);
    remember.run(table, rule);
  }
}

const SQLITE_FULL = 13;

/** True of a write that met a full disk, in the database or in a file beside it. */
export function isDiskFull(failure: unknown): boolean {
  const { code, errcode }: { code?: unknown; errcode?: unknown } = fieldsOf(failure);
  return code === 'ENOSPC' || errcode === SQLITE_FULL;
}

/** What this selects as `place`, in its order. One text is read far faster than a hundred thousand rows. */
export function selectPlaces(db: Database, sql: string, ...values: SqlValue[]): number[] {
  const found = db.first<{ places: string }>(`SELECT json_group_array(place) AS places FROM (${sql})`, ...values);
  return JSON.parse(found?.places ?? '[]');
}

export function openDatabase(file: string): Database {
  const sqlite = new DatabaseSync(file, { timeout: 5000 });
  // With `FULL`, a power cut takes back nothing that has been confirmed.
  sqlite.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL');
  upgradeData(sqlite, dirname(file));
  sqlite.exec('BEGIN');
  dropOutdatedFigures(sqlite);
  sqlite.exec(`${schema.join(';\n')}; COMMIT`);

  const statements = new Map<string, StatementSync>();
  const effects: (() => void)[] = [];
  let depth = 0;
  /** What made SQLite undo a whole transaction by itself, while its work goes on. */
  let undoneBy: unknown;

  /** Whatever follows such a failure would be stored alone, without the transaction that it belongs to. */
  function requireTransaction(): void {
    if (depth > 0 && !sqlite.isTransaction) throw new Error('The database has undone this work.', { cause: undoneBy });
  }

  function prepare(sql: string): StatementSync {
    requireTransaction();
    const statement = statements.get(sql) ?? sqlite.prepare(sql);
    statements.set(sql, statement);
    return statement;
  }

  function all<Row>(sql: string, ...values: SqlValue[]): Row[] {
    return prepare(sql).all(...values) as Row[];
  }

  /** The work is stored by now, so an effect that fails must not make it look refused. */
  function runEffects(): void {
    for (const effect of effects.splice(0)) {
      try {
        effect();
      } catch (failure) {
        console.error('[database]', failure);
      }
    }
  }

  function transaction<Result>(work: () => Result): Result {
    requireTransaction();
    const effectsBefore = effects.length;
    const isWhole = !sqlite.isTransaction;
    sqlite.exec('SAVEPOINT work');
    depth += 1;
    let result: Result;
    try {
      result = work();
      // The outermost release is the commit, which fails when the disk is full.
      sqlite.exec('RELEASE work');
      depth -= 1;
    } catch (failure) {
      depth -= 1;
      effects.length = effectsBefore;
      if (sqlite.isTransaction) sqlite.exec(isWhole ? 'ROLLBACK' : 'ROLLBACK TO work; RELEASE work');
      else undoneBy ??= failure;
      if (depth > 0) throw failure;
      const cause = undoneBy ?? failure;
      undoneBy = undefined;
      throw cause;
    }
    if (depth === 0) runEffects();
    return result;
  }

  async function longTransaction(work: () => Promise<void> | void): Promise<void> {
    sqlite.exec('BEGIN');
    try {
      await work();
      sqlite.exec('COMMIT');
    } catch (failure) {
      if (sqlite.isTransaction) sqlite.exec('ROLLBACK');
      throw failure;
    }
  }

  /** Resolves once nobody works alone any more. */
  let taken: Promise<void> | undefined;

  async function whenFree(): Promise<void> {
    // oxlint-disable-next-line no-await-in-loop -- the next one may have begun
    while (taken) await taken;
  }

  async function alone(work: () => Promise<void>): Promise<void> {
    do {
      // oxlint-disable-next-line no-await-in-loop -- the next one may have begun
      await whenFree();
      // Whoever has found the database free writes first.
      // oxlint-disable-next-line no-await-in-loop -- the same
      await setImmediate();
    } while (taken);
    const { promise, resolve } = Promise.withResolvers<void>();
    taken = promise;
    sqlite.exec('BEGIN');
    depth += 1;
    try {
      await work();
      sqlite.exec('COMMIT');
      depth -= 1;
    } catch (failure) {
      depth -= 1;
      effects.length = 0;
      if (sqlite.isTransaction) sqlite.exec('ROLLBACK');
      const cause = undoneBy ?? failure;
      undoneBy = undefined;
      throw cause;
    } finally {
      taken = undefined;
      resolve();
    }
    runEffects();
  }

  return {
    alone,
    whenFree,
    isFree: () => !taken,
    longTransaction,
    all,
    first: <Row>(sql: string, ...values: SqlValue[]) => all<Row>(sql, ...values)[0],
    run: (sql, ...values) => Number(prepare(sql).run(...values).changes),
    transaction,
    afterCommit: (effect) => (depth === 0 ? effect() : void effects.push(effect)),
    statement: (sql) => sqlite.prepare(sql),
    file: () => sqlite.location() ?? '',
    close: () => sqlite.close(),
  };
}

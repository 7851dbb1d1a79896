import { dirname } from 'node:path';
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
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
  /** For effects that cannot be undone: runs once the open transaction has been committed. */
  afterCommit(effect: () => void): void;
  close(): void;
}

const schema: string[] = [];

/** Declares tables and indexes (`CREATE … IF NOT EXISTS`), at module load, beside the code that uses them. */
export function defineTables(sql: string): void {
  schema.push(sql);
}

export function openDatabase(file: string): Database {
  const sqlite = new DatabaseSync(file, { timeout: 5000 });
  sqlite.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL');
  upgradeData(sqlite, dirname(file));
  sqlite.exec(`BEGIN; ${schema.join(';\n')}; COMMIT`);

  const statements = new Map<string, StatementSync>();
  const effects: (() => void)[] = [];
  let depth = 0;

  function prepare(sql: string): StatementSync {
    const statement = statements.get(sql) ?? sqlite.prepare(sql);
    statements.set(sql, statement);
    return statement;
  }

  function all<Row>(sql: string, ...values: SqlValue[]): Row[] {
    return prepare(sql).all(...values) as Row[];
  }

  function transaction<Result>(work: () => Result): Result {
    const effectsBefore = effects.length;
    sqlite.exec('SAVEPOINT work');
    depth += 1;
    try {
      return work();
    } catch (failure) {
      sqlite.exec('ROLLBACK TO work');
      effects.length = effectsBefore;
      throw failure;
    } finally {
      depth -= 1;
      sqlite.exec('RELEASE work');
      if (depth === 0) for (const effect of effects.splice(0)) effect();
    }
  }

  async function longTransaction(work: () => Promise<void> | void): Promise<void> {
    sqlite.exec('BEGIN');
    try {
      await work();
    } catch (failure) {
      sqlite.exec('ROLLBACK');
      throw failure;
    }
    sqlite.exec('COMMIT');
  }

  return {
    longTransaction,
    all,
    first: <Row>(sql: string, ...values: SqlValue[]) => all<Row>(sql, ...values)[0],
    run: (sql, ...values) => Number(prepare(sql).run(...values).changes),
    transaction,
    afterCommit: (effect) => (depth === 0 ? effect() : void effects.push(effect)),
    close: () => sqlite.close(),
  };
}

import { defineKeptFigures } from './database.ts';
import './record-table.ts';

interface RecordFigures {
  table: string;
  /** The collection. Records in the trash have no figures. */
  of: { name: string };
  /** Columns with their values: SQL about `record`, a row of `records`. */
  figures: (record: string) => Record<string, string>;
  /** Beside these, each row has `tenant_id` and `document`, the record's position. */
  key: string;
  /** Makes several rows of a record, as `json_each(…) AS payment`. */
  each?: (record: string) => string;
  only?: (record: string) => string;
}

/**
 * A table of what sums and searches ask of a collection's records, so that none of them is read for it. Its triggers
 * reach whoever writes to one, and records that are older than the table fill it at the start.
 */
export function defineRecordFigures({ table, of, figures, key, each, only }: RecordFigures): void {
  const columns = Object.keys(figures('')).map((column) => `, ${column}`);
  const rowsOf = (record: string, from: string[] = []) => {
    const sources = each ? [...from, each(record)] : from;
    return `INSERT INTO ${table}
      SELECT ${[`${record}.tenant_id`, `${record}.position`, ...Object.values(figures(record))].join(', ')}
      ${sources.length > 0 ? `FROM ${sources.join(', ')}` : ''}
      WHERE ${record}.collection = '${of.name}' AND NOT ${record}.trashed ${only ? `AND ${only(record)}` : ''}`;
  };
  const takeOld = `DELETE FROM ${table} WHERE document = old.position`;

  defineKeptFigures(`
    CREATE TABLE IF NOT EXISTS ${table} (
      tenant_id TEXT NOT NULL, document INTEGER NOT NULL ${columns.join('')}, PRIMARY KEY (${key})
    ) WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS ${table}_of_document ON ${table} (document);

    CREATE TRIGGER IF NOT EXISTS ${table}_with_record AFTER INSERT ON records WHEN new.collection = '${of.name}'
    BEGIN ${rowsOf('new')}; END;
    CREATE TRIGGER IF NOT EXISTS ${table}_of_changed_record AFTER UPDATE ON records WHEN new.collection = '${of.name}'
    BEGIN ${takeOld}; ${rowsOf('new')}; END;
    CREATE TRIGGER IF NOT EXISTS ${table}_without_record AFTER DELETE ON records WHEN old.collection = '${of.name}'
    BEGIN ${takeOld}; END;

    ${rowsOf('record', ['records AS record'])} AND NOT EXISTS (SELECT 1 FROM ${table})`);
}

/*
 * Gives a company a small file store, kept in one database table. `sandboxDrive` puts the tenant's
 * id into every query, so a drive reaches only that company's files, and two companies may use the
 * same name.
 */
import type { TenantContext } from '#server/platform/context.ts';
import { defineTables } from '#server/platform/store/database.ts';

export interface DriveFile {
  name: string;
  createdTime: string;
  size: number;
}

/** A company's own cloud drive. */
export interface CloudDrive {
  /** Newest first. */
  list(): DriveFile[];
  /**
   * Undefined when there is no file of that name.
   */
  read(name: string): Uint8Array | undefined;
  write(name: string, bytes: Uint8Array): void;
  remove(name: string): void;
}

defineTables(`CREATE TABLE IF NOT EXISTS sandbox_drive (
  owner TEXT NOT NULL, name TEXT NOT NULL, created_time TEXT NOT NULL, bytes BLOB NOT NULL, PRIMARY KEY (owner, name)
)`);

/** Keeps the files in the local server's own database. */
export function sandboxDrive({ db, tenantId: owner }: TenantContext): CloudDrive {
  return {
    // The order goes by rowid, and a file that is written again gets a new row, so it moves to the
    // top.
    list: () =>
      db.all<DriveFile>(
        `SELECT name, created_time AS createdTime, length(bytes) AS size FROM sandbox_drive
         WHERE owner = ? ORDER BY rowid DESC`,
        owner,
      ),
    read: (name) =>
      db.first<{ bytes: Uint8Array }>('SELECT bytes FROM sandbox_drive WHERE owner = ? AND name = ?', owner, name)
        ?.bytes,
    write(name, bytes) {
      // The values follow the order of the table's columns. An existing name is replaced, with a
      // new time.
      db.run('INSERT OR REPLACE INTO sandbox_drive VALUES (?, ?, ?, ?)', owner, name, new Date().toISOString(), bytes);
    },
    remove(name) {
      db.run('DELETE FROM sandbox_drive WHERE owner = ? AND name = ?', owner, name);
    },
  };
}

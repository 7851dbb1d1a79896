/*
 * Runs the store against real SQLite files in temporary folders, so that rollback and start-up are
 * seen as they reach the disk. A second connection or a reopened file shows what was really kept.
 * Table definitions gather in a list shared by the module, so those declared in one test also
 * apply to databases opened later in the same process.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { openBackend } from '../backend.ts';
import { defineKeptFigures, defineTables, openDatabase } from './database.ts';

it('undoes a commit that fails, with its messages, and stores what is saved after it', () => {
  const folder = mkdtempSync(join(tmpdir(), 'vexla-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const db = openDatabase(join(folder, 'vexla.sqlite'));
  const sent: string[] = [];
  const save = (trip: string, truck: string) =>
    db.transaction(() => {
      db.run('INSERT INTO trips VALUES (?, ?)', trip, truck);
      // Waits in a queue while the transaction is open; a failed commit cuts the queue back to its
      // earlier length.
      db.afterCommit(() => sent.push(trip));
    });
  // Such a reference is only looked at when the work is committed, as is the room on the disk.
  db.run('CREATE TABLE trucks (id TEXT PRIMARY KEY)');
  db.run('CREATE TABLE trips (id TEXT, truck TEXT REFERENCES trucks DEFERRABLE INITIALLY DEFERRED)');
  db.run(`INSERT INTO trucks VALUES ('known')`);

  // Both statements succeed, and only the release of the outermost savepoint throws, so the
  // rollback has to come from there.
  expect(() => save('refused', 'unknown')).toThrow(/FOREIGN KEY/);
  save('saved', 'known');
  // Another connection sees committed rows only, so a transaction left open by the refused save
  // would show here.
  const elsewhere = openDatabase(join(folder, 'vexla.sqlite'));
  expect(elsewhere.all('SELECT id FROM trips')).toEqual([{ id: 'saved' }]);
  expect(sent).toEqual(['saved']);
  elsewhere.close();
  db.close();
});

it('fills a table of kept figures afresh when another rule has filled it, and only then', () => {
  const folder = mkdtempSync(join(tmpdir(), 'vexla-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  defineTables('CREATE TABLE IF NOT EXISTS trip_metres (metres)');
  defineKeptFigures(`
    CREATE TABLE IF NOT EXISTS trip_lengths (km);
    CREATE TRIGGER IF NOT EXISTS trip_lengths_with_trip AFTER INSERT ON trip_metres
      BEGIN INSERT INTO trip_lengths VALUES (new.metres / 1000); END;
    INSERT INTO trip_lengths SELECT metres / 1000 FROM trip_metres WHERE NOT EXISTS (SELECT 1 FROM trip_lengths)`);
  // Reads before it changes anything, so the effect of each change shows in the next call's
  // answer.
  const lengthsAtStart = (change: string) => {
    const db = openDatabase(join(folder, 'vexla.sqlite'));
    const found = db.all('SELECT km FROM trip_lengths');
    db.run(change);
    db.close();
    return found;
  };

  lengthsAtStart('INSERT INTO trip_metres VALUES (5000)');
  expect(lengthsAtStart('UPDATE trip_lengths SET km = 49')).toEqual([{ km: 5 }]);
  // The 49 survives because the stored rule still matches; the mark is altered only afterwards.
  expect(lengthsAtStart(`UPDATE figure_rules SET rule = 'earlier' WHERE name = 'trip_lengths'`)).toEqual([{ km: 49 }]);
  // The earlier rule wrote to another column, by a trigger of another name.
  expect(
    lengthsAtStart(`CREATE TRIGGER earlier_name AFTER INSERT ON trip_metres
      BEGIN INSERT INTO trip_lengths (miles) VALUES (3); END`),
  ).toEqual([{ km: 5 }]);
  lengthsAtStart(`UPDATE figure_rules SET rule = 'earlier' WHERE name = 'trip_lengths'`);
  // This start drops both triggers. Had `earlier_name` stayed, the insert would fail, as there is
  // no column `miles`.
  lengthsAtStart('INSERT INTO trip_metres VALUES (7000)');
  expect(lengthsAtStart('SELECT 1')).toEqual([{ km: 5 }, { km: 7 }]);
});

it('names the folder that it cannot write to', async () => {
  // `/dev/null` is a device, so no folder can be made beneath it, whatever the user's rights.
  await expect(openBackend({ dataDir: '/dev/null/books' })).rejects.toThrow(/keep its data in \/dev\/null\/books: /);
});

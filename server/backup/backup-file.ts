import { closeSync, fsyncSync, openSync, readSync, renameSync, rmSync, writeSync } from 'node:fs';
import { crc32, deflateRawSync, inflateRawSync } from 'node:zlib';
import type { ManifestTable } from '#contract/backup/drive-backup.ts';

/** What stands in the first block of a backup. */
export interface Manifest {
  tables: Required<ManifestTable>[];
  /** The names of the uploaded files that its rows tell of. Each lies once beside all backups. */
  uploads: string[];
}

/**
 * A backup is a gzip file of many members, as any unpacker reads it. Each member is a block of lines, one row of a
 * table as JSON in each. Its header also tells its length and its table, so that other tables are stepped over.
 */
const HEADER_BYTES = 24;
const TRAILER_BYTES = 8;
const GZIP_WITH_EXTRA_FIELD = [0x1f, 0x8b, 8, 4, 0, 0, 0, 0, 0, 255, 12, 0, 0x56, 0x42, 8, 0];
const BLOCK_LENGTH = 1024 * 1024;

/** Tables count from 1. */
const MANIFEST = 0;
export const UPLOADS = 0xff_ff_ff_ff;

export class DamagedBackup extends Error {}

export function packBlock(table: number, text: string): Buffer {
  const content = Buffer.from(text);
  const packed = deflateRawSync(content, { level: 3 });
  const header = Buffer.alloc(HEADER_BYTES);
  header.set(GZIP_WITH_EXTRA_FIELD);
  header.writeUInt32LE(packed.length, 16);
  header.writeUInt32LE(table, 20);
  const trailer = Buffer.alloc(TRAILER_BYTES);
  trailer.writeUInt32LE(crc32(content), 0);
  trailer.writeUInt32LE(content.length, 4);
  return Buffer.concat([header, packed, trailer]);
}

/** A file only gets its name once it is whole. One that fails is deleted: on a full disk, others need its room. */
export function writeWhole(path: string, write: (passing: string) => void): void {
  const passing = `${path}.part`;
  try {
    write(passing);
    renameSync(passing, path);
  } catch (failure) {
    rmSync(passing, { force: true });
    throw failure;
  }
}

/** Writes a backup row by row. */
export function writeBackupFile(path: string, manifest: Manifest, tables: Iterable<Iterable<object>>): void {
  writeWhole(path, (passing) => writeBlocks(passing, manifest, tables));
}

function writeBlocks(path: string, manifest: Manifest, tables: Iterable<Iterable<object>>): void {
  const file = openSync(path, 'w', 0o600);
  const write = (table: number, text: string) => writeSync(file, packBlock(table, text));
  try {
    write(MANIFEST, JSON.stringify(manifest));
    let table = MANIFEST;
    for (const rows of tables) {
      table += 1;
      let lines = '';
      for (const row of rows) {
        lines += `${JSON.stringify(row)}\n`;
        if (lines.length < BLOCK_LENGTH) continue;
        write(table, lines);
        lines = '';
      }
      if (lines) write(table, lines);
    }
    fsyncSync(file);
  } finally {
    closeSync(file);
  }
}

function* blocksOf(path: string, isWanted: (table: number) => boolean): Generator<string> {
  const file = openSync(path, 'r');
  let position = 0;
  const read = (length: number) => {
    const bytes = Buffer.alloc(length);
    const count = readSync(file, bytes, 0, length, position);
    position += count;
    return bytes.subarray(0, count);
  };
  try {
    for (let header = read(HEADER_BYTES); header.length > 0; header = read(HEADER_BYTES)) {
      if (header.length < HEADER_BYTES || GZIP_WITH_EXTRA_FIELD.some((byte, index) => header[index] !== byte))
        throw new DamagedBackup();
      const length = header.readUInt32LE(16) + TRAILER_BYTES;
      if (isWanted(header.readUInt32LE(20))) yield unpack(read(length), length);
      else position += length;
    }
  } finally {
    closeSync(file);
  }
}

function unpack(block: Buffer, length: number): string {
  if (block.length < length) throw new DamagedBackup();
  const content = inflated(block.subarray(0, -TRAILER_BYTES));
  if (crc32(content) !== block.readUInt32LE(length - TRAILER_BYTES)) throw new DamagedBackup();
  return content.toString();
}

function inflated(packed: Buffer): Buffer {
  try {
    return inflateRawSync(packed);
  } catch {
    throw new DamagedBackup();
  }
}

export function readManifest(path: string): Manifest {
  for (const block of blocksOf(path, (table) => table === MANIFEST)) return JSON.parse(block);
  throw new DamagedBackup();
}

/** The rows of the manifest's table with this index. Throws at the end when some are missing. */
export function* readRows<Row>(path: string, { tables }: Manifest, index: number): Generator<Row> {
  let left = tables[index]?.rowCount ?? 0;
  for (const block of blocksOf(path, (table) => table === index + 1)) {
    for (const line of block.split('\n')) {
      if (!line) continue;
      left -= 1;
      yield JSON.parse(line);
    }
  }
  if (left !== 0) throw new DamagedBackup();
}

/** Backups of earlier versions are a single gzip member without that header. */
export function isOfEarlierVersion(path: string): boolean {
  const file = openSync(path, 'r');
  const start = Buffer.alloc(4);
  readSync(file, start, 0, 4, 0);
  closeSync(file);
  return start[3] === 0;
}

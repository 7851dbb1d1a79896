/*
 * Reads zip archives held in memory. `readZipEntries` finds the end record, follows it to the
 * central directory and lists the files there; `readZipEntryData` then takes one of those entries
 * and the same buffer, and returns the unpacked content once its size and CRC agree. Zip64
 * archives and methods other than stored and deflated are refused.
 */
import { promisify } from 'node:util';
import { crc32, inflateRaw } from 'node:zlib';

export const ZIP_SIGNATURES = { localHeader: 0x04034b50, centralHeader: 0x02014b50, end: 0x06054b50 };
const ZIP64_LOCATOR = 0x07064b50;
/**
 * A 32-bit field filled with ones says that the real value is in a zip64 extra field, which is not
 * read here.
 */
const NEEDS_ZIP64 = 0xffffffff;

export const ZIP_LENGTHS = { localHeader: 30, centralHeader: 46, end: 22 };
const ZIP64_LOCATOR_LENGTH = 20;

export const STORED = 0;
export const DEFLATED = 8;

export interface ZipEntry {
  name: string;
  method: number;
  /** Where the entry's local header begins. */
  offset: number;
  crc: number;
  compressedSize: number;
  uncompressedSize: number;
}

function hasRecord(zip: Buffer, position: number, signature: number, length: number): boolean {
  // The bounds come first, because `readUInt32LE` throws a range error outside the buffer.
  return position >= 0 && position + length <= zip.length && zip.readUInt32LE(position) === signature;
}

function findEndRecord(zip: Buffer): number {
  // Searches backwards because a comment of any length may follow the record. Without one, the
  // first position tried matches; a buffer shorter than 22 bytes never enters the loop.
  for (let position = zip.length - ZIP_LENGTHS.end; position >= 0; position -= 1) {
    if (zip.readUInt32LE(position) === ZIP_SIGNATURES.end) return position;
  }
  throw new Error('not a zip archive (no end-of-central-directory record)');
}

/** The archive's files. Folders are left out: the files' paths make them. */
export function readZipEntries(zip: Buffer): ZipEntry[] {
  const end = findEndRecord(zip);
  // The zip64 locator, when there is one, stands directly before the end record.
  if (hasRecord(zip, end - ZIP64_LOCATOR_LENGTH, ZIP64_LOCATOR, ZIP64_LOCATOR_LENGTH)) {
    throw new Error('zip64 archives are not supported');
  }

  const entries: ZipEntry[] = [];
  let position = zip.readUInt32LE(end + 16);
  for (let index = 0; index < zip.readUInt16LE(end + 10); index += 1) {
    if (!hasRecord(zip, position, ZIP_SIGNATURES.centralHeader, ZIP_LENGTHS.centralHeader)) {
      throw new Error(`corrupt central directory at entry ${index}`);
    }
    const nameStart = position + ZIP_LENGTHS.centralHeader;
    const nameEnd = nameStart + zip.readUInt16LE(position + 28);
    const entry = {
      name: zip.toString('utf8', nameStart, nameEnd),
      method: zip.readUInt16LE(position + 10),
      crc: zip.readUInt32LE(position + 16),
      compressedSize: zip.readUInt32LE(position + 20),
      uncompressedSize: zip.readUInt32LE(position + 24),
      offset: zip.readUInt32LE(position + 42),
    };
    if ([entry.compressedSize, entry.uncompressedSize, entry.offset].includes(NEEDS_ZIP64)) {
      throw new Error(`entry needs zip64 extensions: ${entry.name}`);
    }
    if (!entry.name.endsWith('/')) entries.push(entry);
    // Header, name, extra field and comment all vary the step. A header at 100 with a 10-byte name
    // and neither of the others ends at 156, where the next must begin. Skipped folders advance
    // the position too.
    position = nameEnd + zip.readUInt16LE(position + 30) + zip.readUInt16LE(position + 32);
  }
  return entries;
}

/**
 * The limit is one byte above the declared size, so an empty file still has a valid limit of 1.
 * Output one byte too long gets through here and fails the size check in `readZipEntryData`.
 */
async function expand(data: Buffer, { name, method, uncompressedSize }: ZipEntry): Promise<Buffer> {
  if (method === STORED) return data;
  if (method !== DEFLATED) throw new Error(`unsupported compression method ${method} for ${name}`);
  try {
    // Stops at the declared size, so that a small archive cannot fill the memory.
    return await promisify(inflateRaw)(data, { maxOutputLength: uncompressedSize + 1 });
  } catch (cause) {
    throw new Error(`corrupt data for ${name}`, { cause });
  }
}

export async function readZipEntryData(zip: Buffer, entry: ZipEntry): Promise<Buffer> {
  const { name, offset } = entry;
  if (!hasRecord(zip, offset, ZIP_SIGNATURES.localHeader, ZIP_LENGTHS.localHeader)) {
    throw new Error(`corrupt local header for ${name}`);
  }
  // The lengths are read again from the local header, since its extra field may differ from the
  // central one.
  const start = offset + ZIP_LENGTHS.localHeader + zip.readUInt16LE(offset + 26) + zip.readUInt16LE(offset + 28);
  const bytes = await expand(zip.subarray(start, start + entry.compressedSize), entry);
  if (bytes.length !== entry.uncompressedSize) throw new Error(`size mismatch for ${name}`);
  if (crc32(bytes) !== entry.crc) throw new Error(`crc mismatch for ${name}`);
  return bytes;
}

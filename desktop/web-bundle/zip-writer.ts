/*
 * Builds a zip archive in memory, in the subset that zip-reader.ts reads. For each file it adds a
 * local header, name and data to the body and a matching header to the directory, while a running
 * offset ties the two together. The directory and the end record come last.
 */
import { crc32, deflateRawSync } from 'node:zlib';
import { DEFLATED, STORED, ZIP_LENGTHS, ZIP_SIGNATURES } from './zip-reader.ts';

const ZIP_VERSION = 20;
const UTF8_NAMES = 0x0800;
const FIRST_OF_JANUARY_1980 = 0x21;

/** The 26 bytes that an entry's local header and its central header have in common. */
function describeEntry(name: Buffer, content: Buffer, data: Buffer): Buffer {
  // Starts at byte 4 of a local header but byte 6 of a central one, so the name length at 22 lands
  // at 26 or 28, where the reader expects it. The time and the extra-field length stay zero.
  const fields = Buffer.alloc(26);
  fields.writeUInt16LE(ZIP_VERSION, 0);
  fields.writeUInt16LE(UTF8_NAMES, 2);
  // Compares identity, not bytes: `writeZip` must pass the same buffer twice for a stored entry.
  fields.writeUInt16LE(data === content ? STORED : DEFLATED, 4);
  fields.writeUInt16LE(FIRST_OF_JANUARY_1980, 8);
  fields.writeUInt32LE(crc32(content), 10);
  fields.writeUInt32LE(data.length, 14);
  fields.writeUInt32LE(content.length, 18);
  fields.writeUInt16LE(name.length, 22);
  return fields;
}

/** An archive of the given files, each deflated when that makes it smaller. */
export function writeZip(files: Record<string, string | Buffer>): Buffer {
  const body: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;

  for (const [fileName, source] of Object.entries(files)) {
    const name = Buffer.from(fileName);
    const content = Buffer.from(source);
    const deflated = deflateRawSync(content);
    // An empty file is stored, as even its deflated form takes up some bytes.
    const data = deflated.length < content.length ? deflated : content;
    const fields = describeEntry(name, content, data);

    const local = Buffer.alloc(ZIP_LENGTHS.localHeader);
    local.writeUInt32LE(ZIP_SIGNATURES.localHeader);
    fields.copy(local, 4);
    body.push(local, name, data);

    const central = Buffer.alloc(ZIP_LENGTHS.centralHeader);
    central.writeUInt32LE(ZIP_SIGNATURES.centralHeader);
    central.writeUInt16LE(ZIP_VERSION, 4);
    fields.copy(central, 6);
    // Must be written before `offset` moves on, as it points to this entry's own local header.
    central.writeUInt32LE(offset, 42);
    directory.push(Buffer.concat([central, name]));

    offset += local.length + name.length + data.length;
  }

  const centralDirectory = Buffer.concat(directory);
  const end = Buffer.alloc(ZIP_LENGTHS.end);
  end.writeUInt32LE(ZIP_SIGNATURES.end);
  end.writeUInt16LE(directory.length, 8);
  end.writeUInt16LE(directory.length, 10);
  end.writeUInt32LE(centralDirectory.length, 12);
  // By now the offset equals the length of the whole body, which is where the directory begins.
  end.writeUInt32LE(offset, 16);
  return Buffer.concat([...body, centralDirectory, end]);
}

/*
 * Turns an uploaded map file into KML text. A file that starts with a zip entry signature is
 * unpacked: the end record leads to the directory, the directory to one .kml entry, and that
 * entry's bytes are inflated if needed and then decoded. Other files are decoded directly. A file
 * that fails one of the checks here ends in an Error whose message is already in the user's
 * language.
 */
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';

const MAX_KML_BYTES = 50 * MEGABYTE;

/**
 * Written as a little-endian read yields them: the bytes 50 4b 03 04 come out as 0x04034b50.
 */
const SIGNATURES = { end: 0x06_05_4b_50, entry: 0x02_01_4b_50, local: 0x04_03_4b_50 };
const END_RECORD_BYTES = 22;
const ENTRY_HEADER_BYTES = 46;
const LOCAL_HEADER_BYTES = 30;
/**
 * The archive comment's length is a two-byte field, so this is its ceiling.
 */
const LONGEST_COMMENT = 65_535;
const ZIP64_SIZE = 0xff_ff_ff_ff;

type Bytes = Uint8Array<ArrayBuffer>;

export function refuseFile(english: string, swahili: string): never {
  throw new Error(lang(english, swahili));
}

const refuseAsDamaged = () => refuseFile('This KMZ is damaged.', 'KMZ hii imeharibika.');
const decode = (bytes: Bytes, encoding = 'utf-8') => new TextDecoder(encoding).decode(bytes);

/** In the encoding that the first bytes or the declaration name, else in UTF-8. */
export function decodeXml(bytes: Bytes): string {
  const start = [...bytes.subarray(0, 4)].map((byte) => byte.toString(16).padStart(2, '0')).join('');
  if (/^(fffe|3c00)/.test(start)) return decode(bytes, 'utf-16le');
  if (/^(feff|003c)/.test(start)) return decode(bytes, 'utf-16be');
  // Latin-1 gives a character for every byte, so this first look cannot fail on accented text.
  // Without a declaration the result is undefined, and decode falls back to its UTF-8 default.
  const declared = /^\s*<\?xml[^>]*\bencoding=["']([\w.:-]+)["']/.exec(decode(bytes.subarray(0, 200), 'latin1'))?.[1];
  try {
    // TextDecoder throws on a label it does not know, such as x-none; the catch then reads the
    // bytes as UTF-8.
    return decode(bytes, declared);
  } catch {
    return decode(bytes);
  }
}

/** Reads little-endian numbers and runs of bytes, and never past the end. */
function readerOf(bytes: Bytes) {
  const slice = (at: number, length: number) =>
    at + length > bytes.length ? refuseAsDamaged() : bytes.subarray(at, at + length);
  // Works from the last byte down: 50 4b gives 0x4b * 256 + 0x50 = 0x4b50. Multiplying instead of
  // shifting keeps four-byte values positive, which the comparison with 0xffffffff needs.
  const number = (at: number, width: 2 | 4) => slice(at, width).reduceRight((value, byte) => value * 256 + byte, 0);
  return { slice, number };
}

function findEndRecord(bytes: Bytes): number {
  const { number } = readerOf(bytes);
  const last = bytes.length - END_RECORD_BYTES;
  // Searches backwards because a comment may follow the record. In a file shorter than 22 bytes
  // the start is negative, so the loop never runs and the file is refused.
  for (let at = last; at >= Math.max(0, last - LONGEST_COMMENT); at -= 1)
    if (number(at, 4) === SIGNATURES.end) return at;
  return refuseFile('This KMZ is not a valid zip file.', 'KMZ hii si faili halali la zip.');
}

function* entriesOf(bytes: Bytes) {
  const { number, slice } = readerOf(bytes);
  const end = findEndRecord(bytes);
  let at = number(end + 16, 4);
  // The end record holds the entry count at 10 and the directory's offset at 16. A wrong entry
  // signature ends the listing early but keeps the entries already yielded.
  for (let left = number(end + 10, 2); left > 0; left -= 1) {
    if (at + ENTRY_HEADER_BYTES > bytes.length || number(at, 4) !== SIGNATURES.entry) return;
    const nameLength = number(at + 28, 2);
    yield {
      isEncrypted: number(at + 8, 2) % 2 === 1,
      method: number(at + 10, 2),
      packedSize: number(at + 20, 4),
      size: number(at + 24, 4),
      offset: number(at + 42, 4),
      name: decode(slice(at + ENTRY_HEADER_BYTES, nameLength)),
    };
    // Name, extra field and comment follow the fixed header, so a 7-byte name with neither of the
    // others moves on by 46 + 7 = 53.
    at += ENTRY_HEADER_BYTES + nameLength + number(at + 30, 2) + number(at + 32, 2);
  }
}

function rawInflater(): DecompressionStream {
  try {
    return new DecompressionStream('deflate-raw');
  } catch {
    return refuseFile(
      'This browser cannot open KMZ files. Update it, or export the map as .kml and upload that.',
      'Kivinjari hiki hakiwezi kufungua KMZ. Kisasishe, au hamisha ramani kama .kml na upakie hiyo.',
    );
  }
}

/** Stops as soon as the data outgrow the size that the archive declares. */
async function inflate(packed: Bytes, declaredSize: number): Promise<Bytes> {
  const reader = new Blob([packed]).stream().pipeThrough(rawInflater()).getReader();
  const chunks = [];
  let size = 0;
  for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
    size += chunk.value.length;
    // Counted before the chunk is kept, so the chunks held never exceed the declared size.
    if (size > declaredSize) return reader.cancel().then(refuseAsDamaged);
    chunks.push(chunk.value);
  }
  return new Uint8Array(await new Blob(chunks).arrayBuffer());
}

async function unzipKmz(bytes: Bytes): Promise<string> {
  const { number, slice } = readerOf(bytes);
  const maps = [...entriesOf(bytes)].filter(({ name }) => /\.kml$/i.test(name) && !name.startsWith('__MACOSX/'));
  // A doc.kml in any folder wins over the other .kml entries; without one, the first in directory
  // order is taken.
  const { isEncrypted, method, packedSize, size, offset } =
    maps.find(({ name }) => /(^|\/)doc\.kml$/i.test(name)) ??
    maps[0] ??
    refuseFile('No .kml file was found inside this KMZ.', 'Hakuna faili la .kml ndani ya KMZ hii.');

  if (isEncrypted) refuseFile('This KMZ is password-protected.', 'KMZ hii imefungwa kwa nenosiri.');
  // Zip64 puts this marker in the 32-bit field and the real size elsewhere, so the number is no
  // usable size.
  if (packedSize === ZIP64_SIZE || size === ZIP64_SIZE) {
    refuseFile('This KMZ is too large to read here. Export it as .kml.', 'KMZ hii ni kubwa mno. Ihamishe kama .kml.');
  }
  // Must come before inflate, which trusts the declared size as its limit.
  if (size > MAX_KML_BYTES)
    refuseFile('The map inside this KMZ is larger than 50 MB.', 'Ramani ndani ya KMZ hii inazidi MB 50.');
  if (number(offset, 4) !== SIGNATURES.local) refuseAsDamaged();

  // The local header has its own name and extra lengths, which may differ from the directory's. At
  // offset 0 with a 7-byte name and no extra field, the data start at 30 + 7 = 37.
  const data = slice(offset + LOCAL_HEADER_BYTES + number(offset + 26, 2) + number(offset + 28, 2), packedSize);
  if (method === 0) return packedSize > size ? refuseAsDamaged() : decodeXml(data);
  if (method === 8) return decodeXml(await inflate(data, size));
  return refuseFile(
    'This KMZ uses an unsupported compression. Export it as .kml.',
    'KMZ hii imebanwa kwa njia isiyotumika. Ihamishe kama .kml.',
  );
}

/** The KML text of a file. Its first bytes tell whether it is an archive, whatever its name. */
export async function readMapFile(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  // The length test comes first because reading four bytes from a shorter file would refuse it as
  // a damaged KMZ.
  if (bytes.length > 4 && readerOf(bytes).number(0, 4) === SIGNATURES.local) return unzipKmz(bytes);
  return bytes.length > MAX_KML_BYTES
    ? refuseFile('This file is larger than 50 MB.', 'Faili hili linazidi MB 50.')
    : decodeXml(bytes);
}

/*
 * Checks that text survives a round trip through decodeXml. Each row encodes its text as bytes in
 * one encoding, and the decoded result must equal the whole string, accented letters and
 * declaration included.
 */
import { expect, test } from 'vitest';
import { decodeXml } from './read-map-file.ts';

const bytesOf = (text: string, encoding: BufferEncoding) => new Uint8Array(Buffer.from(text, encoding));

test.each<[string, string, BufferEncoding]>([
  ['UTF-8 without a declaration', '<kml>Café</kml>', 'utf8'],
  ['a declared ISO-8859-1', '<?xml version="1.0" encoding="ISO-8859-1"?><kml>Café ñoño</kml>', 'latin1'],
  ['UTF-16 without a mark', '<?xml version="1.0" encoding="UTF-16"?><kml>Café</kml>', 'utf16le'],
  ['an unknown encoding', '<?xml version="1.0" encoding="x-none"?><kml>Café</kml>', 'utf8'],
])('names in %s arrive whole', (_, text, encoding) => {
  expect(decodeXml(bytesOf(text, encoding))).toBe(text);
});

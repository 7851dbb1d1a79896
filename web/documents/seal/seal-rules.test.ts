/*
 * Checks the rules of the seal code on plain data: normalised designs, printed dates, removal of
 * the date, layout, ink texture and the structure of the PDF. Layout gets a made-up text measure,
 * so its results depend on no installed font. Raw designs pass through normalizeSpec first, which
 * lets a test name just the fields it is about and rely on the defaults, such as a seal of 340 by
 * 200.
 */
import { describe, expect, test, vi } from 'vitest';
import { isDated } from './dated-seal.ts';
import type { Measure } from './geometry/marks.ts';
import { layOutSeal } from './geometry/seal-layout.ts';
import { distress } from './ink-texture.ts';
import { formatSealDate } from './seal-date.ts';
import { renderPdf } from './seal-pdf.ts';
import { profileBits } from './seal-presets.ts';
import { normalizeSpec, type RawSealSpec } from './seal-spec.ts';
import { withoutDate } from './undated-seal.ts';

/**
 * Each character is 0.6 of the font size wide, so three letters at size 10 measure 18.
 */
const measure: Measure = (text, { size }) => text.length * size * 0.6;
const marksOf = (raw: RawSealSpec, logo?: { width: number; height: number }) =>
  layOutSeal(normalizeSpec(raw), measure, logo);
const solidInk = () => ({ width: 40, height: 30, data: new Uint8ClampedArray(40 * 30 * 4).fill(255) });

// Zero counts as missing, so h becomes 200 and opacity 1, whereas a width of 50 is raised to the
// minimum of 120. The font 'toString' shows that a name inherited by every object is not taken for
// a known typeface.
test.each<[RawSealSpec, object]>([
  [{}, { shape: 'rect', w: 340, h: 200, ink: '#1F3A93', fx: { rotate: -2, distress: 0.3, opacity: 0.92 } }],
  [
    { w: 50, h: 0, ink: 'red', font: 'toString' },
    { w: 120, h: 200, ink: '#1F3A93', font: 'sans' },
  ],
  [
    { shape: 'circle', w: 1000, h: 100, ink: '#abc' },
    { w: 700, h: 700, ink: '#abc' },
  ],
  [{ fx: { rotate: -40, opacity: 0, distress: 2 } }, { fx: { rotate: -25, opacity: 1, distress: 1 } }],
  [{ lines: [{ rule: true }, { kind: 'banner' }] }, { lines: [{ kind: 'rule' }, { kind: 'text' }] }],
])('normalising %j', (raw, normal) => expect(normalizeSpec(raw)).toMatchObject(normal));

test.each([
  ['DD/MM/YYYY', '04/08/2026'],
  ['DD MMMM YYYY', '4 AUGUST 2026'],
  ['MMM DD, YYYY', 'AUG 04, 2026'],
  ['anything else', '04 AUG 2026'],
])('the date as %s', (format, text) => expect(formatSealDate('2026-08-04', format)).toBe(text));

test('the company seal loses its date, whichever row bore it, and nothing else', () => {
  const lines = [{ text: 'Duka' }, { kind: 'logo-date' }, { kind: 'date' }, { kind: 'rule' }];
  const undated = withoutDate({ lines, date: { show: true, size: 17 } });
  // The row without a kind comes out as text, and the row shared by logo and date keeps its logo.
  expect(undated.lines.map(({ kind }) => kind)).toEqual(['text', 'logo', 'rule']);
  expect([isDated({ lines }), isDated({ date: { show: true } }), isDated(undated)]).toEqual([true, true, false]);
});

test('a typed post-box label is not doubled', () => {
  // The address is there to show that it yields to a box and city.
  expect(profileBits({ poBox: 'P.O. Box 123', city: 'Arusha', address: 'Plot 4' }).place).toBe('P. O. Box 123, Arusha');
});

describe('geometry', () => {
  test('both arcs read from left to right, centred, and a long name shrinks to fit', () => {
    const glyphs = marksOf({ shape: 'oval', arcTop: { text: 'W'.repeat(41) }, arcBottom: { text: 'ABC' } }).filter(
      (mark) => mark.kind === 'glyph',
    );
    // The slices rely on the upper arc's glyphs coming first. With 41 letters, number 20 is the
    // middle one and must stand at half the width, 170.
    const [top, bottom] = [glyphs.slice(0, 41), glyphs.slice(41)];
    expect(top[20]?.x).toBeCloseTo(170, 0);
    expect(top[0]?.font.size).toBeLessThan(17);
    for (const arc of [top, bottom]) expect(arc[0]?.x).toBeLessThan(170);
    expect(bottom[1]?.y).toBeGreaterThan(100);
    // The cosine accepts a full turn as upright too, and the fallback of half a turn makes a
    // missing glyph fail.
    expect(Math.cos(bottom[1]?.angle ?? Math.PI)).toBeCloseTo(1);
  });

  test('a row that is too wide shrinks to stay inside the border', () => {
    // At size 20, sixty letters measure 720 before spacing, far more than the seal's 340.
    const row = marksOf({ lines: [{ text: 'W'.repeat(60), size: 20, spacing: 2 }] }).find(
      (mark) => mark.kind === 'text',
    );
    expect(row?.edges?.[0]).toBeCloseTo(20);
  });

  test('a logo and a date that are switched on show without rows of their own', () => {
    // There are no rows, so both marks come from the switches. The 200 by 100 logo fits its
    // default square of 40 as 40 by 20.
    const marks = marksOf(
      { border: { style: 'none' }, logo: { slot: 'center' }, date: { show: true } },
      { width: 200, height: 100 },
    );
    expect(marks).toMatchObject([{ kind: 'logo', width: 40, height: 20 }, { kind: 'text' }]);
  });
});

test('the texture follows its seed and changes only transparency', () => {
  function textured(amount: number, seed: number) {
    // distress writes into the pixels it is given, so each call needs a fresh block.
    const pixels = solidInk();
    distress(pixels, amount, seed, 1);
    return pixels.data;
  }
  expect(textured(0, 7)).toEqual(solidInk().data);
  expect(textured(0.5, 0)).toEqual(textured(0.5, 1));
  expect(textured(0.5, 2)).not.toEqual(textured(0.5, 1));
  // Every fourth byte is alpha; the other three must still be 255.
  expect(textured(1, 2).every((value, index) => index % 4 === 3 || value === 255)).toBe(true);
});

test.each([true, false])(
  'the PDF has its printed size and a true cross-reference (compressed: %s)',
  async (compressed) => {
    // Without the constructor deflate fails and the planes are written uncompressed.
    if (!compressed) vi.stubGlobal('CompressionStream', undefined);
    const pdf = await renderPdf(solidInk(), 300, 150);
    // This decoding gives one character per byte, so byte offsets serve as string positions.
    const file = new TextDecoder('latin1').decode(await pdf.arrayBuffer());

    expect(file).toContain('/MediaBox[0 0 144 72]');
    expect(file.includes('/FlateDecode')).toBe(compressed);
    // The pattern matches entries in use and passes over the free entry 0, leaving six.
    const targets = [...file.matchAll(/(\d{10}) 00000 n \n/g)].map(
      ([, offset]) => file.slice(Number(offset)).split('\n')[0],
    );
    expect(targets).toEqual([1, 2, 3, 4, 5, 6].map((number) => `${number} 0 obj`));
    expect(file.slice(Number(/startxref\n(\d+)/.exec(file)?.[1]))).toMatch(/^xref\n0 7\n/);
  },
);

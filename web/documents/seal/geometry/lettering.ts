/*
 * Bounds stored lettering, measures it with its letter spacing and places it as a centred line.
 * Text is cut and measured by the same split into glyphs, so each entry in `edges` belongs to the
 * glyph at that index.
 */
import { clamp } from '#contract/numbers.ts';
import { type SealLettering } from '../seal-spec.ts';
import type { Measure, Point, SealFont, TextLine } from './marks.ts';

/** Far beyond the studio's controls; they only keep a damaged design from drawing without end. */
const LIMITS = { glyphs: 160, size: 120, spacing: 40 };

export interface SetText extends SealFont {
  text: string;
  spacing: number;
}

/**
 * Splits by code point, so a character made of two UTF-16 units stays whole.
 */
export function glyphsOf(text: string): string[] {
  return Array.from(text);
}

/** The text as it is drawn: in capitals when asked, and within bounds. */
export function setText({ text, caps, size, bold, italic, spacing }: SealLettering): SetText {
  const shown = glyphsOf(String(text ?? '').trim())
    .slice(0, LIMITS.glyphs)
    .join('');
  return {
    text: caps === 'upper' ? shown.toUpperCase() : shown,
    size: clamp(Number(size) || 14, 1, LIMITS.size),
    spacing: clamp(Number(spacing) || 0, 0, LIMITS.spacing),
    bold,
    italic,
  };
}

/**
 * Starts at minus one spacing because spacing falls between glyphs: three glyphs 10 wide, spaced
 * by 2, take 34, not 36.
 */
export function trackedWidth(line: SetText, measure: Measure): number {
  return glyphsOf(line.text).reduce((width, glyph) => width + measure(glyph, line) + line.spacing, -line.spacing);
}

export function centredLine(line: SetText, centre: Point, baseline: TextLine['baseline'], measure: Measure): TextLine {
  let pen = centre.x - trackedWidth(line, measure) / 2;
  const edges = glyphsOf(line.text).map((glyph) => {
    const edge = pen;
    pen += measure(glyph, line) + line.spacing;
    return edge;
  });
  return { kind: 'text', ...centre, text: line.text, font: line, baseline, edges: line.spacing ? edges : undefined };
}

import { isRound, type SealSpec } from '../seal-spec.ts';
import { ringInset } from './borders.ts';
import { glyphsOf, setText, type SetText, trackedWidth } from './lettering.ts';
import type { ArcGlyph, Mark, Measure } from './marks.ts';

const STEP_RADIANS = 0.0025;
const MOST_FITTING_ROUNDS = 24;
/** How far inside the ring the text's path runs, in font sizes. */
const PATH_INSET = 0.95;
/** The share of the ring that each arc may take, which leaves room for the stars between them. */
const SHARE = { top: 0.47, bottom: 0.39 };
const STAR_RADIUS = 6;

type Place = keyof typeof SHARE;

/** The semi-axes of an ellipse. */
interface Ring {
  a: number;
  b: number;
}

function ringOf(spec: SealSpec, further = 0): Ring {
  const inset = ringInset(spec) + further;
  return { a: spec.w / 2 - inset, b: spec.h / 2 - inset };
}

/** Lowers the size by halves until the text fits its share of the ring, by Ramanujan's perimeter. */
function fitArc(spec: SealSpec, place: Place, measure: Measure): SetText {
  const { a, b } = ringOf(spec);
  const budget = Math.PI * (3 * (a + b) - Math.sqrt((3 * a + b) * (a + 3 * b))) * SHARE[place];
  const arc = setText(place === 'top' ? spec.arcTop : spec.arcBottom);
  for (let round = 0; round < MOST_FITTING_ROUNDS && arc.size > 6 && trackedWidth(arc, measure) > budget; round += 1) {
    arc.size -= 0.5;
  }
  return arc;
}

/** Walks the ellipse by arc length, not by angle, which keeps the letters of an oval evenly spaced. */
function arcGlyphs(spec: SealSpec, place: Place, measure: Measure): ArcGlyph[] {
  const arc = fitArc(spec, place, measure);
  const { a, b } = ringOf(spec, arc.size * PATH_INSET);
  if (a <= 0 || b <= 0) return [];

  // The two arcs run in opposite directions, so that both read from left to right.
  const forward = place === 'top' ? 1 : -1;
  let t = (-forward * Math.PI) / 2;
  function walk(distance: number, direction = forward) {
    // The last step is a part of one, or a long name would lean by all its overshoots.
    for (let left = distance; left > 0;) {
      const stepLength = Math.hypot(a * Math.sin(t), b * Math.cos(t)) * STEP_RADIANS;
      t += direction * STEP_RADIANS * Math.min(1, left / stepLength);
      left -= stepLength;
    }
  }

  walk(trackedWidth(arc, measure) / 2, -forward);
  return glyphsOf(arc.text).map((text) => {
    const half = measure(text, arc) / 2;
    walk(half);
    const glyph: ArcGlyph = {
      kind: 'glyph',
      text,
      font: arc,
      x: spec.w / 2 + a * Math.cos(t),
      y: spec.h / 2 + b * Math.sin(t),
      angle: Math.atan2(b * Math.cos(t), -a * Math.sin(t)) - (place === 'top' ? 0 : Math.PI),
      baseline: place === 'top' ? 'alphabetic' : 'hanging',
    };
    walk(half + arc.spacing);
    return glyph;
  });
}

/** A five-pointed star on each side, midway through the gap between the two arcs. */
function stars(spec: SealSpec): Mark[] {
  const { a, b } = ringOf(spec, STAR_RADIUS + 3);
  const below = (Math.PI * (SHARE.top - SHARE.bottom)) / 2;
  return [-1, 1].map((side) => ({
    kind: 'star',
    points: Array.from({ length: 10 }, (_, corner) => {
      const reach = corner % 2 === 0 ? STAR_RADIUS : STAR_RADIUS * 0.42;
      return {
        x: spec.w / 2 + side * a * Math.cos(below) + reach * Math.sin((corner * Math.PI) / 5),
        y: spec.h / 2 + b * Math.sin(below) - reach * Math.cos((corner * Math.PI) / 5),
      };
    }),
  }));
}

/** The lettering round the rim, and how deep a band of the seal it takes from the rows. */
export function rimMarks(spec: SealSpec, measure: Measure): { marks: Mark[]; depth: number } {
  if (!isRound(spec)) return { marks: [], depth: 0 };
  const glyphs = [...arcGlyphs(spec, 'top', measure), ...arcGlyphs(spec, 'bottom', measure)];
  return {
    marks: spec.stars ? [...glyphs, ...stars(spec)] : glyphs,
    depth: Math.max(spec.stars ? 2 * STAR_RADIUS + 6 : 0, ...glyphs.map(({ font }) => font.size * PATH_INSET + 4)),
  };
}

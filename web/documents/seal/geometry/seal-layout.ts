import type { SealSpec } from '../seal-spec.ts';
import { rimMarks } from './arcs.ts';
import { borderMarks, ringInset } from './borders.ts';
import type { Mark, Measure } from './marks.ts';
import { rowMarks } from './rows.ts';

const MARGIN = 3;

interface Size {
  width: number;
  height: number;
}

/** The size of a picture fitted into a square, keeping its proportions. */
export function fitInSquare(picture: Size, side: number): Size {
  const ratio = picture.width / picture.height || 1;
  return ratio >= 1 ? { width: side, height: side / ratio } : { width: side * ratio, height: side };
}

/** Everything that a design draws, before it is tilted. */
export function layOutSeal(spec: SealSpec, measure: Measure, logoPicture?: Size): Mark[] {
  const rim = rimMarks(spec, measure);
  const logo = logoPicture && fitInSquare(logoPicture, spec.logo.size);
  return [...borderMarks(spec), ...rim.marks, ...rowMarks({ spec, measure, logo, inset: ringInset(spec) + rim.depth })];
}

/** The artwork's size in design units: enough for the tilted seal. */
export function artworkSize({ w, h, shape, fx }: SealSpec): Size {
  const tilt = (Math.abs(fx.rotate) * Math.PI) / 180;
  const isEllipse = shape === 'oval' || shape === 'circle';
  const extent = (along: number, across: number) => {
    const parts = [along * Math.cos(tilt), across * Math.sin(tilt)] as const;
    return Math.ceil(isEllipse ? Math.hypot(...parts) : parts[0] + parts[1]) + 2 * MARGIN;
  };
  return { width: extent(w, h), height: extent(h, w) };
}

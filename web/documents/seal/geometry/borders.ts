/*
 * Turns the border settings into strokes, each given by the distance of its middle from the
 * artwork's edge and by its line width. Both the outlines to draw and the inset that keeps
 * lettering clear of them come from that one list, so a changed style moves the text along with
 * the border.
 */
import { clamp } from '#contract/numbers.ts';
import { isRound, type SealSpec } from '../seal-spec.ts';
import type { Outline } from './marks.ts';

const CLEARANCE = 3;

type Stroke = [inset: number, lineWidth: number];

export function borderWidth({ border }: SealSpec): number {
  return border.width || 3;
}

function strokesOf(spec: SealSpec): Stroke[] {
  const { style, gap, inner, innerGap } = spec.border;
  if (style === 'none') return [];

  const width = borderWidth(spec);
  const thin = Math.max(1, 0.4 * width);
  const outer: Stroke = [width / 2, width];
  const styles: Record<string, Stroke[]> = {
    single: [outer],
    dashed: [outer],
    thickThin: [outer, [width + gap + 1, thin]],
    thinThick: [
      [thin / 2, thin],
      [0.4 * width + gap + width / 2, width],
    ],
  };
  const strokes = styles[style] ?? [outer, [width + gap + width / 2, width]];
  return inner ? [...strokes, [2 * width + gap + innerGap, Math.max(1, 0.55 * width)]] : strokes;
}

/** From the artwork's edge to where lettering may begin. */
export function ringInset(spec: SealSpec): number {
  // Half the line width is added because an inset marks a stroke's middle. A lone stroke 3 wide
  // gives 1.5 + 1.5 + 3 = 6; with no strokes, the leading 0 leaves just the clearance.
  return Math.max(0, ...strokesOf(spec).map(([inset, lineWidth]) => inset + lineWidth / 2)) + CLEARANCE;
}

export function borderMarks(spec: SealSpec): Outline[] {
  return strokesOf(spec).map(([inset, lineWidth], index) => {
    const [width, height] = [Math.max(0, spec.w - 2 * inset), Math.max(0, spec.h - 2 * inset)];
    const radius = clamp((spec.border.radius || 12) - 0.4 * inset, 0, Math.min(width, height) / 2);
    return {
      kind: 'outline',
      x: inset,
      y: inset,
      width,
      height,
      lineWidth,
      elliptic: isRound(spec),
      radius: spec.shape === 'rounded' ? radius : 0,
      dashes: spec.border.style === 'dashed' && index === 0 ? [2.4 * lineWidth, 1.8 * lineWidth] : undefined,
    };
  });
}

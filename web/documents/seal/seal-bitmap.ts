/*
 * Paints a seal design onto a canvas and exports it as a PNG. The design is normalised first, and
 * its size sets the scale and the canvas. Its marks are then painted in list order under one
 * shared transform, and the ink texture is applied last, to the finished pixels.
 */
import { newCanvas } from '../canvas.ts';
import { glyphsOf } from './geometry/lettering.ts';
import type { ArcGlyph, Mark, Outline, TextLine } from './geometry/marks.ts';
import { artworkSize } from './geometry/seal-layout.ts';
import { distress } from './ink-texture.ts';
import { fontOf, inkify, prepareSeal } from './seal-materials.ts';
import { normalizeSpec, type RawSealSpec, type SealSpec } from './seal-spec.ts';

/** Exports are drawn at 900 dots an inch, unless that would make a side longer than this. */
const EXPORT = { scale: 6, longestSide: 2400 };

type Pen = CanvasRenderingContext2D;

export interface SealRender {
  /** A PNG, transparent outside the ink. */
  dataUrl: string;
  width: number;
  height: number;
  /** The same artwork in design units. */
  cssWidth: number;
  cssHeight: number;
}

/**
 * Only adds to the current path; the caller strokes it.
 */
function traceOutline(pen: Pen, { x, y, width, height, elliptic, radius = 0 }: Outline): void {
  if (elliptic) return pen.ellipse(x + width / 2, y + height / 2, width / 2, height / 2, 0, 0, 2 * Math.PI);
  if (radius === 0) return pen.rect(x, y, width, height);

  const [right, bottom] = [x + width, y + height];
  pen.moveTo(x + radius, y);
  pen.lineTo(right - radius, y);
  pen.quadraticCurveTo(right, y, right, y + radius);
  pen.lineTo(right, bottom - radius);
  pen.quadraticCurveTo(right, bottom, right - radius, bottom);
  pen.lineTo(x + radius, bottom);
  pen.quadraticCurveTo(x, bottom, x, bottom - radius);
  pen.lineTo(x, y + radius);
  pen.quadraticCurveTo(x, y, x + radius, y);
  pen.closePath();
}

/**
 * Leaves the pen moved, turned and realigned, so the caller must save and restore around it.
 */
function drawLettering(pen: Pen, mark: TextLine | ArcGlyph, spec: SealSpec): void {
  pen.font = fontOf(spec, mark.font);
  pen.textBaseline = mark.baseline;
  if (mark.kind === 'text' && mark.edges) {
    const glyphs = glyphsOf(mark.text);
    for (const [index, edge] of mark.edges.entries()) pen.fillText(glyphs[index] ?? '', edge, mark.y);
    return;
  }
  pen.textAlign = 'center';
  // Moving the origin to the mark lets a rim glyph turn about its own anchor and not about the
  // corner of the seal.
  pen.translate(mark.x, mark.y);
  if (mark.kind === 'glyph') pen.rotate(mark.angle);
  pen.fillText(mark.text, 0, 0);
}

function drawMark(pen: Pen, mark: Mark, spec: SealSpec, logo: CanvasImageSource | undefined): void {
  switch (mark.kind) {
    case 'outline':
      traceOutline(pen, mark);
      pen.lineWidth = mark.lineWidth;
      pen.setLineDash(mark.dashes ?? []);
      return pen.stroke();
    case 'rule':
      return pen.fillRect(mark.x, mark.y - mark.lineWidth / 2, mark.length, mark.lineWidth);
    case 'star':
      // On an empty path the first `lineTo` acts as a `moveTo`, and `fill` closes the shape.
      for (const { x, y } of mark.points) pen.lineTo(x, y);
      return pen.fill();
    case 'logo':
      return logo && pen.drawImage(logo, mark.x, mark.y, mark.width, mark.height);
    default:
      return drawLettering(pen, mark, spec);
  }
}

/** Draws the tilted seal and then textures it, at `scale` pixels to the design unit. */
export async function drawSeal(raw: RawSealSpec, givenScale?: number) {
  const spec = normalizeSpec(raw);
  const { width: cssWidth, height: cssHeight } = artworkSize(spec);
  // Artwork 160 units long is drawn at 6, giving 960 pixels; at 500 units the scale drops to 4.8
  // to stay within 2400.
  const scale = givenScale ?? Math.min(EXPORT.scale, EXPORT.longestSide / Math.max(cssWidth, cssHeight));
  const { marks, logo } = await prepareSeal(spec);
  const logoMark = logo && spec.logo.mono ? inkify(logo, spec.logo.size * scale, spec.ink) : logo;

  const pen = newCanvas(cssWidth * scale, cssHeight * scale);
  // Canvas transforms reach a point in reverse order: the seal's middle moves to the origin, is
  // tilted there, then moves to the middle of the artwork and is scaled. Another order would swing
  // the seal off centre.
  pen.scale(scale, scale);
  pen.translate(cssWidth / 2, cssHeight / 2);
  pen.rotate((spec.fx.rotate * Math.PI) / 180);
  pen.translate(-spec.w / 2, -spec.h / 2);
  pen.globalAlpha = spec.fx.opacity;
  pen.fillStyle = pen.strokeStyle = spec.ink;
  for (const mark of marks) {
    pen.save();
    // The path is not part of what `save` and `restore` keep, so without this each stroke or fill
    // would repeat the earlier outlines.
    pen.beginPath();
    drawMark(pen, mark, spec, logoMark);
    pen.restore();
  }

  const pixels = pen.getImageData(0, 0, pen.canvas.width, pen.canvas.height);
  // Changes the pixel array in place, so it must be put back on the canvas. `putImageData` ignores
  // the transform and `globalAlpha`, so the opacity is not applied twice.
  distress(pixels, spec.fx.distress, spec.fx.seed, scale);
  pen.putImageData(pixels, 0, 0);
  return { canvas: pen.canvas, pixels, cssWidth, cssHeight };
}

/** Without a scale, at the export scale. */
export async function renderSeal(spec: RawSealSpec, { scale }: { scale?: number } = {}): Promise<SealRender> {
  const { canvas, cssWidth, cssHeight } = await drawSeal(spec, scale);
  return { dataUrl: canvas.toDataURL('image/png'), width: canvas.width, height: canvas.height, cssWidth, cssHeight };
}

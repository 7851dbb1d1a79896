import { clamp } from '#contract/numbers.ts';

export interface Point {
  x: number;
  y: number;
}

/** A point of the unscaled letter shows at `(tx + scale × x, ty + scale × y)` of its host. */
export interface View {
  scale: number;
  tx: number;
  ty: number;
}

export interface Boxes {
  host: { width: number; height: number };
  letter: { width: number; height: number };
}

export const IDENTITY: View = { scale: 1, tx: 0, ty: 0 };
const MAX_SCALE = 5;
const SNAP_TO_FIT = 1.08;
const RUBBER = 0.35;

export const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y);

/** Keeps the letter's point under the origin in place. */
function rescale({ scale, tx, ty }: View, origin: Point, next: number): View {
  const growth = next / scale;
  return { scale: next, tx: origin.x - (origin.x - tx) * growth, ty: origin.y - (origin.y - ty) * growth };
}

export const zoomTo = (view: View, origin: Point, scale: number) => rescale(view, origin, clamp(scale, 1, MAX_SCALE));

export const settledAbout = (view: View, origin: Point) =>
  zoomTo(view, origin, view.scale < SNAP_TO_FIT ? 1 : view.scale);

function keptInView({ scale, tx, ty }: View, { host, letter }: Boxes): View {
  const [spareWidth, spareHeight] = [host.width - letter.width * scale, host.height - letter.height * scale];
  return {
    scale,
    tx: spareWidth >= 0 ? spareWidth / 2 : clamp(tx, spareWidth, 0),
    ty: spareHeight >= 0 ? 0 : clamp(ty, spareHeight, 0),
  };
}

export const clampZoom = (view: View, boxes: Boxes) => (view.scale <= 1 ? IDENTITY : keptInView(view, boxes));

/** While fingers are down, the view may go past its limits, against resistance. */
export function stretched(start: View, origin: Point, growth: number, travel: Point, boxes: Boxes): View {
  const raw = start.scale * growth;
  const limit = clamp(raw, 1, MAX_SCALE);
  const scaled = rescale(start, origin, limit * (raw / limit) ** RUBBER);
  const free = { ...scaled, tx: scaled.tx + travel.x, ty: scaled.ty + travel.y };
  const kept = keptInView(free, boxes);
  return scaled.scale <= 1 ? kept : between(kept, free, RUBBER);
}

export function between(from: View, to: View, share: number): View {
  const part = (name: keyof View) => from[name] + (to[name] - from[name]) * share;
  return { scale: part('scale'), tx: part('tx'), ty: part('ty') };
}

/** A point of a document, which may be that of a zoomed frame, in the page's coordinates. */
export function toPagePoint({ clientX, clientY }: { clientX: number; clientY: number }, source: Document): Point {
  const frame = source === document ? undefined : source.defaultView?.frameElement;
  if (!frame) return { x: clientX, y: clientY };
  const { left, top, width } = frame.getBoundingClientRect();
  const ratio = frame.clientWidth ? width / frame.clientWidth : 1;
  return { x: left + clientX * ratio, y: top + clientY * ratio };
}

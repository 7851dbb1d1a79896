export interface Point {
  x: number;
  y: number;
}

const coordinates = (x: number, y: number) => `${x.toFixed(1)},${y.toFixed(1)}`;

/** A curve that is level at every point, so it never overshoots a real value. */
export function smoothPath(points: readonly Point[]): string {
  return points
    .map(({ x, y }, index) => {
      const previous = points[index - 1];
      if (!previous) return `M${coordinates(x, y)}`;
      const middle = (previous.x + x) / 2;
      return `C${coordinates(middle, previous.y)} ${coordinates(middle, y)} ${coordinates(x, y)}`;
    })
    .join(' ');
}

/** A curve that keeps its slope through the points of a rise or a fall, and is level only where it turns. */
export function flowingPath(points: readonly Point[]): string {
  const slope = (from?: Point, to?: Point) => from && to && (to.y - from.y) / (to.x - from.x);
  const tangents = points.map((point, index) => {
    const [before, after] = [slope(points[index - 1], point), slope(point, points[index + 1])];
    if (before === undefined || after === undefined) return before ?? after ?? 0;
    // The harmonic mean is never steep enough to overshoot.
    return before * after > 0 ? (2 * before * after) / (before + after) : 0;
  });
  return points
    .map(({ x, y }, index) => {
      const previous = points[index - 1];
      if (!previous) return `M${coordinates(x, y)}`;
      const reach = (x - previous.x) / 3;
      const leaving = coordinates(previous.x + reach, previous.y + reach * (tangents[index - 1] ?? 0));
      return `C${leaving} ${coordinates(x - reach, y - reach * (tangents[index] ?? 0))} ${coordinates(x, y)}`;
    })
    .join(' ');
}

/** A curve closed along a baseline. */
export function areaPath(points: readonly Point[], baseline: number, curve = smoothPath): string {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last) return '';
  return `${curve(points)} L${last.x.toFixed(1)},${baseline} L${first.x.toFixed(1)},${baseline} Z`;
}

/** Points in a 200 by 36 box, inset by 2. None for a short or flat series: a flat line would mislead. */
export function sparkPoints(series: readonly number[]): Point[] {
  const smallest = Math.min(...series);
  const range = Math.max(...series) - smallest;
  if (!(range > 0)) return [];
  return series.map((value, index) => ({
    x: 2 + (index / (series.length - 1)) * 196,
    y: 34 - ((value - smallest) / range) * 32,
  }));
}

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

/** The same curve, closed along a baseline. */
export function areaPath(points: readonly Point[], baseline: number): string {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last) return '';
  return `${smoothPath(points)} L${last.x.toFixed(1)},${baseline} L${first.x.toFixed(1)},${baseline} Z`;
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

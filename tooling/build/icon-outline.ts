export type Shape = [kind: string, attributes: Record<string, string>];

const FIRST_POINT = /^m\s*([+-]?(?:\d+\.?\d*|\.\d+))[\s,]*([+-]?(?:\d+\.?\d*|\.\d+))\s*(?=([\d.+-])?)/;

/** A path's own start counts from the corner; after another path it would count from where that one ended. */
function fromCorner(path: string): string {
  return path.replace(FIRST_POINT, (_start, x, y, more) => `M${x} ${y}${more ? 'l' : ''}`);
}

/** Without the traces of binary fractions. */
const short = (value: number) => Number(value.toFixed(3));

function outlineEllipse(cx: number, cy: number, rx: number, ry: number): string {
  const half = (width: number) => `a${rx} ${ry} 0 1 0 ${short(width)} 0`;
  return `M${short(cx - rx)} ${cy}${half(2 * rx)}${half(-2 * rx)}z`;
}

function outlineBox(x: number, y: number, width: number, height: number, radius: number): string {
  const corner = (right: number, down: number) =>
    radius ? `a${radius} ${radius} 0 0 1 ${right * radius} ${down * radius}` : '';
  const [across, along] = [short(width - 2 * radius), short(height - 2 * radius)];
  return (
    `M${short(x + radius)} ${y}h${across}${corner(1, 1)}v${along}${corner(-1, 1)}` +
    `h${-across}${corner(-1, -1)}v${-along}${corner(1, -1)}z`
  );
}

function outlineShape([kind, attributes]: Shape): string {
  const { d = '', points = '' } = attributes;
  const sized = (...names: string[]) => names.map((name) => Number(attributes[name] ?? 0));
  const [cx = 0, cy = 0, r = 0, rx = 0, ry = 0] = sized('cx', 'cy', 'r', 'rx', 'ry');
  const [x = 0, y = 0, width = 0, height = 0] = sized('x', 'y', 'width', 'height');

  switch (kind) {
    case 'path':
      return fromCorner(d);
    case 'circle':
      // A stroke leaves a hole in the smallest dots.
      return outlineEllipse(cx, cy, r, r) + (attributes.fill ? `M${cx} ${cy}h.01` : '');
    case 'ellipse':
      return outlineEllipse(cx, cy, rx, ry);
    case 'rect':
      return outlineBox(x, y, width, height, rx || ry);
    case 'line':
      return `M${sized('x1', 'y1').join(' ')}L${sized('x2', 'y2').join(' ')}`;
    case 'polyline':
      return `M${points}`;
    case 'polygon':
      return `M${points}z`;
    default:
      throw new Error(`An icon is drawn with a ${kind}, for which there is no outline yet.`);
  }
}

/** One path in place of an icon's circles, lines and boxes. A page draws a hundred icons before it shows its data. */
export function outlineOf(shapes: Shape[]): string {
  return shapes.map(outlineShape).join('');
}

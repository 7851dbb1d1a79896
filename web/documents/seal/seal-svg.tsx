/*
 * Renders a seal design as standalone SVG text. toSvg completes the raw design, has prepareSeal
 * lay it out into marks, settles the address that logo marks use, and draws each mark by its kind.
 * Marks keep the seal's own coordinates; ink, opacity, typeface and tilt sit on the group around
 * them, so a shape takes the ink as its fill unless it sets another.
 */
import { renderToString } from 'preact-render-to-string';
import type { ArcGlyph, Mark, Outline, TextLine } from './geometry/marks.ts';
import { artworkSize } from './geometry/seal-layout.ts';
import { inkify, prepareSeal } from './seal-materials.ts';
import { DESIGN_DPI, FONTS, normalizeSpec, type RawSealSpec, type SealSpec } from './seal-spec.ts';

/**
 * SVG's own 'middle' sits at half the height of a small x, so 'central' is used for the middle of
 * the letter box. Undefined leaves the attribute out, and the alphabetic baseline applies.
 */
const BASELINES = { alphabetic: undefined, middle: 'central', hanging: 'hanging' } as const;
/**
 * Pixels per design unit for the recoloured logo: a size of 40 is fitted into 160 pixels.
 */
const LOGO_SHARPNESS = 4;

const num = (value: number) => Number(value.toFixed(2));

function OutlineElement({ x, y, width, height, elliptic, radius, lineWidth, dashes, ink }: Outline & { ink: string }) {
  // The fill must be 'none' here, or the outline would inherit the group's ink and cover the seal.
  const stroke = {
    fill: 'none',
    stroke: ink,
    'stroke-width': num(lineWidth),
    'stroke-dasharray': dashes?.map(num).join(' '),
  };
  // An ellipse takes its centre and half-widths, so a box at x 10 and 100 wide gives cx 60 and rx
  // 50.
  if (elliptic) {
    return (
      <ellipse cx={num(x + width / 2)} cy={num(y + height / 2)} rx={num(width / 2)} ry={num(height / 2)} {...stroke} />
    );
  }
  return <rect x={num(x)} y={num(y)} width={num(width)} height={num(height)} rx={num(radius ?? 0)} {...stroke} />;
}

function Lettering({ mark }: { mark: TextLine | ArcGlyph }) {
  const look = {
    'font-size': num(mark.font.size),
    'font-weight': mark.font.bold ? 700 : 400,
    'font-style': mark.font.italic ? 'italic' : undefined,
    'dominant-baseline': BASELINES[mark.baseline],
  };
  if (mark.kind === 'glyph') {
    // Moving comes before turning, so that the glyph turns about its own anchor. SVG wants
    // degrees: a quarter turn of π/2 becomes 90.
    return (
      <g transform={`translate(${num(mark.x)} ${num(mark.y)}) rotate(${num((mark.angle * 180) / Math.PI)})`}>
        <text text-anchor="middle" {...look}>
          {mark.text}
        </text>
      </g>
    );
  }
  // Readers differ on whether the last letter gap counts; a place for each glyph keeps the line centred in all.
  return (
    <text
      x={mark.edges?.map(num).join(' ') ?? num(mark.x)}
      y={num(mark.y)}
      text-anchor={mark.edges ? 'start' : 'middle'}
      {...look}
    >
      {mark.text}
    </text>
  );
}

function MarkElement({ mark, ink, logoHref }: { mark: Mark; ink: string; logoHref: string }) {
  switch (mark.kind) {
    case 'outline':
      return <OutlineElement {...mark} ink={ink} />;
    case 'rule':
      return (
        <line
          x1={num(mark.x)}
          y1={num(mark.y)}
          x2={num(mark.x + mark.length)}
          y2={num(mark.y)}
          stroke={ink}
          stroke-width={num(mark.lineWidth)}
        />
      );
    case 'star':
      return <polygon points={mark.points.map(({ x, y }) => `${num(x)},${num(y)}`).join(' ')} />;
    case 'logo':
      return (
        <image x={num(mark.x)} y={num(mark.y)} width={num(mark.width)} height={num(mark.height)} href={logoHref} />
      );
    default:
      return <Lettering mark={mark} />;
  }
}

function markHref(spec: SealSpec, logo: HTMLImageElement | undefined): string {
  if (!logo || !spec.logo.mono) return logo?.src ?? '';
  try {
    // toDataURL throws when the canvas holds a picture from another origin that did not permit it;
    // the logo then appears in its own colours.
    return inkify(logo, spec.logo.size * LOGO_SHARPNESS, spec.ink).toDataURL();
  } catch {
    return logo.src;
  }
}

/** The design as a vector file at its printed size: tilted and translucent like the bitmap, but without texture. */
export async function toSvg(raw: RawSealSpec): Promise<{ svg: string }> {
  const spec = normalizeSpec(raw);
  const { marks, logo } = await prepareSeal(spec);
  const logoHref = markHref(spec, logo);
  const { width, height } = artworkSize(spec);
  // Works from right to left: the seal's centre goes to the origin, the seal tilts about it, and
  // the centre then moves to the middle of the artwork.
  const placement = `translate(${width / 2} ${height / 2}) rotate(${spec.fx.rotate}) translate(${-spec.w / 2} ${-spec.h / 2})`;

  // The viewBox counts design units and the width and height inches, so artwork 300 units wide
  // prints 2 inches across.
  const svg = renderToString(
    <svg
      xmlns="http://www.w3.org/2000/svg"
      width={`${num(width / DESIGN_DPI)}in`}
      height={`${num(height / DESIGN_DPI)}in`}
      viewBox={`0 0 ${width} ${height}`}
    >
      <g
        transform={placement}
        opacity={spec.fx.opacity}
        fill={spec.ink}
        font-family={FONTS[spec.font]}
        {...{ 'xml:space': 'preserve' }}
      >
        {marks.map((mark) => (
          <MarkElement mark={mark} ink={spec.ink} logoHref={logoHref} />
        ))}
      </g>
    </svg>,
  );
  return { svg };
}

/*
 * Keeps the catalogue of document designs and turns a design's key and a brand colour into shapes,
 * a border, text positions and colours. `designForType` settles which key a document may have;
 * `letterheadOf` then finds the design, puts the brand colour in place of the red and gathers the
 * rest from tables under the same key. An unknown key ends at the flagship in both. A design that
 * is missing from the shape or alignment table still works, with a plain band and text on the
 * left.
 */
import { isLetter } from './document-types.ts';

/**
 * Also the mark of a colour that the brand may replace. `letterheadOf` compares strings exactly,
 * so the same red typed in lower case would stay red.
 */
const RED = '#D4273B';
const WHITE = '#ffffff';

export interface Design {
  key: string;
  name: string;
  desc: string;
  descSw: string;
  headerBg: string;
  headerFg: string;
  bodyFg: string;
  /**
   * Either `none`, or a style first and a colour last, since `borderOf` reads the two ends: `solid
   * 1px #ddd` is one line in `#ddd`.
   */
  borderStyle: string;
  fontHint: 'Serif' | 'Sans-Serif';
  letterOnly?: boolean;
}

const PLAIN = { headerBg: WHITE, borderStyle: 'none', fontHint: 'Sans-Serif' } as const;
/**
 * Spreads come first here and in the designs below, so that a later field wins: this white header
 * turns red.
 */
const BANDED = { ...PLAIN, headerBg: RED, headerFg: WHITE, bodyFg: '#273245' } as const;

const FLAGSHIP: Design = {
  ...PLAIN,
  key: 'vexla_classic',
  name: 'Vexla Classic',
  desc: 'vertical brand block, stacked address right',
  descSw: 'Ukanda wima wa rangi, anwani kulia',
  headerFg: RED,
  bodyFg: '#1a1a1a',
};

export const TEMPLATES: readonly Design[] = [
  FLAGSHIP,
  {
    ...PLAIN,
    key: 'executive',
    name: 'Executive',
    desc: 'Navy header, gold accents',
    descSw: 'Kichwa cha bluu, nakshi za dhahabu',
    headerBg: '#1B2E5A',
    headerFg: '#C9A84C',
    bodyFg: '#1B2E5A',
    fontHint: 'Serif',
  },
  {
    ...PLAIN,
    key: 'executive_balance',
    name: 'Executive Balance',
    desc: 'Right-aligned address, teal accent line',
    descSw: 'Anwani kulia, mstari wa kijani',
    headerFg: '#0f766e',
    bodyFg: '#111111',
  },
  {
    key: 'classic',
    name: 'Classic',
    desc: 'Traditional serif layout',
    descSw: 'Mpangilio wa jadi',
    headerBg: '#FDFAF5',
    headerFg: '#5C3A1E',
    bodyFg: '#3A2010',
    borderStyle: 'double #8B4513',
    fontHint: 'Serif',
  },
  { ...BANDED, key: 'modern', name: 'Modern', desc: 'Bold brand color header', descSw: 'Kichwa cha rangi ya kampuni' },
  {
    ...PLAIN,
    key: 'minimal',
    name: 'Minimal',
    desc: 'Clean, subtle lines',
    descSw: 'Mistari myepesi na safi',
    headerFg: '#333333',
    bodyFg: '#444444',
    borderStyle: 'solid 1px #ddd',
  },
  {
    key: 'formal',
    name: 'Formal',
    desc: 'Double-border, legal style',
    descSw: 'Fremu mbili, mtindo wa kisheria',
    headerBg: '#f5f5f5',
    headerFg: '#111111',
    bodyFg: '#1a1a1a',
    borderStyle: 'double #1a1a1a',
    fontHint: 'Serif',
  },
  {
    ...BANDED,
    key: 'letterhead_geometric',
    name: 'Geometric',
    desc: 'Angled brand color block (letters)',
    descSw: 'Umbo la pembe (barua)',
    letterOnly: true,
  },
  {
    ...BANDED,
    key: 'letterhead_wave',
    name: 'Wave',
    desc: 'Brand-color curve sweep (letters)',
    descSw: 'Wimbi la rangi (barua)',
    letterOnly: true,
  },
  {
    ...BANDED,
    key: 'letterhead_ribbon',
    name: 'Ribbon',
    desc: 'Twin-band color ribbon (letters)',
    descSw: 'Utepe wa rangi mbili (barua)',
    letterOnly: true,
  },
];

export const findDesign = (key: string | undefined) => TEMPLATES.find((design) => design.key === key);

/** A design for letters gives way to the flagship on any other document. */
export function designForType(key: string, typeKey: string): string {
  const design = findDesign(key);
  // `letterhead_wave` on a document that is no letter gives `vexla_classic`, and so does a key
  // that no design has.
  return design && (!design.letterOnly || isLetter(typeKey)) ? key : FLAGSHIP.key;
}

/** #D4273B becomes #b6091d. */
function darken(colour: string): string {
  const channels = /^#?([\da-f]{2})([\da-f]{2})([\da-f]{2})$/iu.exec(colour)?.slice(1);
  // Each channel drops by 30 and stops at zero. The padding keeps two digits: `27` is 39, which
  // leaves 9 and is written `09`.
  const lowered = channels?.map((channel) =>
    Math.max(0, Number.parseInt(channel, 16) - 30)
      .toString(16)
      .padStart(2, '0'),
  );
  // A colour that is not six hex digits comes out as black.
  return `#${lowered?.join('') ?? '000'}`;
}

/** Millimetres on an A4 page. */
export type Point = [x: number, y: number];

export interface Shape {
  points: Point[];
  fill: string;
}

/** What both the thumbnail and the PDF draw of a design. */
export interface Letterhead {
  design: Design;
  shapes: Shape[];
  /** The page's border: how far each of its lines stands from the edge. */
  border: { insets: number[]; colour: string };
  align: 'left' | 'center' | 'right';
  logoX: number;
  nameX: number;
  nameColour: string;
  contactColour: string;
  /** For the heading and the footer, on white. */
  accent: string;
}

/**
 * Without the last argument the box spans the page's full width of 210.
 */
function box(fill: string, top: number, bottom: number, [left, right] = [0, 210]): Shape {
  return {
    fill,
    points: [
      [left, top],
      [right, top],
      [right, bottom],
      [left, bottom],
    ],
  };
}

function wave(fill: string, depth: number): Shape {
  // 43 points at steps of 5 run from 210 down to 0, so the curve meets both edges of the page. It
  // strays at most 3.5 from `depth`.
  const edge = Array.from({ length: 43 }, (_, step): Point => [
    210 - step * 5,
    depth + 3.5 * Math.sin(step / 6.7 + 3.4),
  ]);
  // The top edge runs left to right and the curve comes back right to left; with the curve the
  // other way round the outline would cross itself.
  return { fill, points: [[0, 0], [210, 0], ...edge] };
}

/**
 * Where two shapes overlap, the darker one is listed first, to lie beneath. In the wave, depths of
 * 39 and 36 leave a dark strip about 3 deep showing.
 */
function shapesOf(key: string, ground: string, accent: string): Shape[] {
  const shapes: Record<string, Shape[]> = {
    vexla_classic: [box(accent, 0, 36, [0, 9]), box(accent, 38, 38.4, [20, 190])],
    executive: [box(ground, 0, 37), box('#C9A84C', 37, 38.4)],
    executive_balance: [box(accent, 37, 38, [20, 190])],
    classic: [box(ground, 9, 37, [9, 201]), box(accent, 37, 37.5, [20, 190]), box(accent, 38.3, 38.5, [20, 190])],
    minimal: [box('#dddddd', 37, 37.3, [20, 190])],
    formal: [box(ground, 9, 37, [9, 201]), box(accent, 37, 37.8, [9, 201])],
    letterhead_geometric: [
      {
        fill: darken(ground),
        points: [
          [150, 0],
          [210, 0],
          [210, 14],
          [186, 42],
          [150, 36],
        ],
      },
      {
        fill: ground,
        points: [
          [0, 0],
          [200, 0],
          [172, 38],
          [0, 38],
        ],
      },
    ],
    letterhead_wave: [wave(darken(ground), 39), wave(ground, 36)],
    letterhead_ribbon: [box(ground, 0, 35), box(darken(ground), 36, 40)],
  };
  // `modern` has no entry of its own and takes this full-width band.
  return shapes[key] ?? [box(ground, 0, 38)];
}

function borderOf({ borderStyle }: Design): Letterhead['border'] {
  const colour = borderStyle.split(' ').at(-1) ?? '';
  // Here `colour` is the word `none`, which does no harm as long as there are no insets to draw.
  if (borderStyle === 'none') return { insets: [], colour };
  return { insets: borderStyle.startsWith('double') ? [6, 7.4] : [6], colour };
}

const PLACES = {
  left: { align: 'left', logoX: 20, nameX: 44 },
  center: { align: 'center', logoX: 20, nameX: 105 },
  right: { align: 'right', logoX: 20, nameX: 190 },
} as const;

const ALIGNMENTS: Record<string, Letterhead['align']> = {
  vexla_classic: 'right',
  executive_balance: 'right',
  classic: 'center',
  formal: 'center',
};

/** The company's own colour takes the place of the red. */
export function letterheadOf(key: string | undefined, brandColour = ''): Letterhead {
  const design = findDesign(key) ?? FLAGSHIP;
  // Only a `#` with six hex digits counts as a brand colour; anything else, the empty default
  // included, leaves the red in place.
  const branded = (colour: string) => (colour === RED && /^#[\da-f]{6}$/iu.test(brandColour) ? brandColour : colour);
  // Judged by the design's own colours before branding, so a pale brand colour still counts as a
  // dark header.
  const isDark = design.headerBg === RED || design.key === 'executive';
  // On a dark header the text colour may be white, which would vanish on the white page, so the
  // accent takes the header's ground instead.
  const accent = branded(isDark ? design.headerBg : design.headerFg);
  return {
    design,
    accent,
    shapes: shapesOf(design.key, branded(design.headerBg), accent),
    border: borderOf(design),
    nameColour: branded(design.headerFg),
    contactColour: isDark ? '#f3f4f6' : '#6b7280',
    ...PLACES[ALIGNMENTS[design.key] ?? 'left'],
  };
}

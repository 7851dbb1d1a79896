/*
 * Draws the small pictures that stand for coffee units, forms and product forms. Each picture is a
 * list of SVG pieces on a 32 by 32 grid, built once from a few helpers and looked up by id in
 * StageArt. Later pieces are painted over earlier ones, so the order within a list matters.
 */
import type { ComponentChildren } from 'preact';
import '../../shared-mode/shared-mode.css';

/**
 * The shared colours below keep a material alike from one picture to the next; a change here shows
 * in each picture that uses it.
 */
const INK = '#33302c';
const JUTE = '#c9a66b';
const METAL = '#98a1aa';
const WATER = '#4a9fd8';
const SUN = '#f5c033';
const BRICK = '#b5593c';
const PAPER = '#f3ecdc';
const LEAF = '#4f9a4a';

/** A product form has the same body and seam in every picture. */
const BEANS = {
  parchment: ['#e3cf9f', '#a98d55'],
  wet: ['#f4ecd2', '#c9b98a'],
  buni: ['#4a2e22', '#2b1912'],
  green: ['#9aad86', '#5c7050'],
  roasted: ['#7a4a2b', '#3f2312'],
} as const;

/**
 * The colour of ground coffee, used as well for the warehouse doorway and the coffee in the cup.
 */
const GROUND = '#46291a';

/**
 * Draws a bean centred on x and y. It is scaled first, then tilted by 25 degrees and moved last,
 * so size does not shift its place. At size 1 it is 8 wide and 11 high before the tilt; at 2.4
 * that is 19.2 by 26.4, which still fits the grid.
 */
function bean(form: keyof typeof BEANS, x: number, y: number, size = 1) {
  const [body, seam] = BEANS[form];
  return (
    <g transform={`translate(${x} ${y}) rotate(25) scale(${size})`}>
      <ellipse rx="4" ry="5.5" fill={body} />
      <path d="M0-5C-2.2-2 2.2 2 0 5" fill="none" stroke={seam} stroke-linecap="round" />
    </g>
  );
}

/**
 * A filled area without an outline.
 */
const shape = (d: string, fill: string) => <path d={d} fill={fill} />;
/**
 * An open stroke. The fill is switched off because SVG would otherwise fill the area that a bent
 * line encloses with black.
 */
const line = (d: string, stroke: string) => (
  <path d={d} fill="none" stroke={stroke} stroke-width="1.6" stroke-linecap="round" />
);
const disc = (cx: number, cy: number, r: number, fill: string) => <circle cx={cx} cy={cy} r={r} fill={fill} />;
/**
 * Here x is the left edge and not the centre. The sack is 14 wide and runs from 14 to 29 in
 * height, so sack(1) and sack(17) stand side by side and end at 15 and 31.
 */
const sack = (x: number) => shape(`M${x + 2} 14h10l2 12q0 3-3 3h-8q-3 0-3-3z`, JUTE);
/**
 * A slab at height 24 on two legs. It is a list, to be spread into a picture, and beans at height
 * 19 lie just above it.
 */
const bed = [shape('M2 24h28v2.5H2z', JUTE), line('M6 27v3M26 27v3', INK)];
/**
 * The wheels come last so that they cover the lower edge of the body and the cab. It fills the
 * lower half, which leaves the space above 13 for a bean or an arrow.
 */
const lorry = [
  shape('M2 15h18v9H2z', METAL),
  shape('M21 13h5l4 6v5h-9z', JUTE),
  disc(8, 25, 3, INK),
  disc(24, 25, 3, INK),
];

/**
 * Keyed by record type, tab or product form. The type is partial, so a lookup may give undefined.
 */
const PICTURES: Partial<Record<string, ComponentChildren[]>> = {
  'coffee-advances': [
    shape('M6 3h20v26H6z', PAPER),
    line('M10 9h12M10 13h12M10 17h6', INK),
    disc(21, 23, 3.5, '#d2302c'),
    shape('M21 20q1-5 6-4q-1 4-6 4', LEAF),
  ],
  'coffee-cherry-intake': [
    line('M11 17L17 6l4 12', LEAF),
    shape('M17 6q5-6 12-1q-5 6-12 1', LEAF),
    disc(22, 23, 6, '#a11f22'),
    disc(10, 22, 6.5, '#d2302c'),
  ],
  'coffee-wet-mill': [
    shape('M3 17h26l-3 12H6z', WATER),
    shape('M16 2q5 7 0 9q-5-2 0-9', WATER),
    bean('wet', 11, 20, 0.9),
    bean('wet', 21, 21, 0.9),
  ],
  'coffee-drying': [
    disc(23, 8, 5.5, SUN),
    bean('parchment', 8, 19, 0.85),
    bean('parchment', 16, 19, 0.85),
    bean('parchment', 24, 19, 0.85),
    ...bed,
  ],
  'coffee-parchment-intake': [
    shape('M7 14h18l3 13q0 3-3 3H7q-3 0-3-3z', JUTE),
    bean('parchment', 12, 10),
    bean('parchment', 20, 10),
  ],
  'coffee-redry': [
    disc(9, 8, 5, SUN),
    shape('M24 3q5 7 0 9q-5-2 0-9', WATER),
    bean('parchment', 12, 19, 0.85),
    bean('parchment', 21, 19, 0.85),
    ...bed,
  ],
  'coffee-warehouse-intake': [
    shape('M4 13h24v16H4z', BRICK),
    shape('M1 14L16 3l15 11z', INK),
    shape('M10 17h12v12H10z', GROUND),
    bean('parchment', 16, 23, 0.9),
  ],
  'coffee-milling': [
    shape('M3 3h16l-3 6h4v16H2V9h4z', METAL),
    disc(11, 17, 5, INK),
    shape('M20 15l6 3v3l-6-2z', METAL),
    bean('green', 26, 26, 0.9),
  ],
  'coffee-grading': [
    shape('M3 14h26v4H3z', METAL),
    line('M9 15v2M16 15v2M23 15v2', INK),
    bean('green', 10, 8),
    bean('green', 22, 8),
    bean('green', 12, 25, 0.6),
    bean('green', 20, 25, 0.6),
  ],
  'coffee-cupping': [
    shape('M4 13h20v7q0 8-10 8T4 20z', METAL),
    shape('M6 13h16v3H6z', GROUND),
    line('M24 16q7 2 0 7', METAL),
    line('M11 4q-2 3 0 6M17 4q-2 3 0 6', METAL),
  ],
  'coffee-roasting': [
    shape('M16 30q-11-1-8-11q2 3 4 2q0-5 4-7q4 3 4 7q2 1 4-2q3 10-8 11', BRICK),
    disc(16, 25, 3.5, SUN),
    bean('roasted', 11, 8),
    bean('roasted', 21, 8),
  ],
  'coffee-grinding': [
    shape('M8 6h16l-5 9h-6z', METAL),
    line('M16 6V3h10', INK),
    shape('M3 30q7-13 13-13t13 13z', GROUND),
  ],
  'coffee-sale': [shape('M1 7h17v11H1z', LEAF), disc(9.5, 12.5, 3.2, '#2f6b2f'), sack(17), bean('green', 24, 12, 0.9)],
  'coffee-external-purchase': [bean('green', 11, 10), ...lorry],
  'coffee-farmers': [
    disc(16, 13, 6, BEANS.roasted[0]),
    shape('M5 10l7-2q4-8 8 0l7 2z', JUTE),
    shape('M5 30q1-10 11-10t11 10z', LEAF),
  ],
  'coffee-weighbridge': [
    shape('M0 28h32v3H0z', INK),
    sack(4),
    shape('M23 12h2v16h-2z', METAL),
    disc(24, 9, 6, METAL),
    line('M24 9l3-3', INK),
  ],
  'coffee-releases': [
    shape('M2 20h28l-4 7H6z', INK),
    shape('M7 12h9v8H7z', BRICK),
    shape('M17 12h8v8h-8z', JUTE),
    line('M2 29q4-3 7 0t7 0t7 0t7 0', WATER),
  ],
  'coffee-movements': [line('M5 8h16m-4-4l4 4l-4 4', LEAF), ...lorry],
  'coffee-bagging': [
    sack(1),
    sack(17),
    bean('green', 8, 22, 0.7),
    bean('green', 24, 22, 0.7),
    line('M4 13h8M20 13h8', INK),
  ],
  parchment: [bean('parchment', 16, 16, 2.4)],
  green: [bean('green', 16, 16, 2.4)],
  buni: [bean('buni', 10, 19, 1.6), bean('buni', 22, 13, 1.6)],
};

/**
 * Lets a caller ask first, since StageArt would still draw an empty frame for an id without a
 * picture.
 */
export const hasPicture = (id: string) => id in PICTURES;

/** The picture of a unit, a form or a product form. */
export function StageArt({ id }: { id: string }) {
  // Hidden from screen readers and kept out of the tab order, so the text beside a picture has to
  // carry its meaning.
  return (
    <svg class="mf-stage-art" viewBox="0 0 32 32" aria-hidden="true" focusable="false">
      {PICTURES[id]}
    </svg>
  );
}

import { clamp } from '#contract/numbers.ts';

const VERSION = 1;

/** Design units to the inch: a seal 350 wide prints 59 mm across. */
export const DESIGN_DPI = 150;

export const FONTS = {
  sans: "Arial, Helvetica, 'Liberation Sans', sans-serif",
  condensed: "'Arial Narrow', 'Roboto Condensed', 'Liberation Sans Narrow', sans-serif-condensed, Arial, sans-serif",
  serif: "'Times New Roman', 'Liberation Serif', 'Noto Serif', serif",
  mono: "'Courier New', 'Liberation Mono', monospace",
};

const FONT_KEYS = ['sans', 'condensed', 'serif', 'mono'] as const;
const SHAPES = ['rect', 'rounded', 'oval', 'circle'] as const;
const ROW_KINDS = ['text', 'rule', 'logo', 'date', 'logo-date'] as const;

export interface SealLettering {
  text: string;
  size: number;
  bold: boolean;
  italic?: boolean;
  spacing: number;
  /** `upper` or `none`. */
  caps: string;
}

export interface SealRow extends SealLettering {
  kind: (typeof ROW_KINDS)[number];
  /** A rule's length, as a share of the room that its row has. */
  ruleWidth?: number;
}

/** A seal's design. Every length and font size is in design units. */
export interface SealSpec {
  v: number;
  shape: (typeof SHAPES)[number];
  w: number;
  h: number;
  ink: string;
  font: (typeof FONT_KEYS)[number];
  border: { style: string; width: number; gap: number; inner: boolean; innerGap: number; radius: number };
  lines: SealRow[];
  arcTop: SealLettering;
  arcBottom: SealLettering;
  stars: boolean;
  /** `slot` is `none`, `inline` or `center`; `mono` prints the mark's silhouette in ink. */
  logo: { url: string; size: number; slot: string; mono: boolean };
  /** An empty `value` is the day of rendering. */
  date: { show: boolean; value: string; format: string; size: number; bold: boolean; spacing: number; box: boolean };
  fx: { rotate: number; distress: number; opacity: number; seed: number };
}

type SubRecord = 'border' | 'arcTop' | 'arcBottom' | 'logo' | 'date' | 'fx';
export type RawSealRow = Partial<Omit<SealRow, 'kind'>> & { kind?: string; rule?: boolean };

/** A design as a preset builds it or the settings hold it: anything may be missing or out of range. */
export type RawSealSpec = { [Field in Exclude<keyof SealSpec, SubRecord | 'lines'>]?: unknown } & {
  [Field in SubRecord]?: Partial<SealSpec[Field]>;
} & { lines?: RawSealRow[] };

export function normalizeRow({ rule, ...row }: RawSealRow): SealRow {
  const kind = ROW_KINDS.find((known) => known === row.kind) ?? (!row.kind && rule ? 'rule' : 'text');
  return { text: '', size: 14, bold: false, italic: false, spacing: 0, caps: 'none', ...row, kind };
}

export function normalizeSpec(given?: RawSealSpec | null): SealSpec {
  const raw = given ?? {};
  const shape = SHAPES.find((known) => known === raw.shape) ?? 'rect';
  const w = clamp(Number(raw.w) || 340, 120, 700);
  const fx = { rotate: -2, distress: 0.3, opacity: 0.92, seed: 20_260_824, ...raw.fx };
  return {
    ...raw,
    v: VERSION,
    shape,
    w,
    h: shape === 'circle' ? w : clamp(Number(raw.h) || 200, 80, 700),
    ink: typeof raw.ink === 'string' && /^#[\da-f]{3,8}$/i.test(raw.ink) ? raw.ink : '#1F3A93',
    font: FONT_KEYS.find((known) => known === raw.font) ?? 'sans',
    border: { style: 'double', width: 3, gap: 5, inner: false, innerGap: 7, radius: 12, ...raw.border },
    lines: Array.isArray(raw.lines) ? raw.lines.map((row) => normalizeRow(row ?? {})) : [],
    arcTop: { text: '', size: 17, bold: true, spacing: 1.5, caps: 'upper', ...raw.arcTop },
    arcBottom: { text: '', size: 13, bold: false, spacing: 1.2, caps: 'upper', ...raw.arcBottom },
    stars: Boolean(raw.stars),
    logo: { url: '', size: 40, slot: 'none', mono: true, ...raw.logo },
    date: {
      show: false,
      value: '',
      format: 'DD MMM YYYY',
      size: 14,
      bold: true,
      spacing: 1.5,
      box: false,
      ...raw.date,
    },
    fx: {
      ...fx,
      rotate: clamp(Number(fx.rotate) || 0, -25, 25),
      distress: clamp(Number(fx.distress) || 0, 0, 1),
      opacity: clamp(Number(fx.opacity) || 1, 0.3, 1),
    },
  };
}

export function isRound({ shape }: SealSpec): boolean {
  return shape === 'oval' || shape === 'circle';
}

/*
 * Stacks the seal's text, rules, logo and date inside the border. Each row first becomes a block
 * that knows its height but not its place. The heights together settle the gap and the first top,
 * and only then can a block be asked for its marks, because the width it may fill depends on where
 * it lands.
 */
import { sumBy } from '#contract/money.ts';
import { clamp } from '#contract/numbers.ts';
import { formatSealDate } from '../seal-date.ts';
import { isRound, type SealRow, type SealSpec } from '../seal-spec.ts';
import { borderWidth } from './borders.ts';
import { centredLine, setText, trackedWidth } from './lettering.ts';
import type { Mark, Measure } from './marks.ts';

const LINE_HEIGHT = 1.24;
const SMALLEST_TEXT = 5;
const LOGO_TO_DATE = 10;
const RULE_HEIGHT = 5;
const WIDEST_GAP = 9;

export interface RowSetting {
  spec: SealSpec;
  measure: Measure;
  /** From the artwork's edge to the room that the rows have. */
  inset: number;
  /** The fitted size of the logo, when there is one to draw. */
  logo: { width: number; height: number } | undefined;
}

interface Block {
  height: number;
  /** `room` is the width available between the borders at that height. */
  marksAt(top: number, room: number): Mark[];
}

/** A round seal narrows its rows toward the top and the bottom. */
function widthAt({ spec, inset }: RowSetting, top: number, height: number): number {
  if (!isRound(spec)) return spec.w - 2 * inset - 12;
  // The row's edge farther from the middle decides, as the ellipse is narrower there. In a circle
  // of 160 with inset 20, a row from 40 to 60 has `farthest` 40, a share of 1 - (40 / 60)² = 0.556
  // and so a width of about 83.
  const farthest = Math.max(Math.abs(top - spec.h / 2), Math.abs(top + height - spec.h / 2));
  const share = 1 - (farthest / (spec.h / 2 - inset)) ** 2;
  return share <= 0 ? 0 : 2 * (spec.w / 2 - inset) * Math.sqrt(share) - 6;
}

function textBlock(row: SealRow, { spec, measure }: RowSetting): Block | undefined {
  const line = setText(row);
  if (!line.text) return undefined;
  return {
    height: line.size * LINE_HEIGHT,
    marksAt(top, room) {
      const width = trackedWidth(line, measure);
      // Text 120 wide at size 14 shrinks to 10.5 in a room of 90. A room of zero or less gives
      // nothing to fit to, so the size stays. The block keeps its unshrunk height, since the stack
      // is already settled by then.
      const size = room > 0 && width > room ? Math.max(SMALLEST_TEXT, (line.size * room) / width) : line.size;
      const fitted = { ...line, size, spacing: (line.spacing * size) / line.size };
      return [centredLine(fitted, { x: spec.w / 2, y: top + 0.98 * size }, 'alphabetic', measure)];
    },
  };
}

function ruleBlock(row: SealRow, { spec }: RowSetting): Block {
  return {
    height: RULE_HEIGHT,
    marksAt(top, room) {
      const length = Math.max(0, room) * (row.ruleWidth || 0.9);
      const lineWidth = Math.max(1, 0.5 * borderWidth(spec));
      return [{ kind: 'rule', x: (spec.w - length) / 2, y: top + RULE_HEIGHT / 2, length, lineWidth }];
    },
  };
}

function logoBlock({ spec, logo }: RowSetting): Block | undefined {
  return (
    logo && { height: logo.height, marksAt: (top) => [{ kind: 'logo', x: (spec.w - logo.width) / 2, y: top, ...logo }] }
  );
}

/** The date, after the logo when the setting has one. */
function dateBlock(setting: RowSetting): Block | undefined {
  const { spec, measure, logo } = setting;
  const { date } = spec;
  // A date row whose date is hidden still shows the logo meant to stand beside it.
  if (!date.show) return logoBlock(setting);

  const line = setText({ ...date, text: formatSealDate(date.value, date.format), caps: 'none', italic: false });
  const width = trackedWidth(line, measure);
  const lead = logo ? logo.width + LOGO_TO_DATE : 0;
  // Logo and date are centred as one group. On a seal 160 wide, a logo of 30 and a date of 60
  // start at (160 - 40 - 60) / 2 = 30, which puts the date's centre at 100.
  const start = (spec.w - lead - width) / 2;
  const height = Math.max(line.size * (date.box ? 1.9 : LINE_HEIGHT), logo?.height ?? 0);
  return {
    height,
    marksAt(top) {
      const y = top + height / 2;
      const marks: Mark[] = [centredLine(line, { x: start + lead + width / 2, y }, 'middle', measure)];
      if (logo) marks.push({ kind: 'logo', x: start, y: y - logo.height / 2, ...logo });
      if (date.box) {
        const frame = { x: start + lead - 7, y: y - 0.82 * line.size, width: width + 14, height: 1.64 * line.size };
        marks.push({ kind: 'outline', ...frame, lineWidth: Math.max(1, 0.45 * borderWidth(spec)) });
      }
      return marks;
    },
  };
}

/** A logo or a date that is switched on shows even when no row was made for it. */
function blocksOf(setting: RowSetting): Block[] {
  const { lines, logo, date } = setting.spec;
  const has = (...kinds: SealRow['kind'][]) => lines.some((row) => kinds.includes(row.kind));
  const hasDateRow = has('date', 'logo-date');
  const isInline = logo.slot === 'inline' && (hasDateRow || date.show);
  // The logo goes into just one of these two settings, so it cannot appear both beside the date
  // and in a row of its own.
  const besideDate = { ...setting, logo: isInline ? setting.logo : undefined };
  const alone = { ...setting, logo: isInline ? undefined : setting.logo };

  const rows = lines.map((row) => {
    if (row.kind === 'text') return textBlock(row, setting);
    if (row.kind === 'rule') return ruleBlock(row, setting);
    return row.kind === 'logo' ? logoBlock(alone) : dateBlock(besideDate);
  });
  // A logo without a row goes on top and a date without one at the bottom. Blocks with nothing to
  // draw are dropped here, so they take no gap.
  const blocks = [has('logo') ? undefined : logoBlock(alone), ...rows, hasDateRow ? undefined : dateBlock(besideDate)];
  return blocks.filter((block) => block !== undefined);
}

/** Stacks the rows about the middle of the seal, with as much air between them as there is room for. */
export function rowMarks(setting: RowSetting): Mark[] {
  const blocks = blocksOf(setting);
  const filled = sumBy(blocks, (block) => block.height);
  // Dividing by three more than the number of blocks leaves air above and below the stack too: 40
  // spare units and 3 blocks give gaps of 6.7. Rows too tall for the room get no gap and spill
  // evenly past both ends.
  const gap = clamp((setting.spec.h - 2 * setting.inset - filled) / (blocks.length + 3), 0, WIDEST_GAP);

  let top = (setting.spec.h - filled - gap * (blocks.length - 1)) / 2;
  return blocks.flatMap((block) => {
    const marks = block.marksAt(top, widthAt(setting, top, block.height));
    top += block.height + gap;
    return marks;
  });
}

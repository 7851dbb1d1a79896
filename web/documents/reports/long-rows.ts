import { sumBy } from '#contract/money.ts';
import { failureText, type Result, succeed } from '#core/requests/request.ts';
import { pause } from '#core/time/pause.ts';
import type { LongRows, ReportSection } from './report.ts';

type SomeRows = Pick<ReportSection, 'rows' | 'rowKinds'>;

/** As many records as an output asks for at once, unless the rows say otherwise. */
const PORTION = 1000;
/** An output writes as many between two turns of the page. */
const ROWS_IN_A_TURN = 500;

export const rowsInHand = ({ rows, rowKinds }: SomeRows): LongRows => ({
  total: rows.length,
  read: (offset, limit) => {
    const end = offset + limit;
    return Promise.resolve(succeed({ rows: rows.slice(offset, end), rowKinds: rowKinds?.slice(offset, end) }));
  },
});

/** One table of several stretches, in their order. */
export function joinRows(stretches: readonly LongRows[]): LongRows {
  return {
    total: sumBy(stretches, ({ total }) => total),
    portion: stretches.reduce((most, { portion = 0 }) => Math.max(most, portion), 0) || undefined,
    async read(offset, limit) {
      const wanted: Promise<Result<SomeRows>>[] = [];
      let start = 0;
      for (const { total, read } of stretches) {
        const [from, to] = [Math.max(offset - start, 0), Math.min(offset + limit - start, total)];
        if (from < to) wanted.push(read(from, to - from));
        start += total;
      }
      return joined(await Promise.all(wanted));
    },
  };
}

function joined(parts: readonly Result<SomeRows>[]): Result<SomeRows> {
  const [rows, rowKinds]: [SomeRows['rows'], NonNullable<SomeRows['rowKinds']>] = [[], []];
  for (const part of parts) {
    if (!part.ok) return part;
    for (const [place, row] of part.data.rows.entries()) {
      rows.push(row);
      rowKinds.push(part.data.rowKinds?.[place]);
    }
  }
  return succeed({ rows, rowKinds: rowKinds.some(Boolean) ? rowKinds : undefined });
}

/**
 * All rows of a table, some at a time, for an output. The page answers between them. Throws when some cannot be read.
 */
export async function* portionsOf({ rows, rowKinds, longRows }: ReportSection): AsyncGenerator<SomeRows> {
  const { total, read: readRows, portion: size = PORTION } = longRows ?? rowsInHand({ rows, rowKinds });
  for (let start = 0; start < total; start += size) {
    const portion = await readRows(start, size);
    if (!portion.ok) throw new Error(failureText(portion));
    const { rows: read, rowKinds: kinds } = portion.data;
    for (let first = 0; first < read.length; first += ROWS_IN_A_TURN) {
      const end = first + ROWS_IN_A_TURN;
      await pause(0);
      yield { rows: read.slice(first, end), rowKinds: kinds?.slice(first, end) };
    }
  }
}

async function wholeSection<Section extends ReportSection>(section: Section): Promise<Section> {
  if (!section.longRows) return section;
  const portions: Result<SomeRows>[] = [];
  for await (const portion of portionsOf(section)) portions.push(succeed(portion));
  const all = joined(portions);
  return all.ok ? { ...section, ...all.data, longRows: undefined } : section;
}

/** Sections with all of their rows. Rejects when some cannot be read. */
export async function wholeSections(sections: readonly ReportSection[]): Promise<ReportSection[]> {
  const whole: ReportSection[] = [];
  for (const section of sections) whole.push(await wholeSection(section));
  return whole;
}

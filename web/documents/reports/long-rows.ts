import { sumBy } from '#contract/money.ts';
import { failureText, type Result, succeed } from '#core/requests/request.ts';
import { pause } from '#core/time/pause.ts';
import type { LongRows, Report, ReportSection } from './report.ts';

type SomeRows = Pick<ReportSection, 'rows' | 'rowKinds'>;

/** As many records as an output asks for at once. */
const PORTION = 2000;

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

async function wholeSection<Section extends Partial<ReportSection>>(section: Section): Promise<Section> {
  const { longRows } = section;
  if (!longRows) return section;
  const portions: Result<SomeRows>[] = [];
  for (let start = 0; start < longRows.total; start += PORTION) {
    // oxlint-disable-next-line no-await-in-loop -- one portion after the other
    const portion = await longRows.read(start, PORTION);
    if (!portion.ok) throw new Error(failureText(portion));
    portions.push(portion);
    // oxlint-disable-next-line no-await-in-loop -- the page answers meanwhile
    await pause(0);
  }
  const all = joined(portions);
  return all.ok ? { ...section, ...all.data, longRows: undefined } : section;
}

/** With all of its rows, for an output. Rejects when some cannot be read. */
export async function wholeReport(report: Report): Promise<Report> {
  const whole = await wholeSection(report);
  const sections: ReportSection[] = [];
  // oxlint-disable-next-line no-await-in-loop -- as above
  for (const section of report.sections ?? []) sections.push(await wholeSection(section));
  return { ...whole, ...(report.sections && { sections }) };
}

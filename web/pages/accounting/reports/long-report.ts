import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import type { LongRows, Report, ReportSection } from '#documents/reports/report.ts';
import { MOST_IN_HAND } from '#ui/table/growing-list.ts';
import type { ReadPage } from './report-data.ts';

/** A list's first page holds as many. */
const FIRST_ROWS = 20;

/** The first page is read once, and again only when it has failed. */
const keepingFirst =
  <Page>(read: (offset: number, limit: number) => Promise<Result<Page>>, first: Result<Page>): typeof read =>
  (offset, limit) =>
    first.ok && offset === 0 && limit === FIRST_ROWS ? Promise.resolve(first) : read(offset, limit);

/** Gives a table the first of its long rows, which also tell how its columns are set. */
export async function withFirstRows<Table extends Partial<ReportSection>>(
  { read, ...facts }: LongRows,
  table: Table,
): Promise<Result<Table>> {
  const first = await read(0, FIRST_ROWS);
  return mapResult(first, (rows) => ({ ...table, ...rows, longRows: { ...facts, read: keepingFirst(read, first) } }));
}

/** Few records make the report at once, as do all that a server sends unasked. `ofMany` asks for sums and pages. */
export async function fromPages<Row>(
  readPage: ReadPage<Row>,
  build: (rows: Row[]) => Report,
  ofMany: () => Promise<Result<Report>>,
): Promise<Result<Report>> {
  const first = await readPage(0, MOST_IN_HAND);
  if (!first.ok) return first;
  const { rows, total = rows.length } = first.data;
  return total <= rows.length ? succeed(build(rows)) : ofMany();
}

/** Pages that begin with a few records of another read. */
export const startingWith =
  <Row>(few: Row[], readPage: ReadPage<Row>): ReadPage<Row> =>
  async (offset, limit) => {
    const own = few.slice(offset, offset + limit);
    const rest = await readPage(Math.max(offset - few.length, 0), Math.max(limit - own.length, 1));
    return mapResult(rest, ({ rows, total = rows.length }) => ({
      rows: [...own, ...rows.slice(0, limit - own.length)],
      total: few.length + total,
    }));
  };

/** A table with a row or more for each record: sums make its totals, and the page in view its rows. */
export async function longTable<Row, Table extends Partial<ReportSection>>(
  readPage: ReadPage<Row>,
  readSums: () => Promise<Result<Row[]>>,
  build: (rows: Row[]) => Table,
): Promise<Result<Table>> {
  const [sums, first] = await Promise.all([readSums(), readPage(0, FIRST_ROWS)]);
  if (!sums.ok) return sums;
  if (!first.ok) return first;
  const { rows: firstRows, total = firstRows.length } = first.data;
  const read = keepingFirst(readPage, first);
  const readRows: LongRows['read'] = async (offset, limit) =>
    mapResult(await read(offset, limit), (page) => {
      const { rows = [], rowKinds } = build(page.rows);
      return { rows, rowKinds };
    });
  return withFirstRows({ total, read: readRows }, build(sums.data));
}

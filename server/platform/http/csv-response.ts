import { Readable } from 'node:stream';
import { CSV_MEDIA_TYPE, writeCsv, type CsvCell } from '#contract/files/csv.ts';
import { byteStream } from '../byte-stream.ts';
import { inLanguage, readable, readersLanguage } from '../language.ts';
import { letOthersIn } from '../turns.ts';

export type CsvColumns<Row> = Record<string, (row: Row) => CsvCell>;

/**
 * The answer of a list that was asked for with `format=csv`: the headings, and what stands under each. It is sent
 * portion by portion, while others are answered.
 */
export function csvResponse<Row>(portions: Iterable<readonly Row[]>, columns: CsvColumns<Row>): Response {
  const language = readersLanguage();
  const toCells = (row: Row) => Object.values(columns).map((cell) => cell(row));
  const rest = portions[Symbol.iterator]();

  async function* text(): AsyncGenerator<string> {
    yield readable(writeCsv([Object.keys(columns)]), language);
    const next = () => inLanguage(language, () => rest.next());
    for (let portion = next(); !portion.done; portion = next()) {
      const lines = writeCsv(portion.value.map(toCells), { prefix: '' });
      if (lines) yield `\r\n${readable(lines, language)}`;
      // oxlint-disable-next-line no-await-in-loop -- others get their turn
      await letOthersIn();
    }
  }

  return new Response(byteStream(Readable.from(text(), { objectMode: false })), {
    headers: { 'content-type': CSV_MEDIA_TYPE },
  });
}

import { lang } from '#core/language.ts';
import { toText } from './cell-values.ts';
import type { ParsedFile } from './import-spec.ts';

/** Headings whose columns hold something that no record takes. */
export function unusedColumns({ headers, rows }: Omit<ParsedFile, 'name'>, isUsed: (header: string) => boolean) {
  return headers.filter((header, place) => !isUsed(header) && rows.some(({ cells }) => toText(cells[place])));
}

/** A heading that is not understood must not drop its column without a word. */
export function unusedText(headings: readonly string[]): string {
  const list = headings.join(', ');
  return headings.length > 0 ? lang(`Columns not imported: ${list}`, `Safu zisizoingizwa: ${list}`) : '';
}

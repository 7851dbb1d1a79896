import { lang } from '#core/language.ts';
import { holdsTwoNumbers, toDate, toNumber, toText } from './cell-values.ts';
import type { ImportLine, ImportRecord, ImportShape, Mapping, ParsedFile } from './import-spec.ts';

export interface ImportIssue {
  /** As the person sees it, the header being row 1; or a document's number. */
  row: number | string;
  message: string;
}

export interface BuiltRecords {
  records: ImportRecord[];
  issues: ImportIssue[];
}

interface ReadRow {
  row: number;
  values: ImportLine;
}

const READERS = { text: toText, number: toNumber, date: toDate };

const list = (cells: string[], problem: string) => cells.length > 0 && cells.join(', ') + problem;

/** Rows of one number, in the order of the first of each document. */
function documentsAmong(rows: ReadRow[], groupBy: string, issuer = ''): ReadRow[][] {
  const sameNumber = new Map<string | number, { from: string; members: ReadRow[] }[]>();
  const documents: ReadRow[][] = [];
  for (const read of rows) {
    // Numbers are keyed as text and a row without one by its row number, so it never joins another.
    const key = read.values[groupBy]?.toString() ?? read.row;
    const from = read.values[issuer]?.toString().toLowerCase() ?? '';
    const candidates = sameNumber.get(key) ?? [];
    sameNumber.set(key, candidates);
    const known = candidates.findLast((document) => !from || !document.from || document.from === from);
    if (known) {
      known.from ||= from;
      known.members.push(read);
      continue;
    }
    const members = [read];
    candidates.push({ from, members });
    documents.push(members);
  }
  return documents;
}

function groupIntoDocuments(
  rows: ReadRow[],
  { groupBy = '', issuer, lineColumns = [] }: Omit<ImportShape, 'columns'>,
): BuiltRecords {
  const part = (values: ImportLine, ofLine: boolean): ImportLine =>
    Object.fromEntries(Object.entries(values).filter(([key]) => lineColumns.includes(key) === ofLine));

  const built: BuiltRecords = { records: [], issues: [] };
  for (const members of documentsAmong(rows, groupBy, issuer)) {
    const lines = members.map(({ values }) => part(values, true)).filter((line) => Object.keys(line).length > 0);
    if (lines.length > 0) {
      built.records.push({ ...part(members[0]?.values ?? {}, false), lines });
    } else {
      const message = lang(
        'no usable line (needs a description and an amount)',
        'hakuna mstari unaofaa (unahitaji maelezo na kiasi)',
      );
      const [first] = members;
      built.issues.push({ row: first?.values[groupBy]?.toString() ?? first?.row ?? '', message });
    }
  }
  return built;
}

/** The records that a file gives under a mapping, and why each other row is skipped. */
export function buildRecords(shape: ImportShape, file: Omit<ParsedFile, 'name'>, mapping: Mapping): BuiltRecords {
  const columns = shape.columns.map((column) => ({
    ...column,
    read: READERS[column.type ?? 'text'],
    position: file.headers.findIndex((header) => header === mapping[column.key]),
  }));
  const usable: ReadRow[] = [];
  const issues: ImportIssue[] = [];

  for (const [index, cells] of file.rows.entries()) {
    const values: ImportLine = {};
    const missing: string[] = [];
    const doubled: string[] = [];
    const unread: string[] = [];
    for (const { key, label, required, type, read, position } of columns) {
      const cell = position < 0 ? undefined : cells[position];
      const value = read(cell);
      const text = toText(cell) ?? '';
      if (value !== undefined) values[key] = value;
      else if (type === 'number' && holdsTwoNumbers(cell)) doubled.push(`${label} (${text})`);
      // Left out, a 31/02/2026 would become today. A "TBC" says that nothing is known yet.
      else if (text && (required || /\d/.test(text))) unread.push(`${label} (${text})`);
      else if (required) missing.push(label);
    }
    const messages = [
      list(missing, lang(' is empty', ' haijajazwa')),
      list(doubled, lang(' holds two numbers', ' ina namba mbili')),
      list(unread, lang(' cannot be read', ' haisomeki')),
    ].filter((message) => message !== false);
    const row = index + 2;
    if (messages.length === 0) usable.push({ row, values });
    else issues.push({ row, message: messages.join('; ') });
  }

  if (!shape.groupBy) return { records: usable.map(({ values }) => values), issues };
  const documents = groupIntoDocuments(usable, shape);
  return { records: documents.records, issues: [...issues, ...documents.issues] };
}

/*
 * Turns a sheet or pasted text into contacts ready for import. mapTable finds where the table
 * starts and guesses a target for each column. mappedContacts then reads the rows through that
 * map, which travels with the headers and rows in ParsedImport, so the map can be changed between
 * the two steps. Rows keep their sheet numbers throughout, so that issues and notes can point back
 * to them. Pasted text skips the mapping and is read line by line.
 */
import { formatDayFirst, today } from '#contract/calendar-day.ts';
import type { SheetRow } from '#contract/files/csv.ts';
import type { ImportedContact } from '#contract/solvane/bulk.ts';
import { belowHeadings } from '#core/files/find-headings.ts';
import type { SheetCell, TableRow } from '#core/files/workbook.ts';
import { lang } from '#core/language.ts';
import { type DateOrder, dateOrderOf, toDate, toPhone } from '#widgets/data-import/cell-values.ts';
import type { ImportIssue } from '#widgets/data-import/import-spec.ts';
import { findSumRows } from '#widgets/data-import/left-out-rows.ts';
import { extractNumbers } from '../compose/message-rules.ts';

export type Target =
  | 'name'
  | 'first'
  | 'middle'
  | 'last'
  | 'phone'
  | 'email'
  | 'birthday'
  | 'groups'
  | 'field'
  | 'skip';

export interface ParsedImport {
  /**
   * headers, the cells of a row and map all share one index: the place of the column.
   */
  headers: string[];
  rows: SheetRow<string>[];
  map: Target[];
}

export interface ReadContacts {
  contacts: ImportedContact[];
  /** Rows left out. */
  issues: ImportIssue[];
  /** Rows that come in without a birthday that cannot be read. */
  notes: ImportIssue[];
}

/**
 * The first rule that matches wins. The words are matched after guessColumn has put them in lower
 * case with single spaces. Rules anchored with ^ and $ need the whole header, so "group name" is
 * neither a name nor a group and stays a field.
 */
const HEADER_RULES: [RegExp, Target][] = [
  [/first name|jina la kwanza/, 'first'],
  [/middle name|jina la kati/, 'middle'],
  [/last name|family name|jina la ukoo/, 'last'],
  [/^(jina|name|full name|jina kamili|mteja|customer|contact name|display name)$/, 'name'],
  [/^(?!.*label).*(simu|phone|mobile|namba|number|msisdn|tel|whatsapp)|^(contacts?|mawasiliano)$/, 'phone'],
  [/email|barua/, 'email'],
  [/birth|kuzaliwa|dob|bday/, 'birthday'],
  [/^(groups?|kundi|makundi|category|kategoria)$/, 'groups'],
];

const FEWEST_PHONE_DIGITS = 7;

function guessColumn(header: string): Target {
  // Punctuation becomes a space before matching: "Mobile No." is tested as "mobile no".
  const words = header
    .toLowerCase()
    .replaceAll(/[^a-z0-9]+/g, ' ')
    .trim();
  return HEADER_RULES.find(([rule]) => rule.test(words))?.[1] ?? 'field';
}

function guessByValue(cell: string, place: number): Target {
  // Digits are counted before the place is looked at, so a phone number in the first column is not
  // taken for a name.
  if (cell.replace(/\D/g, '').length >= FEWEST_PHONE_DIGITS) return 'phone';
  return place === 0 ? 'name' : 'field';
}

/**
 * At least eight characters, starting with a digit after an optional plus. A row that holds such a
 * cell is data, not headings.
 */
const isNumber = (cell: string) => /^\+?\d[\d -]{7,}$/.test(cell.trim());

/** As a person writes it: a date cell day first, also where it becomes part of a message. */
function textOf(cell: SheetCell): string {
  return cell instanceof Date ? formatDayFirst(toDate(cell)) : String(cell);
}

export function mapTable(table: readonly TableRow[]): ParsedImport {
  const rows = table.map(({ row, cells }) => ({ row, cells: cells.map(textOf) }));
  const titled = belowHeadings(
    rows,
    (cells) => cells.some((cell) => guessColumn(cell) === 'phone') && !cells.some(isNumber),
  );
  // titled.rows holds what lies below the headings, so one more row back is the heading row
  // itself. With 8 rows and 6 below the headings, start is 8 - 6 - 1 = 1, which drops one title
  // row.
  const start = titled ? rows.length - titled.rows.length - 1 : 0;
  const [firstRow, ...later] = rows.slice(start);
  const cells = firstRow?.cells.map((cell) => cell.trim()) ?? [];
  // One known header word is enough, provided that no cell is a number. Without a header the first
  // row goes back in with the data and the columns get numbered names.
  const hasHeader = cells.some((cell) => guessColumn(cell) !== 'field') && !cells.some(isNumber);
  const guesses = hasHeader ? cells.map(guessColumn) : cells.map(guessByValue);
  /** "Namba" may head the numbers of the rows, or of members. */
  const holdsPhones = (place: number) => {
    const filled = later.map((row) => row.cells[place]?.trim() ?? '').filter(Boolean);
    // One long enough value keeps the column as phone, and so does an empty column, where nothing
    // speaks against the header.
    return filled.length === 0 || filled.some((cell) => cell.replace(/\D/g, '').length >= FEWEST_PHONE_DIGITS);
  };
  return {
    headers: hasHeader ? cells : cells.map((_, place) => `${lang('Column', 'Safu')} ${place + 1}`),
    rows: hasHeader || !firstRow ? later : [firstRow, ...later],
    map: guesses.map((target, place) => {
      // The first name column stays the name and later ones become fields, so their values are
      // kept under their own headers.
      const isOther = target === 'name' ? guesses.indexOf('name') < place : target === 'phone' && !holdsPhones(place);
      return isOther ? 'field' : target;
    }),
  };
}

const listed = (cells: string[], separator: RegExp) =>
  cells
    .flatMap((cell) => cell.split(separator))
    .map((part) => part.trim())
    .filter(Boolean);

/** A day, or MM-DD where the year is not known; nothing for what is no past day. */
function birthdayIn(text: string, order: DateOrder): string | undefined {
  // The year 2000 only makes a full date to check, and slice(5) takes it off again. As a leap year
  // it lets 02-29 through.
  if (/^\d\d-\d\d$/.test(text)) return toDate(`2000-${text}`)?.slice(5);
  const day = toDate(text, order);
  // ISO days compare correctly as text. Past this line the day lies in the future: 30/06/58 read
  // as 2058-06-30 becomes 1958-06-30, while a future day with a four-digit year gives nothing.
  if (!day || day <= today()) return day;
  // Of a year in two digits, the last century is meant: 30/06/58.
  return /^\d\d?\D.*\D\d\d$/.test(text) ? `19${day.slice(2)}` : undefined;
}

export function mappedContacts({ headers, rows, map }: ParsedImport): ReadContacts {
  // Sum rows are reported as issues and skipped below, so that totals do not come in as contacts.
  const sums = findSumRows(rows);
  const read: ReadContacts = { contacts: [], issues: [...sums], notes: [] };
  // The order of day and month is judged from the whole column, since a single date such as 03/04
  // does not tell. Without a birthday column indexOf gives -1 and each cell is undefined.
  const dateOrder = dateOrderOf(rows.map(({ cells }) => cells[map.indexOf('birthday')]));
  for (const { row, cells } of rows.filter((each) => !sums.some(({ row: place }) => place === each.row))) {
    // Several columns may share a target. Their filled cells come back trimmed, in column order.
    const cellsOf = (target: Target) =>
      cells.filter((cell, place) => map[place] === target && cell.trim()).map((cell) => cell.trim());
    const typed = listed(cellsOf('phone'), /[,;/]|:::/);
    // One unreadable number leaves out the whole row, with its readable numbers too. A row with no
    // number at all has nothing unread and goes on with empty phones.
    const unread = typed.filter((phone) => toPhone(phone) === undefined).join(', ');
    if (unread) {
      const message = lang(`The phone number ${unread} cannot be read`, `Namba ya simu ${unread} haisomeki`);
      read.issues.push({ row, message });
      continue;
    }
    const [typedBirthday] = cellsOf('birthday');
    const birthday = typedBirthday && birthdayIn(typedBirthday, dateOrder);
    // A birthday that cannot be read costs only the birthday: the contact still comes in, and the
    // note shows the text as typed.
    if (typedBirthday && !birthday) read.notes.push({ row, message: typedBirthday });
    read.contacts.push({
      name: cellsOf('name')[0] ?? [...cellsOf('first'), ...cellsOf('middle'), ...cellsOf('last')].join(' '),
      phones: typed.flatMap((phone) => toPhone(phone) || []),
      email: cellsOf('email')[0],
      birthday: birthday || undefined,
      groups: listed(cellsOf('groups'), /[,;]|:::/),
      fields: Object.fromEntries(
        headers.flatMap((header, place) => {
          // Empty cells add no field. Where two field columns have the same header, the later
          // filled one wins.
          const cell = cells[place];
          return map[place] === 'field' && cell ? [[header, cell]] : [];
        }),
      ),
    });
  }
  return read;
}

/** Each line holds a name and its numbers, in any order. A number from abroad stays whole, for the server to judge. */
export function pastedContacts(text: string): ImportedContact[] {
  return listed([text], /\n/).map((line) => {
    const { numbers, rest } = extractNumbers(line);
    // What extractNumbers leaves in rest may still hold runs of seven or more digits, spaces and
    // dashes. They are kept as numbers and cut out of rest, so that the name is what remains.
    const others = rest.match(/\+?\d[\d -]{5,}\d/g) ?? [];
    const name = others.reduce((left, other) => left.replace(other, ''), rest).trim();
    return { name, phones: [...numbers, ...others] };
  });
}

import type { ImportedContact } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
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
  headers: string[];
  rows: string[][];
  map: Target[];
}

const HEADER_RULES: [RegExp, Target][] = [
  [/first name|jina la kwanza/, 'first'],
  [/middle name|jina la kati/, 'middle'],
  [/last name|family name|jina la ukoo/, 'last'],
  [/^(jina|name|full name|jina kamili|mteja|customer|contact name|display name)$/, 'name'],
  [/^(?!.*label).*(simu|phone|mobile|namba|number|msisdn|tel|whatsapp)/, 'phone'],
  [/email|barua/, 'email'],
  [/birth|kuzaliwa|dob|bday/, 'birthday'],
  [/^(groups?|kundi|makundi|category|kategoria)$/, 'groups'],
];

function guessColumn(header: string): Target {
  const words = header
    .toLowerCase()
    .replaceAll(/[^a-z0-9]+/g, ' ')
    .trim();
  return HEADER_RULES.find(([rule]) => rule.test(words))?.[1] ?? 'field';
}

function guessByValue(cell: string, place: number): Target {
  if (cell.replace(/\D/g, '').length >= 7) return 'phone';
  return place === 0 ? 'name' : 'field';
}

export function mapTable([firstRow = [], ...later]: string[][]): ParsedImport {
  const cells = firstRow.map((cell) => cell.trim());
  const hasHeader =
    cells.some((cell) => guessColumn(cell) !== 'field') && !cells.some((cell) => /^\+?\d[\d -]{7,}$/.test(cell));
  const guesses = hasHeader ? cells.map(guessColumn) : cells.map(guessByValue);
  return {
    headers: hasHeader ? cells : cells.map((_, place) => `${lang('Column', 'Safu')} ${place + 1}`),
    rows: hasHeader ? later : [firstRow, ...later],
    map: guesses.map((target, place) => (target === 'name' && guesses.indexOf('name') < place ? 'field' : target)),
  };
}

const listed = (cells: string[], separator: RegExp) =>
  cells
    .flatMap((cell) => cell.split(separator))
    .map((part) => part.trim())
    .filter(Boolean);

export function mappedContacts({ headers, rows, map }: ParsedImport): ImportedContact[] {
  return rows.map((row) => {
    const cellsOf = (target: Target) =>
      row.filter((cell, place) => map[place] === target && cell.trim()).map((cell) => cell.trim());
    return {
      name: cellsOf('name')[0] ?? [...cellsOf('first'), ...cellsOf('middle'), ...cellsOf('last')].join(' '),
      phones: listed(cellsOf('phone'), /[,;/]|:::/),
      email: cellsOf('email')[0],
      birthday: cellsOf('birthday')[0],
      groups: listed(cellsOf('groups'), /[,;]|:::/),
      fields: Object.fromEntries(
        headers.flatMap((header, place) => (map[place] === 'field' && row[place] ? [[header, row[place]]] : [])),
      ),
    };
  });
}

/** Each line holds a name and its numbers, in any order. A number from abroad stays whole, for the server to judge. */
export function pastedContacts(text: string): ImportedContact[] {
  return listed([text], /\n/).map((line) => {
    const { numbers, rest } = extractNumbers(line);
    const others = rest.match(/\+?\d[\d -]{5,}\d/g) ?? [];
    const name = others.reduce((left, other) => left.replace(other, ''), rest).trim();
    return { name, phones: [...numbers, ...others] };
  });
}

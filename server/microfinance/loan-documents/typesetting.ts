import { sumBy } from '#contract/money.ts';
import type { Words } from '#contract/wording.ts';

/** A document is plain text of this many characters a line, which fits an A4 page in a fixed-width face. */
const WIDTH = 78;
const LABEL_WIDTH = 37;

/** A line that looks empty. An empty one would end the block, whose lines print on one page. */
const ROOM = '\u00a0';

export const RULE = '-'.repeat(WIDTH);

export const figure = (amount: number) => Math.round(amount).toLocaleString('en-US');

function wrap(text: string, width: number): string[] {
  const lines: string[] = [];
  for (const word of text.split(/\s+/).filter(Boolean)) {
    const last = lines.at(-1);
    if (last !== undefined && last.length + word.length < width) lines[lines.length - 1] = `${last} ${word}`;
    else lines.push(word);
  }
  return lines;
}

/** The text wraps beside its lead, as a clause does beside its number. */
function hanging(lead: string, text: string): string {
  return lead + wrap(text, WIDTH - lead.length).join(`\n${' '.repeat(lead.length)}`);
}

/** The same in English and in Swahili. */
const inBoth = (lead: string, texts: Words) =>
  texts.map((text, index) => hanging(index === 0 ? lead : ' '.repeat(lead.length), text)).join('\n');

export const paragraph = (...texts: Words) => inBoth('', texts);

export function centred(...texts: (string | undefined)[]): string {
  const lines = texts.flatMap((text) => wrap(text ?? '', WIDTH));
  return lines.map((line) => line.padStart(Math.floor((WIDTH + line.length) / 2))).join('\n');
}

/** A fact without a value is left out. */
export function facts(...rows: [label: string, value: string | null | undefined | false][]): string {
  return rows.flatMap(([label, value]) => (value ? [hanging(`${label}:`.padEnd(LABEL_WIDTH), value)] : [])).join('\n');
}

export function clauses(...texts: (Words | false)[]): string {
  const given = texts.filter((text) => text !== false);
  return given.map((text, index) => inBoth(`${index + 1}.`.padEnd(4), text)).join('\n\n');
}

type Cell = string | number;

const cellText = (cell: Cell = '') => (typeof cell === 'number' ? figure(cell) : cell);

/** The first column stands at the left, and the others at the right. Columns of numbers are added up. */
export function table(headers: Words[], rows: Cell[][], title?: string): string {
  const width = Math.floor(WIDTH / headers.length);
  const line = ([first, ...rest]: Cell[]) =>
    cellText(first).padEnd(WIDTH - width * rest.length) +
    rest.map((cell) => ` ${cellText(cell)}`.padStart(width)).join('');
  const totals = headers.slice(1).map((_header, index) => {
    const cells = rows.map((row) => row[index + 1]);
    return cells.every((cell) => typeof cell === 'number') ? sumBy(cells, (cell) => cell) : '';
  });
  const headings = [headers.map(([english]) => english), headers.map(([, swahili]) => swahili)];
  const lines = [...headings.map(line), RULE, ...rows.map(line), RULE, line(['Total/Jumla', ...totals])];
  return [...(title ? [title, ROOM] : []), ...lines].join('\n');
}

export function signatures(...signers: string[]): string {
  const places = signers.map(
    (signer) => `${signer}\nSignature / Sahihi: ${'_'.repeat(26)}   Date / Tarehe: ${'_'.repeat(14)}`,
  );
  return `\n${places.join(`\n${ROOM}\n${ROOM}\n`)}`;
}

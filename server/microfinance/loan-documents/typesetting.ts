/** A document is plain text of this many characters a line, which fits an A4 page in a fixed-width face. */
const WIDTH = 78;
const LABEL_WIDTH = 28;

export const RULE = '-'.repeat(WIDTH);

export const figure = (amount = 0) => Math.round(amount).toLocaleString('en-US');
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

export const paragraph = (text: string) => hanging('', text);

export function centred(...texts: (string | undefined)[]): string {
  const lines = texts.flatMap((text) => wrap(text ?? '', WIDTH));
  return lines.map((line) => line.padStart(Math.floor((WIDTH + line.length) / 2))).join('\n');
}

/** A fact without a value is left out. */
export function facts(...rows: [label: string, value: string | null | undefined | false][]): string {
  return rows.flatMap(([label, value]) => (value ? [hanging(`${label}:`.padEnd(LABEL_WIDTH), value)] : [])).join('\n');
}

export function clauses(...texts: (string | false)[]): string {
  const given = texts.filter((text) => text !== false);
  return given.map((text, index) => hanging(`${index + 1}.`.padEnd(4), text)).join('\n\n');
}

/** The first column stands at the left, and the others at the right. */
export function table(headers: string[], rows: string[][]): string {
  const width = Math.floor(WIDTH / headers.length);
  const line = ([first = '', ...rest]: string[]) =>
    first.padEnd(WIDTH - width * rest.length) + rest.map((cell) => ` ${cell}`.padStart(width)).join('');
  return [line(headers), RULE, ...rows.map(line), RULE].join('\n');
}

export function signatures(...signers: string[]): string {
  return signers.map((signer) => `\n${signer}\nSignature: ${'_'.repeat(30)}   Date: ${'_'.repeat(16)}`).join('\n\n');
}

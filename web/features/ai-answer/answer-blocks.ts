export interface ListItem {
  text: string;
  /** On a numbered item. */
  number?: number;
}

export type AnswerBlock =
  | { kind: 'text' | 'code'; text: string }
  | { kind: 'heading'; level: number; text: string }
  | { kind: 'list'; items: ListItem[] }
  | { kind: 'table'; header: string[]; rows: string[][] };

const LIST_ITEM = /^(?:[-•] |(\d+)\.[ \t]+)(.*)$/gm;

/** A blank cell keeps its place: without it a credit would slide under Debit. */
const cellsOf = (line: string) =>
  line
    .trim()
    .slice(1, -1)
    .split('|')
    .map((cell) => cell.trim());

/** Each reads one block at the start of the text. The last takes any line. */
const RULES: [RegExp, (match: string[]) => AnswerBlock][] = [
  [/^```\w*\n([^]*?)\n?```/, ([, text = '']) => ({ kind: 'code', text })],
  [
    /^(\|.*\|) *\n\|[-:| ]+\| *((?:\n\|.*\| *(?=\n|$))+)/,
    ([, header = '', body = '']) => ({
      kind: 'table',
      header: cellsOf(header),
      rows: body.trim().split('\n').map(cellsOf),
    }),
  ],
  [/^(#{2,3}) (.*)/, ([, marks = '', text = '']) => ({ kind: 'heading', level: marks.length, text })],
  [
    /^(?:\n*(?:[-•] |\d+\.[ \t]).*)+/,
    ([list = '']) => ({
      kind: 'list',
      items: [...list.matchAll(LIST_ITEM)].map(([, number, text = '']) => ({
        text,
        number: number ? Number(number) : undefined,
      })),
    }),
  ],
  [/^.+/, ([text = '']) => ({ kind: 'text', text })],
];

/** Reads the small notation in which the model writes: fenced code, pipe tables, two heading levels and lists. */
export function answerBlocks(answer: string): AnswerBlock[] {
  const blocks: AnswerBlock[] = [];
  let rest = answer.replaceAll(/\r\n?|[\u2028\u2029]/g, '\n');
  while ((rest = rest.replace(/^\n+/, ''))) {
    for (const [pattern, read] of RULES) {
      const match = pattern.exec(rest);
      if (!match) continue;
      blocks.push(read(match));
      rest = rest.slice(match[0].length);
      break;
    }
  }
  return blocks;
}

const BULLET = '• ';

export interface TextEdit {
  text: string;
  start: number;
  end: number;
}

function lineStart(text: string, position: number): number {
  return text.slice(0, position).lastIndexOf('\n') + 1;
}

/** Makes the selected lines a list, or plain lines again when all of them already are one. */
export function toggleBullets({ text, start, end }: TextEdit): TextEdit {
  const from = lineStart(text, start);
  const nextBreak = text.indexOf('\n', end);
  const to = nextBreak === -1 ? text.length : nextBreak;
  const lines = text.slice(from, to).split('\n');
  const written = lines.filter((line) => line.trim() !== '');
  const isList = written.every((line) => line.startsWith(BULLET));
  const toggle = (line: string) => {
    if (isList) return line.replace(/^•\s*/u, '');
    return line.trim() === '' || line.startsWith(BULLET) ? line : BULLET + line.trimStart();
  };
  const block = text === '' ? BULLET : lines.map(toggle).join('\n');
  const after = from + block.length;
  return { text: text.slice(0, from) + block + text.slice(to), start: text === '' ? after : from, end: after };
}

/** Enter in a list starts the next bullet, and on an empty bullet ends the list. Null leaves the key alone. */
export function continueBullet({ text, start, end }: TextEdit): TextEdit | null {
  const from = lineStart(text, start);
  const typed = text.slice(from, start);
  if (start !== end || !typed.startsWith(BULLET)) return null;
  const before = typed.trim() === BULLET.trim() ? text.slice(0, from) : `${text.slice(0, start)}\n${BULLET}`;
  return { text: before + text.slice(start), start: before.length, end: before.length };
}

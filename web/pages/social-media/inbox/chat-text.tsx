import type { ComponentChildren } from 'preact';

/** A mark opens at the start, after a space or a bracket, and closes before a space, punctuation or the end. */
const MARKED = /```([\s\S]+?)```|`([^`\n]+)`|(?<=^|[\s(])([*_~])(?!\s)((?:(?!\3)[^\n])+)(?<!\s)\3(?=[\s).,!?:;]|$)/g;

function emphasis(mark: string | undefined, inner: ComponentChildren) {
  if (mark === '*') return <strong>{inner}</strong>;
  return mark === '_' ? <em>{inner}</em> : <s>{inner}</s>;
}

/** WhatsApp's way of writing bold, italic, struck and fixed-width text. Everything else stays as typed. */
export function smWaFormat(text: string): ComponentChildren[] {
  const pieces: ComponentChildren[] = [];
  let from = 0;
  for (const match of text.matchAll(MARKED)) {
    const [whole, block, inline, mark, inner] = match;
    pieces.push(
      text.slice(from, match.index),
      inner ? emphasis(mark, smWaFormat(inner)) : <code>{block ?? inline}</code>,
    );
    from = match.index + whole.length;
  }
  return [...pieces, text.slice(from)];
}

import type { Signature } from '#contract/mail/signature.ts';
import { markupOf } from '#core/outside-text/sanitise-mail.ts';
import type { EditableBox } from '#ui/form/rich-text/editable-box.ts';
import { parseBody } from '../reader/quoted-history.ts';
import { signatures } from './signature-list.ts';

export const EMPTY_LINE = '<div><br></div>';
const QUOTED = '.vx-cite-attr, blockquote.vx-cite, blockquote[type="cite"]';
const SEPARATOR = '<div class="vx-sig-sep" style="color:#8a94a6">--</div>';

/** Blocks never nest, and each has exactly one separator. */
function buildSignatureBlock(html: string): string {
  const given = parseBody(html);
  const content = given.querySelector('.vx-sig-body') ?? given.querySelector('.vx-sig') ?? given;
  const hasSeparator = /^\s*--(\s|$)/.test(content.textContent) || content.querySelector('.vx-sig-sep');
  return `<div class="vx-sig" style="margin-top:8px">${hasSeparator ? '' : SEPARATOR}<div class="vx-sig-body">${markupOf(content)}</div></div>`;
}

const textOf = ({ html }: Signature) => parseBody(buildSignatureBlock(html)).textContent;
const longer = (one: string, other: string) => (other.length > one.length ? other : one);

export function removeSignatures(letter: Element): void {
  for (const block of letter.querySelectorAll('.vx-sig')) block.remove();
}

function cutStart(block: Element, length: number): void {
  const texts = document.createTreeWalker(block, NodeFilter.SHOW_TEXT);
  const start = document.createRange();
  start.setStart(block, 0);
  let left = length;
  for (let text = texts.nextNode(); text && left > 0; text = texts.nextNode()) {
    const { length: size } = text.textContent ?? '';
    // Its last line goes on: the signature itself was corrected.
    if (size > left) return;
    start.setEnd(text, size);
    left -= size;
  }
  start.deleteContents();
}

/**
 * What was written into a signature is an ordinary part of the letter, which no other signature replaces. Of one that was
 * written on below, only the signature itself goes.
 */
export function keepWrittenInto(letter: Element): void {
  for (const block of letter.querySelectorAll('.vx-sig')) {
    const known = signatures.peek().map(textOf);
    const { length } = known.filter((text) => block.textContent.startsWith(text)).reduce(longer, '');
    if (length < block.textContent.trimEnd().length) {
      cutStart(block, length);
      for (const part of [block, ...block.querySelectorAll('.vx-sig-sep, .vx-sig-body')]) part.removeAttribute('class');
    }
  }
}

/** In place of the present signature, else above the quote, else at the end. */
export function applySignature({ box: { current: letter }, nodesOf }: EditableBox, html: string): void {
  if (!letter) return;
  keepWrittenInto(letter);
  const [present, ...strays] = letter.querySelectorAll('.vx-sig');
  for (const stray of strays) stray.remove();
  if (present) return present.replaceWith(...nodesOf(buildSignatureBlock(html)));
  const nodes = nodesOf(EMPTY_LINE + buildSignatureBlock(html));
  const quote = letter.querySelector(QUOTED);
  if (quote) quote.before(...nodes);
  else letter.append(...nodes);
}

/** Whoever writes into the block has written a letter. */
export const isSignature = (block: Element, known: readonly Signature[]) =>
  known.some((signature) => textOf(signature) === block.textContent);

/** Where the writer's own words end: above the signature and the quote. Nothing when there is neither. */
export function lastOwnLine(letter: Element): Element | undefined {
  const lines = [...letter.children];
  const end = lines.findIndex((line) => line.matches(`.vx-sig, ${QUOTED}`));
  const own = lines.slice(0, Math.max(0, end));
  return own.findLast((line) => line.textContent.trim()) ?? own[0];
}

/** The markup of the writer's own words; empty when there are none. */
export function ownWordsOf(html: string): string {
  const letter = parseBody(html);
  for (const other of letter.querySelectorAll(`${QUOTED}, .vx-sig`)) other.remove();
  return letter.textContent.trim() && markupOf(letter).trim();
}

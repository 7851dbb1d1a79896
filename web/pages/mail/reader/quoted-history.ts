// Where a reply's quoted history begins. An attribution starts its own line or block, and nothing above it is cut.
// Nor is a quote that the sender's own words follow, or one that is all there is.
import type { MailMessage } from '#contract/mail/letter.ts';

const ENDS_IN_WROTE = /(^|\s)(wrote|aliandika):$/i;
const STARTS_WITH_ON = /^on\s/i;
const ORIGINAL_MESSAGE = /^-{2,}\s*original message\s*-{2,}/i;
const MOST_WRAPPED_LINES = 3;

const QUOTE_TAG =
  /<(?:div|blockquote)\b[^<>]*\bclass="[^"]*(?:gmail_quote|vx-cite)|<blockquote\b[^<>]*\b(?:type=["']cite["']|style="[^"]*border-left)/i;
const QUOTE_ELEMENTS =
  '.vx-cite, .vx-cite-attr, .gmail_quote, .gmail_quote_container, #divRplyFwdMsg, #appendonsend, blockquote[type="cite" i], blockquote[style*="border-left" i]';
const BREAKS_LINE = /^(\n|<\/?(br|hr|div|p|pre|blockquote|body|table|tr|td|li|h\d)\b)/i;

export const squeeze = (text: string) => text.replaceAll(/\s+/g, ' ').trim();

function isQuoteAttribution(line: string): boolean {
  if (ORIGINAL_MESSAGE.test(line)) return true;
  return ENDS_IN_WROTE.test(line) && (/^on .+ \S+$/i.test(line) || line.includes('@'));
}

/** A line that ends a sentence, or is followed by another "On", is the writer's own and no wrapped attribution. */
function beginsAttribution([first = '', ...following]: string[]): boolean {
  let joined = first;
  for (const next of following) {
    if (isQuoteAttribution(joined)) break;
    const mayWrap = STARTS_WITH_ON.test(first) || /^(wrote|aliandika):$/i.test(next);
    if (!mayWrap || !joined || !next || /[.!?]$/.test(joined) || STARTS_WITH_ON.test(next)) return false;
    joined = `${joined} ${next}`;
  }
  return isQuoteAttribution(joined);
}

function attributionLine(lines: string[]): number {
  const squeezed = lines.map(squeeze);
  return squeezed.findIndex((_, at) => beginsAttribution(squeezed.slice(at, at + MOST_WRAPPED_LINES)));
}

const isMarked = (line: string) => /^\s*>/.test(line);
const linesOf = (text: string) => text.split(/\r\n?|\n/);

/** How many lines the attribution that begins here takes. */
function attributionLength(lines: string[]): number {
  const wrapped = lines.slice(0, MOST_WRAPPED_LINES).map(squeeze);
  return 1 + wrapped.findIndex((_, last) => isQuoteAttribution(wrapped.slice(0, last + 1).join(' ')));
}

/** The number of lines before the quoted history. */
function ownLineCount(lines: string[]): number {
  const attribution = attributionLine(lines);
  const first =
    attribution >= 0 ? attribution : lines.findIndex((line, at) => isMarked(line) && !lines[at - 1]?.trim());
  if (first < 0) return lines.length;
  const quote = attribution < 0 ? first : first + attributionLength(lines.slice(first));
  const isUnmarked = !isMarked(lines.slice(quote).find((line) => line.trim()) ?? '');
  const lastOwn = lines.findLastIndex((line) => line.trim() && !isMarked(line));
  const cut = isUnmarked || lastOwn < quote ? first : lastOwn + 1;
  const hidesQuote = lines.slice(cut).some((line) => line.trim());
  return hidesQuote && lines.slice(0, cut).some((line) => line.trim()) ? cut : lines.length;
}

export function stripQuotedHistoryText(text: string): string {
  const lines = linesOf(text);
  return lines.slice(0, ownLineCount(lines)).join('\n').trimEnd();
}

/** The text of each line or block of some HTML, with where it begins. */
function linesOfHtml(html: string): { text: string; start: number }[] {
  let line = { text: '', start: 0 };
  const lines = [line];
  for (const { 0: piece, index } of html.matchAll(/<[^<>]*>|\n|[^<\n]+/g)) {
    if (BREAKS_LINE.test(piece)) lines.push((line = { text: '', start: index + piece.length }));
    else if (!piece.startsWith('<')) line.text += piece.replaceAll('&nbsp;', ' ');
  }
  return lines;
}

const WITHOUT_WORDS = /^(?:\s|&nbsp;|<[^<>]*>)*$/;
const hasWords = (html: string) => !WITHOUT_WORDS.test(html);

function quoteStart(html: string): number {
  const tag = QUOTE_TAG.exec(html)?.index ?? html.length;
  const lines = linesOfHtml(html.slice(0, tag));
  return lines[attributionLine(lines.map(({ text }) => text))]?.start ?? tag;
}

/** Where a marked quote at the start of this HTML ends. History that is not marked runs to the end. */
function quoteLength(html: string): number {
  let depth = 0;
  for (const { 0: tag, 1: closes, index } of html.matchAll(/<(\/?)blockquote\b[^<>]*>/gi)) {
    const before = depth === 0 ? squeeze(html.slice(0, index).replaceAll(/<[^<>]*>|&nbsp;/g, ' ')) : '';
    if ((depth === 0 && closes) || (before && !before.endsWith(':'))) break;
    depth += closes ? -1 : 1;
    if (depth === 0) return index + tag.length;
  }
  return html.length;
}

/** A cut of the text alone, which spares the parser most of a long history. */
export function cheapTrimQuotedHtml(html: string): string {
  let own = 0;
  while (own < html.length) {
    const start = own + quoteStart(html.slice(own));
    const end = start + quoteLength(html.slice(start));
    const kept = html.slice(0, start);
    if (!hasWords(html.slice(end))) return hasWords(kept) || /<img\b/i.test(kept) ? kept : html;
    own = end;
  }
  return html;
}

/** A parsed document runs no script and loads nothing. It is still outside markup: sanitise it before showing it. */
export const parseBody = (html: string) => new DOMParser().parseFromString(html, 'text/html').body;

function hasWordsAfter(element: Element, body: HTMLElement): boolean {
  const rest = body.ownerDocument.createRange();
  rest.selectNodeContents(body);
  rest.setStartAfter(element);
  return rest.toString().trim() !== '';
}

export function bodyWithoutQuotedHistory(html: string): HTMLElement {
  const body = parseBody(cheapTrimQuotedHtml(html));
  // The last first: what stands before it may then be the end of the letter.
  for (const quote of [...body.querySelectorAll(QUOTE_ELEMENTS)].toReversed()) {
    const holdsAnswers = quote.matches('div') && quote.querySelector('blockquote');
    if (!holdsAnswers && !hasWordsAfter(quote, body)) quote.remove();
  }
  return body.textContent.trim() || body.querySelector('img') ? body : parseBody(html);
}

export function messageHasQuotedHistory({ bodyHtml, bodyText, body = '' }: MailMessage): boolean {
  if (bodyHtml) return cheapTrimQuotedHtml(bodyHtml) !== bodyHtml;
  const lines = linesOf(bodyText || body);
  return ownLineCount(lines) < lines.length;
}

// Where a reply's quoted history begins. An attribution starts its own line or block, and nothing above it is cut.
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

export function stripQuotedHistoryText(text: string): string {
  const lines = text.split(/\r\n?|\n/);
  const attribution = attributionLine(lines);
  const cut =
    attribution >= 0 ? attribution : lines.findIndex((line, at) => /^\s*>/.test(line) && !lines[at - 1]?.trim());
  return (cut < 0 ? lines : lines.slice(0, cut)).join('\n').trimEnd();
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

function cutHtmlAtAttribution(html: string): string {
  const lines = linesOfHtml(html);
  return html.slice(0, lines[attributionLine(lines.map(({ text }) => text))]?.start);
}

/** A cut of the text alone, which spares the parser most of a long history. */
export function cheapTrimQuotedHtml(html: string): string {
  return cutHtmlAtAttribution(html.slice(0, QUOTE_TAG.exec(html)?.index));
}

/** A parsed document runs no script and loads nothing. It is still outside markup: sanitise it before showing it. */
export const parseBody = (html: string) => new DOMParser().parseFromString(html, 'text/html').body;

export function bodyWithoutQuotedHistory(html: string): HTMLElement {
  const body = parseBody(cheapTrimQuotedHtml(html));
  for (const quote of body.querySelectorAll(QUOTE_ELEMENTS)) quote.remove();
  return body;
}

export function messageHasQuotedHistory({ bodyHtml, bodyText, body = '' }: MailMessage): boolean {
  if (bodyHtml) return cheapTrimQuotedHtml(bodyHtml) !== bodyHtml;
  const text = bodyText || body;
  return /^[ \t]*>/m.test(text) || attributionLine(text.split(/\r\n?|\n/)) >= 0;
}

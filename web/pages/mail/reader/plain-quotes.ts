import type { MailMessage } from '#contract/mail/letter.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';

/** Inline, because other mail programs know nothing of our classes. */
export const OUTBOUND_CITE = 'margin:0 0 0 4px;padding-left:12px;border-left:2px solid #b4bccb';
export const OPEN_QUOTE = `<blockquote type="cite" class="vx-cite" style="${OUTBOUND_CITE}">`;
const DEEPEST = 20;

export const hasQuotedLines = (text: string) => /^[ \t]*>/m.test(text);

export function tidyLines(text: string): string {
  const lines = text.split(/\r\n?|\n/).map((line) => line.trimEnd());
  return lines.join('\n').replaceAll(/\n{3,}/g, '\n\n');
}

export const plainBodyOf = ({ bodyText, body }: MailMessage) => tidyLines(bodyText || body || '');

export const plainLine = (text: string) =>
  `<div class="plain-line" style="white-space:pre-wrap">${escapeHtml(text) || '<br>'}</div>`;

export function plainTextToNestedQuoteHtml(text: string): string {
  let [html, depth] = ['', 0];
  function moveTo(next: number) {
    html += next > depth ? OPEN_QUOTE.repeat(next - depth) : '</blockquote>'.repeat(depth - next);
    depth = next;
  }
  for (const line of text.split('\n')) {
    const markers = /^(?:[ \t]*>)+ ?/.exec(line)?.[0] ?? '';
    moveTo(Math.min(DEEPEST, markers.split('>').length - 1));
    html += plainLine(line.slice(markers.length));
  }
  moveTo(0);
  return html;
}

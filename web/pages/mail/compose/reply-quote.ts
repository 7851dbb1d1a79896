/*
 * Builds the quoted part of a reply or a forwarded letter: a line that says who wrote, and a
 * blockquote under it. The HTML body is preferred, sanitised and then stripped of styling that
 * would clash with the editor. If nothing visible remains of it, the plain text is quoted instead.
 */
import type { MailMessage } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { markupOf, sanitizeReceivedLetter, setOrRemove } from '#core/outside-text/sanitise-mail.ts';
import { formatParty } from '../reader/copy-letter.ts';
import {
  hasQuotedLines,
  OPEN_QUOTE,
  OUTBOUND_CITE,
  plainBodyOf,
  plainLine,
  plainTextToNestedQuoteHtml,
} from '../reader/plain-quotes.ts';
import { bodyWithoutQuotedHistory, stripQuotedHistoryText } from '../reader/quoted-history.ts';

/**
 * Written into the element itself, because the recipient's mail program has no stylesheet of this
 * app.
 */
const OUTBOUND_CITE_ATTR = 'margin:16px 0 4px;font-size:13px';
/** The sender's paper and ink would leave a white slab on the editor's dark paper. */
const PAPER_OR_INK = /^\s*(color|background(-color|-image)?)\s*:/i;
/** These would move a part of the letter out of its quote, over what is being written. */
const MOVES_AWAY =
  /^\s*(position|inset[\w-]*|top|right|bottom|left|z-index|transform|translate)\s*:|^\s*margin[^:]*:.*-/i;

/** Empty when nothing is left to show. */
function quotedHtml(html: string): string {
  const body = sanitizeReceivedLetter(html, false);
  for (const unwanted of body.querySelectorAll('style, button, img:not([src])')) unwanted.remove();
  for (const element of body.querySelectorAll('*')) {
    // Has to happen before the blockquotes get their own class below, which it would otherwise
    // wipe out.
    for (const attribute of ['class', 'bgcolor', 'color']) element.removeAttribute(attribute);
    // From "color:red;position:fixed;font-size:13px" only the font size stays. A margin goes only
    // if it has a minus sign, as in "margin:0 -20px".
    const style = (element.getAttribute('style') ?? '')
      .split(';')
      .filter((piece) => piece && !PAPER_OR_INK.test(piece) && !MOVES_AWAY.test(piece));
    if (element.matches('blockquote')) {
      element.setAttribute('type', 'cite');
      element.className = 'vx-cite';
      // Put last, so it wins over an earlier declaration of the same property by the sender.
      style.push(OUTBOUND_CITE);
    }
    setOrRemove(element, 'style', style.join(';'));
  }
  // A letter made only of pictures or tables still counts as content. The empty string is what
  // sends quoteOf on to the plain text.
  return body.textContent.trim() || body.querySelector('img, table') ? markupOf(body) : '';
}

function quotedText(text: string): string {
  const trimmed = text.replaceAll(/^\n+|\n+$/g, '');
  return hasQuotedLines(trimmed) ? plainTextToNestedQuoteHtml(trimmed) : plainLine(trimmed);
}

/** The attribution line and the quote under it. */
export function quoteOf(letter: MailMessage, { withHistory }: { withHistory: boolean }): string {
  const [html, text] = [letter.bodyHtml ?? '', plainBodyOf(letter)];
  // Without history, the older quotes are cut from whichever of the two forms is used.
  const quote =
    quotedHtml(withHistory ? html : markupOf(bodyWithoutQuotedHistory(html))) ||
    quotedText(withHistory ? text : stripQuotedHistoryText(text));
  const who = formatParty(letter.from);
  // The name comes from the received header, so the finished sentence is escaped before it becomes
  // markup.
  const attribution = escapeHtml(lang(`${who} wrote:`, `${who} aliandika:`));
  return `<div class="vx-cite-attr" style="${OUTBOUND_CITE_ATTR}">${attribution}</div>${OPEN_QUOTE}${quote}</blockquote>`;
}

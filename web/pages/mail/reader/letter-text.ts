/*
 * Turns letter bodies into plain text for copying and for the code search. textOfBody walks the
 * parsed HTML and writes words, line breaks and links; letterText prefers the letter's plain body
 * and uses the HTML mainly for links that the plain text lacks.
 */
import { FOLLOWABLE_LINK } from '#contract/mail/letter-styles.ts';
import type { MailMessage } from '#contract/mail/letter.ts';
import { plainBodyOf, tidyLines } from './plain-quotes.ts';
import { bodyWithoutQuotedHistory, parseBody, squeeze, stripQuotedHistoryText } from './quoted-history.ts';

/**
 * These are set apart by a blank line, the ones in LINES by a single line break.
 */
const PARAGRAPHS = 'p, blockquote, table, ul, ol, pre, h1, h2, h3, h4, h5, h6';
const LINES = 'div, li, tr, hr, section, article, header, footer';

function usefulHref(link: Element): string {
  const address = link.getAttribute('href')?.trim() ?? '';
  if (!/^mailto:/i.test(address)) return FOLLOWABLE_LINK.test(address) ? address : '';
  // Drops the query, so a mailto link with a subject leaves just the mailbox.
  const mailbox = address.slice('mailto:'.length).replace(/\?.*/s, '');
  try {
    return decodeURIComponent(mailbox).trim();
  } catch {
    // decodeURIComponent throws on a malformed escape such as %zz; the raw text is kept then.
    return mailbox;
  }
}

function formatAnchor(link: Element): string {
  const [label, address] = [squeeze(link.textContent), usefulHref(link)];
  if (!label) return address;
  // An unusable link has an empty address, which any label includes, so the label stands alone.
  return label.includes(address) ? label : `${label} (${address})`;
}

export function textOfBody(body: HTMLElement): string {
  let text = '';
  // Reading the end of the growing text itself would copy all of it each time.
  let ending = '';
  // All output must pass through here, or ending no longer matches the text.
  function add(piece: string) {
    text += piece;
    ending = (ending + piece).slice(-2);
  }
  function breakLine(breaks: string) {
    // Adds only what is missing: after "a\n" a paragraph adds one more break, after "a" two. For
    // inline elements breaks is empty and nothing is added.
    if (!ending.endsWith(breaks)) add(ending.endsWith('\n') ? '\n' : breaks);
  }
  function write(node: Node, keepsSpaces: boolean) {
    if (node instanceof Text) {
      const words = keepsSpaces ? node.data : node.data.replaceAll(/[ \t\r\n]+/g, ' ');
      // A space at the start of a piece is dropped after whitespace, so "a " and " b" join as "a
      // b".
      add(!keepsSpaces && /^$|\s$/.test(ending) ? words.replace(/^ /, '') : words);
    }
    if (!(node instanceof HTMLElement) || node.matches('script, style, template, title')) return;
    if (node.matches('br, a')) return add(node.matches('a') ? formatAnchor(node) : '\n');
    const breaks = node.matches(PARAGRAPHS) ? '\n\n' : '\n'.repeat(Number(node.matches(LINES)));
    breakLine(breaks);
    if (node.matches('li')) add('- ');
    for (const child of node.childNodes) write(child, keepsSpaces || node.matches('pre, .plain-line'));
    if (node.matches('td, th')) add(' ');
    breakLine(breaks);
  }
  write(body, false);
  return tidyLines(text.replaceAll('\u00A0', ' ')).trim();
}

export const htmlToPlainText = (html: string) => textOfBody(parseBody(html));

/** A letter's body as plain text, followed by the links that only its HTML holds. */
export function letterText(letter: MailMessage, { withHistory }: { withHistory: boolean }): string {
  const html = (withHistory ? parseBody : bodyWithoutQuotedHistory)(letter.bodyHtml ?? '');
  const plain = (withHistory ? plainBodyOf(letter) : stripQuotedHistoryText(plainBodyOf(letter))).trim();
  if (!plain) return textOfBody(html);
  // The set removes repeats. Empty addresses go in the filter below, since every text includes the
  // empty string.
  const links = new Set(Array.from(html.querySelectorAll('a'), usefulHref));
  return `${plain}\n\n${[...links].filter((link) => !plain.includes(link)).join('\n')}`.trimEnd();
}

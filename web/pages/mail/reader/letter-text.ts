import type { MailMessage } from '#contract/mail/letter.ts';
import { bodyWithoutQuotedHistory, parseBody, stripQuotedHistoryText } from './quoted-history.ts';

function textOf(body: HTMLElement): string {
  for (const unseen of body.querySelectorAll('script, style, template')) unseen.remove();
  for (const line of body.querySelectorAll('br, div, li, tr')) line.after('\n');
  for (const block of body.querySelectorAll('p, blockquote, table, h1, h2, h3, h4')) block.after('\n\n');
  for (const cell of body.querySelectorAll('td, th')) cell.after(' ');
  return body.textContent
    .replaceAll(/ *\n */g, '\n')
    .replaceAll(/\n{3,}/g, '\n\n')
    .trim();
}

/** A letter's body as plain text. */
export function letterText(
  { bodyText, body, bodyHtml = '' }: MailMessage,
  { withHistory }: { withHistory: boolean },
): string {
  const plain = bodyText || body;
  if (plain) return withHistory ? plain : stripQuotedHistoryText(plain);
  const html = bodyHtml.replaceAll(/\s+/g, ' ');
  return textOf(withHistory ? parseBody(html) : bodyWithoutQuotedHistory(html));
}

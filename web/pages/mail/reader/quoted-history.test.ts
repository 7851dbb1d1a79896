import { expect, it } from 'vitest';
import { cheapTrimQuotedHtml, stripQuotedHistoryText } from './quoted-history.ts';

it.each([
  ['The quotation is attached.', '\n\nOn Mon, Juma <j@x.test> wrote:\n> Hello'],
  ['On Monday we deliver', '\nOn Tue, Juma wrote:\n> When?'],
  ['On time, as promised.', '\nJuma (j@x.test) aliandika:\nLini?'],
  ['Sawa', '\r\nOn Mon, 4 May, Juma Hassan <\r\nj@x.test> wrote:\r\nHello'],
  ['Noted', '\n----- Original Message -----\nHello'],
  ['Yes', '\n\n> Is it ready?'],
  ['Five is\n> four, as the teacher wrote:', ''],
  ['On Mon, Juma <j@x.test> wrote:\n> Is it ready?\n\nYes, since noon.', ''],
  ['> Is it ready?\nYes.\n> And the price?\nThe same.', '\n> Regards, Juma'],
  ['On Mon, Juma <j@x.test> wrote:\n> Is it ready?', ''],
])('keeps the plain text %j', (own, history) => {
  expect(stripQuotedHistoryText(own + history)).toBe(own);
});

it.each([
  ['<p>The quotation is attached.</p><div>', 'On Mon, <a href="mailto:j@x.test">Juma</a> wrote:</div><p>Hello</p>'],
  ['<div>On Monday we deliver.<br>', 'Juma (j@x.test) wrote:<br>Hello</div>'],
  ['<p>Go on and order</p>', '<div class="gmail_quote">Hello</div>'],
  ['<p>He went on to say what he wrote: nothing</p>', ''],
  ['<div>On Mon, Juma wrote:</div><blockquote type="cite">Ready?</blockquote><p>Yes.</p>', ''],
  [
    '<div class="gmail_quote">Juma wrote:<blockquote>Ready?<blockquote>Hi</blockquote></blockquote><p>Yes.</p>',
    '<blockquote type="cite">And the price?</blockquote></div>',
  ],
  ['<blockquote type="cite">Ready?</blockquote>', ''],
])('keeps the HTML %j', (own, history) => {
  expect(cheapTrimQuotedHtml(own + history)).toBe(own);
});

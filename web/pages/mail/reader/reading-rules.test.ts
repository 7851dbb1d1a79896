import { expect, it } from 'vitest';
import { rewriteMailColors } from './dark-paper.ts';
import { findOtpCode } from './one-time-code.ts';
import { plainTextToNestedQuoteHtml } from './plain-quotes.ts';

it.each([
  ['Your code: 482913.', '482913'],
  ['G-482913 is your verification code', '482913'],
  ['Msimbo wako ni 482 913. Usimpe mtu.', '482913'],
  ['Your OTP for TZS 45000 on 21/12/2026 is 7731', '7731'],
  ['Sign-in code K7P2QX', 'K7P2QX'],
  ['Pay TZS 482913', undefined],
  ['Use promo code 482913', undefined],
  ['Supplier code 300412, customer code: 10234', undefined],
  ['Msimbo wa mteja: 10234', undefined],
  ['Msimbo wa kuingia: 482913', '482913'],
  ['Verify your account\nCode: 482913', '482913'],
  ['Lost your code? Call 0754 222 333 before 12:30', undefined],
])('finds the code of "%s"', (text, code) => expect(findOtpCode({ subject: '', text })?.code).toBe(code));

it.each([
  ['color:#333333;margin:0', 'margin:0'],
  ['color: #000064', 'color:#7a7aae'],
  ['color:hsl(240, 100%, 19.6%)', 'color:#7a7aae'],
  ['color:#1010c0', 'color:#1010c0'],
  ['color:#333 !important', 'color:#333 !important'],
  ['border:1px solid #ccc;border-top-color:navy', 'border:1px solid #394254;border-top-color:#5959ac'],
  ['background:url(white.png) white', 'background:url(white.png) #242830'],
  ['background:linear-gradient(#fff,#000)', 'background:linear-gradient(#fff,#000)'],
  ['a:hover{color:rgb(0, 0, 100)}', 'a:hover{color:#7a7aae}'],
])('moves "%s" onto dark paper', (css, projected) => expect(rewriteMailColors(css)).toBe(projected));

it('nests plain quotes and escapes their text', () => {
  const html = plainTextToNestedQuoteHtml('a\n> <b>\n>> c\nd').replaceAll(/<blockquote[^>]*>/g, '[');
  expect(html.replaceAll('</blockquote>', ']').replaceAll(/<\/?div[^>]*>/g, '')).toBe('a[&lt;b&gt;[c]]d');
});

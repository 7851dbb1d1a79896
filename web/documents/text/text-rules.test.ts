/*
 * Pins down the text rules of printed documents with small tables of input and expected output.
 * The functions are called directly, without a page or a server. Several rows exist for one edge
 * each, so a changed expectation means that a printed document changes.
 */
import { describe, expect, test } from 'vitest';
import type { DocumentForm } from '#contract/documents/document-type.ts';
import { payslipAmountInWords } from './amount-in-words.ts';
import { customerFacingNotes, resolveDocumentTermsText, resolveModelPaymentDetails } from './closing-texts.ts';
import { formatLineDiscount, printedAmounts, printLineImageSrc } from './line-cells.ts';
import { normalizeLineDescription, splitLineDescription } from './line-description.ts';
import { arrangePartyLines, partyAddressLines } from './party-lines.ts';
import { formatCurrency, formatDate } from './print-formats.ts';

// A missing currency prints as shillings, rounded to the whole, and an empty amount counts as
// zero. The code `usd ` shows that case and stray spaces do not matter.
test.each([
  [99.5, undefined, 'TSh 100'],
  ['', 'TZS', 'TSh 0'],
  [12, 'usd ', 'USD 12'],
  [1234.5, 'USD', 'USD 1,234.50'],
])('%s %s prints as %s', (amount, currency, text) => expect(formatCurrency(amount, currency)).toBe(text));

// 21:30 UTC is already 00:30 of the next day in Tanzania, hence 06 Mar. Text that is no date
// prints as nothing.
test.each([
  ['2026-03-05', '05 Mar 2026'],
  ['2026-03-05T21:30:00Z', '06 Mar 2026'],
  ['05 Mar 2026', '05 Mar 2026'],
  ['soon', ''],
  [null, ''],
])('the date %s prints as "%s"', (value, text) => expect(formatDate(value)).toBe(text));

// Shillings round to the whole, so 250.5 reads as 251, while 99.99 dollars lose their cents and
// read as ninety-nine. The words carry no minus sign.
test.each([
  [0, 'TZS', 'Zero Tanzanian Shillings Only'],
  [250.5, '', 'Two Hundred Fifty-One Tanzanian Shillings Only'],
  [-1005, 'TZS', 'One Thousand Five Tanzanian Shillings Only'],
  [2_000_340_000, 'TZS', 'Two Billion Three Hundred Forty Thousand Tanzanian Shillings Only'],
  [99.99, 'usd', 'Ninety-Nine USD Only'],
])('%s %s in words', (amount, currency, words) => expect(payslipAmountInWords(amount, currency)).toBe(words));

describe('party lines', () => {
  // The second row keeps the spelling of the street text, because the city is already there in
  // capitals. The fourth compares country with town, not with the home country.
  test.each([
    [{ address: 'Plot 4\r\nSokoine  Road', city: 'Arusha', country: 'TANZANIA' }, ['Plot 4', 'Sokoine Road', 'Arusha']],
    [{ address: 'Plot 4\nARUSHA', city: 'Arusha' }, ['Plot 4', 'ARUSHA']],
    [{ town: 'Nairobi', country: 'Kenya' }, ['Nairobi, Kenya']],
    [{ city: 'Singapore', country: 'singapore' }, ['Singapore']],
  ])('the address of %o', (party, lines) => expect(partyAddressLines(party)).toEqual(lines));

  test('repeats and the name go, the place follows the street, and tax numbers come last', () => {
    // `Juma Ltd` goes because it equals the name, and `PLOT 4` because it repeats a line. `Moshi`
    // then lands after the street and before the phone number.
    const lines = ['Juma Ltd', 'TIN: 1', 'Plot 4', '0712', 'PLOT 4'];
    expect(arrangePartyLines(lines, 'Moshi', ['Plot 4'], 'juma ltd')).toEqual(['Plot 4', 'Moshi', '0712', 'TIN: 1']);
  });
});

describe('line descriptions', () => {
  // References are decoded before tags are removed, so an escaped `<b>` disappears like a real
  // one. `&#0;` stays because zero is no printable code point, and `&what;` because no such name
  // is known. The bullet typed inside a list item merges with the one that `<li>` adds.
  test.each([
    ['Bolts <10mm, nuts >5mm', 'Bolts <10mm, nuts >5mm'],
    ['<ul><li>One</li><li>• Two</\n li></ul>', '• One\n• Two'],
    ['Hosting<br>- WHMCS Item ID : 7', 'Hosting'],
    ['&lt;b&gt;Salt&lt;/b&gt; &amp; pepper &#x2022; &#0; &what;', 'Salt & pepper • &#0; &what;'],
    ['Pipe<script>alert(1)</script ><!-- note -->', 'Pipe'],
  ])('%j', (stored, plain) => expect(normalizeLineDescription(stored)).toBe(plain));

  test('the first line is the title', () => {
    // The blank line between title and body is filtered out before the split, so the body does not
    // start with an empty entry.
    expect(splitLineDescription('Mesh\n\nGalvanised')).toEqual({ title: 'Mesh', body: ['Galvanised'] });
    expect(splitLineDescription('')).toEqual({ title: '', body: [] });
  });
});

// A rate wins over an amount. Rates up to 1 are fractions: 0.07 becomes 7 per cent, and `toFixed`
// removes the floating-point tail of the multiplication.
test.each([
  [{ lineDiscountRate: 0.07, lineDiscountAmount: 5 }, '7%'],
  [{ lineDiscountRate: 12.5 }, '12.5%'],
  [{ lineDiscountAmount: 5000 }, '-TSh 5,000'],
  [{}, '-'],
])('the discount cell of %o', (line, text) => expect(formatLineDiscount({ description: '', ...line })).toBe(text));

test('a discounted line prints its own amount where no tax column shows', () => {
  // 2 at 5,000 less 10% make 9,000, and 18% tax brings that to 10,620. The unit price ignores the
  // discount, so the amount has to come from 10,620 / 1.18.
  const line = { description: '', quantity: 2, unitPrice: 5000, taxRate: 18, lineDiscountRate: 0.1, total: 10_620 };
  expect(printedAmounts([line], false)).toEqual([9000]);
});

// A path outside `/api/` gains that prefix, and a full address must match one of the origins. The
// logout row carries the image folder only in its query, which the check of the pathname does not
// count. `//` names another host, so it is not treated as a local path.
test.each([
  [{ imageUrl: '/inventory/item-images/a.png' }, '/api/inventory/item-images/a.png'],
  [{ image: 'https://api.test/api/inventory/item-images/a.png' }, 'https://api.test/api/inventory/item-images/a.png'],
  [{ productId: 'item-1' }, '/api/inventory/item-images/b.png'],
  [{ imageUrl: 'data:image/png;base64,AA==' }, 'data:image/png;base64,AA=='],
  [{ imageUrl: 'https://evil.test/inventory/item-images/a.png' }, ''],
  [{ imageUrl: '//evil.test/inventory/item-images/a.png' }, ''],
  [{ imageUrl: '/api/auth/logout?/inventory/item-images/' }, ''],
  [{ imageUrl: '/inventory/item-images/../a.png' }, ''],
  [{ imageUrl: 'data:image/svg+xml;base64,AA==' }, ''],
])('the picture of %o', (line, source) => {
  // The line holds a `productId`, which is matched against `itemId` as well; the first of `images`
  // serves when the entry has no `imageUrl`.
  const catalogue = [{ itemId: 'item-1', images: ['/api/inventory/item-images/b.png'] }];
  const origins = ['https://app.test', 'https://api.test'];
  expect(printLineImageSrc({ description: '', ...line }, { origins, catalogue })).toBe(source);
});

describe('closing texts', () => {
  // `CRDB` is one of the payment words, so these details are recognisable as real instructions.
  const bank = '<div>CRDB 0150</div>';

  // The tenant's details are put first only when the stored text comes from the mirror and names
  // no means of payment. `NMB 22` therefore stands alone even with the `[WHMCS-7]` tag, while `Ask
  // at the desk` is joined to the bank details because of that tag.
  test.each<[DocumentForm, string, string, notes?: string]>([
    ['delivery-note', 'NMB 22', ''],
    ['invoice', '', bank],
    ['quotation', 'NMB 22', 'NMB 22'],
    ['invoice', 'Pay online via WHMCS', `${bank}<div>Pay online via WHMCS</div>`],
    ['invoice', 'WHMCS invoice 4, or NMB 22', 'WHMCS invoice 4, or NMB 22'],
    ['invoice', 'Ask at the desk', `${bank}<div>Ask at the desk</div>`, '[WHMCS-7]'],
    ['invoice', 'NMB 22', 'NMB 22', '[WHMCS-7]'],
  ])('payment details of a %s holding %j', (documentType, paymentDetails, printed, notes = '') => {
    expect(resolveModelPaymentDetails({ documentType, paymentDetails, notes }, { paymentDetails: bank })).toBe(printed);
  });

  test('mirror lines leave the notes, a tag in mid-line stays', () => {
    // The pattern is anchored to the start of a line, which is why the third tag survives.
    const notes = '[WHMCS-7] Auto-imported from WHMCS on 1 May\n [WHMCS-7]\nSee [WHMCS-7]';
    expect(customerFacingNotes(notes)).toBe('See [WHMCS-7]');
  });

  test("only a quotation falls back on the tenant's terms", () => {
    // `<10` opens no tag because a digit follows the bracket, so the words after it are kept while
    // `<b>` and `<br>` are handled as markup.
    const settings = { quotationTermsAndConditions: '<b>Orders</b> <10 bags<br>are collected' };
    expect(resolveDocumentTermsText({ documentType: 'quotation' }, settings)).toBe('Orders <10 bags\nare collected');
    expect(resolveDocumentTermsText({ documentType: 'invoice' }, settings)).toBe('');
  });
});

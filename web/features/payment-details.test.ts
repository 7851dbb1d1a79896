/*
 * Checks that cleaned payment instructions keep their form on a second pass, and that documents
 * holding the company's former instructions are shown the present ones.
 */
import { expect, it } from 'vitest';
import { changedPaymentDetails, normalizeHtml, presentPaymentDetails } from './payment-details.ts';

it.each([
  ['', ''],
  ['<div> CRDB&nbsp;&nbsp;0150 </div>', '<div>CRDB 0150</div>'],
  ['<div>CRDB</div><br><div><strong> </strong></div><div>M-Pesa<br></div>', '<div>CRDB</div><br><div>M-Pesa</div>'],
  ['<strong>NMB</strong> 2071<br><br><em></em><br>Lipa Namba<br>', '<strong>NMB</strong> 2071<br><br>Lipa Namba'],
])('brings %j into a form that stays', (html, standard) => {
  expect(normalizeHtml(html)).toBe(standard);
  expect(normalizeHtml(standard)).toBe(standard);
});

it('knows the former details of the company, also after it has gone back to them', () => {
  const [crdb, nmb] = ['<div>CRDB 0150</div>', '<div>NMB 2071</div>'];
  // Applies the texts in turn, as successive saves would: crdb then nmb leaves nmb present and
  // crdb in the former list.
  const afterwards = (...texts: string[]) =>
    texts.reduce((settings, html) => ({ ...settings, ...changedPaymentDetails(settings, html) }), {});
  expect(
    [crdb, 'CRDB  0150', '', '<div>Exim 33</div>'].map((own) => presentPaymentDetails(own, afterwards(crdb, nmb))),
  ).toEqual([nmb, nmb, nmb, '<div>Exim 33</div>']);
  // Here both texts are on the former list, and both lead to crdb, the present one.
  expect([crdb, nmb].map((own) => presentPaymentDetails(own, afterwards(crdb, nmb, crdb)))).toEqual([crdb, crdb]);
  expect(presentPaymentDetails(crdb, afterwards(crdb, ''))).toBe('');
});

import { expect, it } from 'vitest';
import { normalizeHtml } from './payment-details.ts';

it.each([
  ['', ''],
  ['<div> CRDB&nbsp;&nbsp;0150 </div>', '<div>CRDB 0150</div>'],
  ['<div>CRDB</div><br><div><strong> </strong></div><div>M-Pesa<br></div>', '<div>CRDB</div><br><div>M-Pesa</div>'],
  ['<strong>NMB</strong> 2071<br><br><em></em><br>Lipa Namba<br>', '<strong>NMB</strong> 2071<br><br>Lipa Namba'],
])('brings %j into a form that stays', (html, standard) => {
  expect(normalizeHtml(html)).toBe(standard);
  expect(normalizeHtml(standard)).toBe(standard);
});

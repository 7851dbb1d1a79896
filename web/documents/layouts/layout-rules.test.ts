/*
 * Feeds plain data to the rules behind a printed document and compares the result: design classes,
 * resolved template settings, ledger details, QR text, currency and addresses. Where cases differ
 * just in data, they stand as rows of a table. Nothing is rendered, and the last test alone
 * replaces a global, the page's location.
 */
import { expect, test, vi } from 'vitest';
import type { DocumentData } from '#contract/documents/document-data.ts';
import { apiPathOf, withBaseHref } from '../output/addresses.ts';
import { normalizeModelCurrencyCode } from '../output/model-currency.ts';
import { resolveTemplateClass } from '../templates/design-library.ts';
import { resolveTemplateSettings, withSealShown } from '../templates/template-settings.ts';
import { buildDocumentQrPayload } from './document-qr.ts';
import { ledgerPrintMetaRows } from './ledger-meta-rows.ts';

// Capitals and outer spaces are ignored: ' Executive-CLASSIC' still gives one class for each of
// its two parts.
test.each([
  ['', 'tpl-modern'],
  ['invoice-minimal', 'tpl-minimal'],
  ['invoice-monochrome', 'tpl-ledger tpl-modern'],
  [' Executive-CLASSIC', 'tpl-executive tpl-classic'],
])('the design "%s" has the classes %s', (id, classes) => expect(resolveTemplateClass(id)).toBe(classes));

test("saved switches beat the defaults, and a type without an entry borrows only the invoice's look", () => {
  const invoice = {
    template: 'invoice-classic',
    footerText: 'Pay soon',
    displayOptions: { showQr: false, showSeal: false },
  };
  const settings = { sealImageUrl: '/seal.png', templateSettings: { perDoc: { invoice } } };
  expect(resolveTemplateSettings(settings, 'invoice')).toMatchObject({
    includeQr: false,
    includeSeal: false,
    includeLogo: true,
  });
  // perDoc has no entry for this type. It takes the invoice's design, but neither its footer 'Pay
  // soon' nor its switched-off seal, so includeSeal is true here.
  expect(resolveTemplateSettings(settings, 'goods_received_note')).toMatchObject({
    template: 'invoice-classic',
    footerText: '',
    includeSeal: true,
    sealImageUrl: '/seal.png',
  });
});

test('the first company seal prints on templates saved before it, but for those with a seal of their own', () => {
  const entry = { template: 'invoice-classic', displayOptions: { showQr: false, showSeal: false } };
  const perDoc = { invoice: entry, receipt: { ...entry, sealImageUrl: '/own.png' } };
  // The company seal is added after withSealShown has run, so that function sees settings without
  // one. The invoice's seal is turned on and its QR switch left alone; the receipt names
  // '/own.png' and keeps its false.
  const settings = { ...withSealShown({ templateSettings: { perDoc } }), sealImageUrl: '/seal.png' };
  expect(resolveTemplateSettings(settings, 'invoice')).toMatchObject({ includeSeal: true, includeQr: false });
  expect(resolveTemplateSettings(settings, 'receipt')).toMatchObject({ includeSeal: false });
});

test.each<[DocumentData, string[]]>([
  [{ documentType: 'delivery-note' }, ['Invoice Ref: —']],
  [{ documentType: 'packing-slip', invoiceReference: 'INV-1' }, ['Invoice Ref: INV-1', 'Packages: 1']],
  [{ documentType: 'receipt', paymentDate: '2026-03-05' }, ['Receipt Date: 05 Mar 2026', 'Terms: Payment received']],
  [
    { documentType: 'invoice', dueAt: '2026-04-01', salesPersonName: 'Asha', projectName: 'Depot' },
    ['Due Date: 01 Apr 2026', 'Salesperson: Asha', 'Reference: Depot'],
  ],
])('the ledger details of %o', (model, rows) => {
  // Details without a value are absent: the delivery note has no date, so just its dash row
  // remains. dueAt stands in for a missing dueDate, and projectName for a missing reference
  // number.
  expect(ledgerPrintMetaRows(model).map(({ label, value }) => `${label}: ${value}`)).toEqual(rows);
});

test('the QR text leaves out what is missing, and links only a stored document', () => {
  const payload = (documentId?: string) =>
    buildDocumentQrPayload({ documentType: 'credit-note', documentId }, 'Juma', 'https://app.test');
  expect(payload()).toBe('JUMA DOCUMENT\nType: Credit Note\nReference: Credit Note\nCompany: Juma');
  // The ampersand in the id becomes %26, so it cannot begin another query parameter.
  expect(payload('a&b')).toContain(
    'Portal: https://app.test/portal/customer/?documentType=credit-note&documentId=a%26b',
  );
});

// A CURRENCY row outranks the total: 'kes' beats 'USD 4' and comes out in capitals. Without that
// row the total's own sign decides.
test.each([
  [{ metaRows: [{ label: 'CURRENCY', value: 'kes' }], totalText: 'USD 4' }, 'KES'],
  [{ totalText: 'USD 4' }, 'USD'],
  [{ totalText: 'TSh 4' }, 'TZS'],
])('the currency of %o', (model, code) =>
  expect(normalizeModelCurrencyCode({ documentType: 'invoice', ...model })).toBe(code),
);

test.each([
  ['https://other.test/messaging/document-media/a.pdf?v=1', '/api/messaging/document-media/a.pdf?v=1'],
  ['/api/a.pdf', '/api/a.pdf'],
  ['', ''],
])('the announced file %s is read from "%s"', (address, path) => expect(apiPathOf(address)).toBe(path));

test.each([
  ['<html><header>', '<html><head><base href="https://app.test/"></head><header>'],
  ['<head lang="en">', '<head lang="en"><base href="https://app.test/">'],
  ['<base href="/x/">', '<base href="/x/">'],
  ['<img src="vexla-app://-/a.png">', '<base href="https://app.test/"><img src="https://app.test/a.png">'],
])('the base address of %s', (html, based) => {
  // The page runs under the desktop scheme here, so the picture in the last row counts as the
  // page's own and moves to the public origin. A base address already present is kept.
  vi.stubGlobal('location', { origin: 'vexla-app://-' });
  expect(withBaseHref(html, 'https://app.test')).toBe(based);
});

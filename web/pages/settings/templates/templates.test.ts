/*
 * Checks the sums of the sample documents and the rules for template entries: what a save writes,
 * what counts as customised, how brand colours and signatures pass between types, and which design
 * an old id opens. Several tests save with templateRecord and feed the result back into the
 * reading functions, because a stored record has to read back the same way.
 */
import { expect, test } from 'vitest';
import { getTemplateOptions } from '#documents/templates/design-library.ts';
import { resolveTemplateSettings, TPL_OPTION_DEFAULTS } from '#documents/templates/template-settings.ts';
import { DOCUMENT_TYPES, type TemplateType } from './document-types.ts';
import { buildTemplatePreviewDocument } from './sample-document.ts';
import {
  designOf,
  entryOf,
  isTemplateCustomized,
  type PerDoc,
  templateRecord,
  type Templates,
  withDesign,
  withoutArtwork,
} from './template-entries.ts';

const SIGNED = { signatureImageUrl: 'data:image/png;base64,AA', signatureName: 'Neema Mushi' };
/**
 * Leaves out the brand colour and the company seal, so a test that needs a brand adds it itself.
 */
const templatesOf = (perDoc: PerDoc = {}): Templates => ({ perDoc, hasCompanySeal: false });
const customised = (templates: Templates) => DOCUMENT_TYPES.filter((type) => isTemplateCustomized(templates, type));

// The receipt has no tax and is paid in full; the invoice adds 627,840 of tax to 3,488,000 and is
// wholly unpaid.
test.each([
  ['invoice', { subtotalAmount: 3_488_000, taxAmount: 627_840, totalAmount: 4_115_840, outstandingAmount: 4_115_840 }],
  ['receipt', { taxAmount: 0, totalAmount: 3_488_000, outstandingAmount: 0 }],
] as const)('the sample %s adds up', (type, totals) => {
  expect(buildTemplatePreviewDocument(type, {})).toMatchObject(totals);
});

test('a save stamps only the open type, and an emptied footer falls back to its note', () => {
  const record = templateRecord(templatesOf({ quotation: { footerText: '' } }), 'quotation', 'Mar 15, 2026');
  // Comparing the key lists also pins their order.
  expect(Object.keys(record.perDoc)).toEqual(DOCUMENT_TYPES);
  expect(record.perDoc.quotation?.footerText).toBe('We look forward to working with you.');
  // The other types now have stored entries as well, but with default looks and no date, so they
  // do not count as customised.
  expect(customised(templatesOf(record.perDoc))).toEqual(['quotation']);
});

test('a save keeps the entries of types that have no editor here', () => {
  // The key is outside TemplateType, hence the cast further down.
  const others = { 'order-request': { template: 'order-request-classic' } };
  expect(templateRecord(templatesOf(others as PerDoc), 'invoice', 'Mar 15, 2026').perDoc).toMatchObject(others);
});

test("what has no colour of its own keeps the brand's, also after another type is saved", () => {
  const templates = { ...templatesOf({ quotation: { color: '#0f766e' } }), brandColor: '#d4273b' };
  const { perDoc } = templateRecord(templates, 'delivery-note', 'Mar 15, 2026');
  // Reads the same saved entries under whichever brand colour is given, as if the company had
  // changed it after the save.
  const colourOf = (type: TemplateType, brandColor: string) =>
    entryOf({ ...templates, perDoc, brandColor }, type).color;
  expect(colourOf('invoice', '#d4273b')).toBe('#d4273b');
  expect(colourOf('invoice', '#111111')).toBe('#111111');
  expect(colourOf('quotation', '#d4273b')).toBe('#0f766e');
  // No brand colour is passed here, so an undefined result shows that the save stored none for the
  // invoice.
  expect(resolveTemplateSettings({ templateSettings: { perDoc } }, 'invoice').color).toBeUndefined();
});

test('a signature serves the other types without customising them, and can be taken off again', () => {
  const templates = templatesOf({
    invoice: { displayOptions: TPL_OPTION_DEFAULTS },
    quotation: { ...SIGNED, displayOptions: { ...TPL_OPTION_DEFAULTS, showSignature: true } },
  });
  expect(entryOf(templates, 'receipt')).toMatchObject({ ...SIGNED, displayOptions: { showSignature: true } });
  // The invoice borrows the picture but has display options of its own, so its signature switch
  // stays off.
  expect(entryOf(templates, 'invoice')).toMatchObject({ ...SIGNED, displayOptions: { showSignature: false } });

  const { perDoc } = templateRecord(templates, 'quotation', 'Mar 15, 2026');
  // After the save the invoice is the first type with a picture, and its switch is off. The
  // receipt was stored with the switch on, which now differs from its default, so this passes
  // because the comparison leaves that switch out.
  expect(customised(templatesOf(perDoc))).toEqual(['quotation']);
  const cleared = withoutArtwork(perDoc, 'signatureImageUrl', SIGNED.signatureImageUrl);
  expect(entryOf(templatesOf(cleared), 'quotation').signatureImageUrl).toBe('');
});

// The three cases are a family found at the end of the id, the one id that is mapped by name, and
// an unknown family, which opens the first design.
test.each([
  ['royal-executive', 'receipt-executive'],
  ['ledger', 'receipt-monochrome'],
  ['withdrawn', 'receipt-modern'],
])('the stored design %s opens as %s', (stored, opened) => {
  expect(designOf('receipt', stored)?.id).toBe(opened);
});

// The capitals in the first case check that a colour equal to the design's accent is recognised
// whatever its case, and so is replaced.
test.each([
  ['#408DFB', '#0f766e'],
  ['#d4273b', '#d4273b'],
])('picking a design with the colour at %s leaves it at %s', (color, expected) => {
  const entry = entryOf(templatesOf({ invoice: { color } }), 'invoice');
  const compact = getTemplateOptions('invoice').filter(({ family }) => family === 'compact');
  // Expecting a list of one also checks that there is exactly one compact design.
  expect(compact.map((design) => withDesign('invoice', entry, design).color)).toEqual([expected]);
});

/*
 * Prints one invoice in every invoice design and in two currencies, then reads the amounts back
 * from the HTML to check that the printed lines add up to the figure below them.
 */
import { expect, test, vi } from 'vitest';
import { documentTotals } from '#contract/accounting/document-totals.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { sumBy } from '#contract/money.ts';
import { buildPrintHtml } from '#documents/layouts/document-layout.tsx';
import { letterheadProfile } from '#documents/letterhead/letterhead-profile.ts';
import { getTemplateOptions } from '#documents/templates/design-library.ts';
import { resolveTemplateSettings } from '#documents/templates/template-settings.ts';
import { invoiceModel } from './print-models.ts';

const lines = [
  { description: 'Cement', quantity: 351, unitPrice: 46_000, taxRate: 0.18 },
  { description: 'Sand', quantity: 2.5, unitPrice: 847.46, taxRate: 0.18 },
  { description: 'Gravel', quantity: 1, unitPrice: 12_711.86, taxRate: 0.18 },
  { description: 'Delivery', quantity: 1, unitPrice: 25_000.45, taxRate: 0 },
].map((line) => {
  // Each line is totalled alone here, while printed totals all lines together, so rounding that
  // differs between the two would show up.
  const { subtotalAmount: lineSubtotal, totalAmount: lineTotal } = documentTotals([line]);
  return { ...line, itemName: line.description, lineSubtotal, lineTotal };
});

function printed(design: string, currencyCode: string): string {
  const document = { lines, currencyCode, status: 'sent', ...documentTotals(lines) };
  return buildPrintHtml({
    model: invoiceModel({ document: document as AccountingDocument }),
    context: { tenantId: 't', settings: {}, profile: letterheadProfile({ companyName: 'Mrisho Ltd' }) },
    template: { ...resolveTemplateSettings({}, 'invoice'), template: design, includePaymentDetails: false },
  });
}

/**
 * Keeps only digits and dots, so "TSh 2,118.65" becomes 2118.65.
 */
const amountsIn = (html: string, pattern: RegExp) =>
  [...html.matchAll(pattern)].map(([, text = '']) => Number(text.replace(/[^\d.]/g, '')));

test.each(
  getTemplateOptions('invoice').flatMap(
    ({ id }) =>
      [
        [id, 'TZS'],
        [id, 'USD'],
      ] as const,
  ),
)('the lines of %s in %s add up to the figure under them', (design, currencyCode) => {
  vi.stubGlobal('location', { origin: 'https://app.test' });
  const html = printed(design, currencyCode);
  const printedLines = amountsIn(html, /<strong>((?:TSh|USD) [\d,.]+)<\/strong>/g);
  // A design with a Tax column is held against the Total, any other against the Subtotal.
  const [under] = amountsIn(
    html,
    html.includes('>Tax</th>') ? />Total<\/span> <span[^>]*>([^<]+)/g : />Subtotal<\/span> <span[^>]*>([^<]+)/g,
  );
  // Without this count, a pattern that matched nothing would pass below, as a sum of 0 against the
  // fallback 0.
  expect(printedLines).toHaveLength(lines.length);
  // The unit price must keep its cents in both currencies.
  expect(html).toContain('847.46');
  expect(sumBy(printedLines, (amount) => amount)).toBeCloseTo(under ?? 0, 2);
});

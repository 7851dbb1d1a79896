/*
 * Builds the document that the template preview prints, from fixed goods, the sample texts of the
 * type and the company's own contact and payment details. Types whose lines carry amounts also get
 * prices, tax and totals, worked out from the same goods so that the figures add up. Nothing is
 * read from stored documents.
 */
import type { DocumentData } from '#contract/documents/document-data.ts';
import { linesCarryAmounts } from '#contract/documents/document-type.ts';
import { BASE_CURRENCY, sumBy } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import type { LetterheadProfile } from '#documents/letterhead/letterhead-profile.ts';
import { formatCurrency } from '#documents/text/print-formats.ts';
import { type TemplateType, TPL_DOC_TYPES } from './document-types.ts';

const VAT_PERCENT = 18;
const ISSUE_DATE = 'Mar 15, 2026';

const LINES = [
  { description: 'Cement 42.5R', quantity: 40, unitPrice: 23_000, unitLabel: 'bags' },
  {
    description: 'BRC Mesh roll (6mm/5mm)\nGalvanised, 2.4m x 4.8m sheets',
    quantity: 6,
    unitPrice: 350_000,
    unitLabel: 'rolls',
  },
  { description: 'Marine board (12mm)', quantity: 12, unitPrice: 39_000, unitLabel: 'pcs' },
];

const PARTY_LINES = ['Bagamoyo Road, Dar es Salaam', 'TIN: 100-200-300', '+255 700 000 000', 'accounts@example.co.tz'];

/**
 * For the three goods the subtotals are 920,000, 2,100,000 and 468,000, together 3,488,000. At 18%
 * the tax is 627,840 and the total 4,115,840.
 */
function pricedContent(type: TemplateType): Partial<DocumentData> {
  // A receipt is shown without tax and as paid in full, so its outstanding amount comes to zero.
  const taxRate = type === 'receipt' ? 0 : VAT_PERCENT;
  const lines = LINES.map(({ description, quantity, unitPrice, unitLabel }) => {
    const subtotal = quantity * unitPrice;
    return {
      description,
      quantity,
      unitPrice,
      unitLabel,
      taxRate,
      total: subtotal + Math.round((subtotal * taxRate) / 100),
    };
  });
  const subtotalAmount = sumBy(lines, (line) => line.quantity * line.unitPrice);
  const totalAmount = sumBy(lines, (line) => line.total);
  // Taken as the difference, not computed from the rate again, so that subtotal and tax add up to
  // the total even when the lines were rounded.
  const taxAmount = totalAmount - subtotalAmount;
  const paidAmount = type === 'receipt' ? totalAmount : 0;
  const totalText = formatCurrency(totalAmount, BASE_CURRENCY);
  return {
    lines,
    subtotalAmount,
    taxAmount,
    totalAmount,
    totalText,
    paidAmount,
    outstandingAmount: totalAmount - paidAmount,
    summaryRows: [
      { label: 'Subtotal', value: formatCurrency(subtotalAmount, BASE_CURRENCY) },
      { label: `VAT (${taxRate}%)`, value: formatCurrency(taxAmount, BASE_CURRENCY) },
      { label: 'Total', value: totalText, emphasis: true },
    ],
  };
}

/** A believable document of the type, for the preview. The second party has the company's own contacts. */
export function buildTemplatePreviewDocument(type: TemplateType, company: Partial<LetterheadProfile>): DocumentData {
  const { reference, lastMetaRow, paymentTerms, bankDetails, party, secondParty } = TPL_DOC_TYPES[type];
  // The dash stands in when the company has no address, phone or email, so the row is not left
  // blank.
  const contacts = dotted(company.address, company.phone, company.email) || '—';
  // The spread at the end has to stay last: its priced lines replace the plain ones. For a type
  // without amounts it spreads false, which adds nothing.
  return {
    documentType: type,
    referenceNumber: reference,
    status: 'draft',
    issueDate: ISSUE_DATE,
    dueDate: 'Mar 29, 2026',
    currencyCode: BASE_CURRENCY,
    counterparty: { ...party, lines: PARTY_LINES },
    metaRows: [{ label: 'Date', value: ISSUE_DATE }, lastMetaRow],
    detailSections: [{ title: secondParty.label, rows: [{ label: secondParty.name, value: contacts }] }],
    notes: paymentTerms,
    paymentDetails: company.paymentDetails || bankDetails,
    lines: LINES.map(({ description, quantity, unitLabel }) => ({ description, quantity, unitLabel })),
    ...(linesCarryAmounts(type) && pricedContent(type)),
  };
}

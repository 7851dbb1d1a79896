/*
 * Supplies fixed documents for trying out printing and sending: an invoice, a delivery note and a
 * payslip. The invoice is built by a function, so its length can vary and its totals are worked
 * out from the lines. The other two are constants, and the delivery note shares its customer and
 * goods with the invoice. Some texts hold characters that mean something in HTML, and others hold
 * real tags.
 */
import type { DocumentData, PrintLine } from '#contract/documents/document-data.ts';
import { sumBy } from '#contract/money.ts';
import type { PayslipModel } from '#documents/payslip/payslip-model.ts';
import { formatCurrency } from '#documents/text/print-formats.ts';

/**
 * Stays the same however often the lines repeat, so the balance is 217,400 - 100,000 = 117,400 for
 * one repeat.
 */
const PAID = 100_000;

/**
 * The name is plain text with `&` and angle brackets in it: unless it is escaped, a browser would
 * read `<Contractors>` as a tag. Both documents point at this one object, so neither may change
 * it.
 */
const counterparty = {
  label: 'Customer Details',
  name: 'Mrisho & Sons <Contractors>',
  lines: ['accounts@mrisho.test', '+255 754 310 220', 'Plot 8, Bagamoyo Road', 'Dar es Salaam', 'TIN: 104-220-913'],
};

const LINES = [
  {
    description: 'Cement 42.5R\n50 kg bag, delivered to site',
    quantity: 10,
    unitPrice: 18_000,
    taxRate: 18,
    unitLabel: 'bags',
  },
  {
    description: 'Bolts <10mm, nuts >5mm',
    sku: 'BLT-010',
    quantity: 2,
    unitPrice: 2500,
    taxRate: 0,
    unitLabel: 'boxes',
  },
];

/** An invoice of the two sample lines, `repeats` times over. */
export function sampleInvoice(repeats = 1): DocumentData {
  // Each line is copied before its total is added, which leaves `LINES` as it is for the delivery
  // note. The total includes tax: 10 x 18,000 x 1.18 = 212,400 for the cement and 2 x 2,500 =
  // 5,000 for the untaxed bolts.
  const lines: PrintLine[] = Array.from({ length: repeats }, () =>
    LINES.map((line) => ({ ...line, total: line.quantity * line.unitPrice * (1 + line.taxRate / 100) })),
  ).flat();
  // Before tax: 180,000 + 5,000 = 185,000 for one repeat.
  const subtotal = sumBy(LINES, (line) => line.quantity * line.unitPrice) * repeats;
  // Tax is what the line totals add to the subtotal, 217,400 - 185,000 = 32,400, so the summary
  // rows agree with the lines.
  const tax = sumBy(lines, (line) => line.total) - subtotal;

  return {
    documentType: 'invoice',
    title: 'Invoice',
    referenceNumber: 'INV-2026-0042',
    statusLabel: 'Partially Paid',
    issueDate: '15 Mar 2026',
    dueDate: '29 Mar 2026',
    totalText: formatCurrency(subtotal + tax),
    counterparty,
    metaRows: [
      { label: 'Issue Date', value: '15 Mar 2026' },
      { label: 'Due Date', value: '29 Mar 2026' },
      { label: 'Salesperson', value: 'Asha Kimaro' },
    ],
    linesHeading: 'Invoice Items',
    lines,
    summaryRows: [
      { label: 'Subtotal', value: formatCurrency(subtotal) },
      { label: 'Tax', value: formatCurrency(tax) },
      { label: 'Total', value: formatCurrency(subtotal + tax), emphasis: true },
      { label: 'Paid', value: formatCurrency(PAID) },
      { label: 'Balance Due', value: formatCurrency(subtotal + tax - PAID), emphasis: true },
    ],
    paymentDetails: '<div><b>CRDB Bank</b> 0150 4417 2290 0</div><div><b>M-Pesa</b> Lipa Namba 552 018</div>',
    notes: 'Deliver through the <b>back</b> gate.\nAsk for Mzee Mrisho.',
    termsAndConditions: 'Goods remain our property until they are paid for in full.',
  };
}

export const sampleDeliveryNote: DocumentData = {
  documentType: 'delivery-note',
  referenceNumber: 'DN-2026-0033',
  invoiceReference: 'INV-2026-0042',
  issueDate: '16 Mar 2026',
  shippingMethod: 'Own lorry',
  deliveryAddress: 'Site office, Tegeta\nDar es Salaam',
  counterparty,
  linesHeading: 'Delivered Items',
  lines: LINES,
  signatureBlocks: [
    { label: 'Delivered By', hint: 'Name, signature and date' },
    { label: 'Received By', hint: 'Name, signature and date' },
  ],
};

/**
 * The sums are written out, not computed, so a changed amount means changing `gross` and `net`
 * too: 1,500,000 + 150,000 = 1,650,000, less 250,432.5 and 165,000, leaves 1,234,567.5. Overtime
 * is zero and lacks the `always` mark that the basic salary has.
 */
export const samplePayslip: PayslipModel = {
  runNumber: 'PR-2026-03',
  period: 'March 2026',
  payDate: '2026-03-28',
  signatoryRole: 'HR / Payroll',
  employee: {
    fullName: 'Asha Kimaro',
    employeeNumber: 'EMP-014',
    designation: 'Sales Manager',
    department: 'Sales',
    taxId: '131-552-904',
    nssfMemberNumber: '60412877',
    bankName: 'NMB Bank',
    bankAccountNumber: '2011 0044 718',
    paymentMethod: 'Bank Transfer',
  },
  earnings: [
    { label: 'Basic Salary', amount: 1_500_000, always: true },
    { label: 'Allowances', amount: 150_000 },
    { label: 'Overtime', amount: 0 },
  ],
  deductions: [
    { label: 'PAYE (Income Tax)', amount: 250_432.5 },
    { label: 'NSSF (Pension 10%)', amount: 165_000 },
  ],
  gross: 1_650_000,
  net: 1_234_567.5,
};

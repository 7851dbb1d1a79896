/*
 * Checks the models from which invoices, receipts, delivery notes and credit notes are printed.
 * The tests start from the one paid `invoice` below and spread it into a copy where they need
 * other values, so the shared object stays unchanged. Many compare with `toMatchObject`, which
 * looks at the named fields and lets others pass.
 */
import { expect, test } from 'vitest';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { addressedDocument, creditNoteModel, deliveryNoteModel, invoiceModel, receiptModel } from './print-models.ts';

/**
 * The sums agree: 2 × 500 is 1,000, 7.5% of that is 75, and 1,075 is paid in full. Later tests
 * count on these figures, so change them together.
 */
const invoice: AccountingDocument = {
  invoiceId: 'doc-1',
  documentType: 'invoice',
  referenceNumber: 'INV-<7>',
  status: 'paid',
  customerId: 'cust-1',
  customerName: 'Juma Mrisho',
  issueDate: '2026-03-05',
  currencyCode: 'TZS',
  exchangeRate: 1,
  notes: '[WHMCS-123] Auto-imported from WHMCS\nThank you',
  lines: [
    {
      description: 'Cement',
      itemName: 'Cement',
      quantity: 2,
      unitPrice: 500,
      taxRate: 0.075,
      lineSubtotal: 1000,
      lineTotal: 1075,
    },
  ],
  subtotalAmount: 1000,
  taxAmount: 75,
  totalAmount: 1075,
  paidAmount: 1075,
  creditedAmount: 0,
  outstandingAmount: 0,
  payments: [],
  createdAt: '',
};

test('an invoice prints its exact tax, no mirror tag, and its number as text in the payment block', () => {
  const customer = { customerId: 'cust-1', displayName: ' mrisho ltd', companyName: 'Mrisho Ltd', tin: '123' };
  // The stored rate 0.075 becomes 7.5. The company name wins over the display name, the tagged
  // first line of the notes is gone, and the angle brackets of the number are escaped.
  expect(invoiceModel({ document: invoice, customer })).toMatchObject({
    watermark: 'PAID',
    notes: 'Thank you',
    counterparty: { name: 'Mrisho Ltd', lines: ['TIN: 123'] },
    lines: [{ taxRate: 7.5, taxRateText: '7.5%', totalText: 'TSh 1,075' }],
    paymentDetails: 'Please quote invoice INV-&lt;7&gt; when making payment.',
  });
});

test('an old debt prints the VAT that its price holds', () => {
  const [line] = invoice.lines;
  const chairs = { quantity: 5, unitPrice: 11_800, taxRate: 0, lineSubtotal: 59_000, lineTotal: 59_000 };
  // The tax fields say 0 and the rate stands in `includedTaxRate`. 59,000 / 1.18 is 50,000, which
  // leaves 9,000 of VAT and 10,000 for each of the 5.
  const lines = [{ ...line, ...chairs, includedTaxRate: 0.18, accountCode: ACCOUNT.openingBalances }];
  const document = { ...invoice, lines, subtotalAmount: 59_000, taxAmount: 0, totalAmount: 59_000 } as typeof invoice;
  // Arrays must match in length, so the two empty objects stand for rows that have to exist but
  // are not looked into.
  expect(invoiceModel({ document })).toMatchObject({
    lines: [{ unitPriceText: 'TSh 10,000', taxRateText: '18%', totalText: 'TSh 59,000' }],
    summaryRows: [{ value: 'TSh 50,000' }, { value: 'TSh 9,000' }, { value: 'TSh 59,000' }, {}, {}],
  });
});

test('a note without lines or a customer of its own takes them from its invoice', () => {
  // An empty id, an empty name and an empty list count as not given.
  const document = { ...invoice, customerId: '', customerName: '', lines: [] };
  const fromInvoice = { invoiceReference: 'INV-<7>', counterparty: { name: 'Juma Mrisho' } };
  // The delivery note takes over the quantity but shows no total.
  expect(deliveryNoteModel({ document, invoice })).toMatchObject({
    ...fromInvoice,
    lines: [{ quantity: 2, total: null }],
  });
  expect(creditNoteModel({ document, invoice })).toMatchObject({ ...fromInvoice, watermark: 'CREDIT' });
});

test.each([
  ['delivery_note', 'cust-1'],
  ['credit_note', 'former'],
] as const)('a %s whose invoice has another customer by now is for %s', (documentType, customerId) => {
  // The copy belongs to 'former' while the invoice has 'cust-1'. The delivery note follows the
  // invoice; the credit note keeps its own customer.
  const document = { ...invoice, documentType, customerId: 'former' };
  expect(addressedDocument({ document, invoice }).customerId).toBe(customerId);
});

test('an invoice that was paid and then credited says what became of the money', () => {
  const document = { ...invoice, creditedAmount: 1075 };
  // The first four rows are skipped, so the lists below begin at what was credited.
  const rowsOf = (heldAmount?: number) =>
    invoiceModel({ document, heldAmount })
      .summaryRows?.slice(4)
      .map(({ label, value }) => `${label} ${value}`);
  expect(rowsOf()).toEqual(['Credited TSh 1,075', 'Held for you TSh 1,075', 'Balance Due TSh 0']);
  // Without a held amount the whole credit counts as held. With 75 held, the other 1,000 of the
  // 1,075 must have been used or refunded.
  expect(rowsOf(75)).toContain('Used or refunded TSh 1,000');
});

test('a receipt for a part payment is dated when the money came, and says what is left', () => {
  const partPaid = { ...invoice, status: 'partially_paid', paidAmount: 500, outstandingAmount: 575 } as const;
  const payment = { amount: 200, paymentMethod: 'mobile_money' };
  // This payment of 200 is part of the 500 paid so far, and 1,075 − 500 leaves 575. The date is
  // that of the payment, not the invoice's 5 March.
  const { issueDate, summaryRows } = receiptModel({ document: partPaid }, { paidAt: '2026-03-19', payment });
  expect(issueDate).toBe('19 Mar 2026');
  // `toEqual` compares the whole list, so an added row or another order fails here.
  expect(summaryRows?.map(({ label, value }) => `${label} ${value}`)).toEqual([
    'Subtotal TSh 1,000',
    'Tax TSh 75',
    'Total TSh 1,075',
    'This Payment TSh 200',
    'Paid TSh 500',
    'Balance Due TSh 575',
  ]);
});

/*
 * Buys stock, sells it on credit and for cash, and pays the rent, following each paper from order
 * or quotation to payment. Rows are found by the name of the supplier or customer, or by amount,
 * and `typeTaxedLine` fills the item lines for purchases and sales alike. The steps share one
 * browser page and depend on their order, both for the records and, in one case, for the screen
 * left open.
 */
import { openedBy } from '#e2e/documents/showcase.ts';
import { choose } from '#e2e/harness/fields.ts';
import { expect } from '#e2e/harness/test.ts';
import type { RunningServer } from '#server/start-server.ts';
import type { Owner } from './owner.ts';
import { freshAddress } from './setting-up.ts';

const [SUPPLIER, CUSTOMER] = ['Wazo Cement', 'Juma Builders'];

/**
 * Returns a function, so that polling looks into the outbox afresh until the message has arrived.
 */
const mailTo = (server: RunningServer, address: string) => () => server.outbox().find(({ to }) => to === address)?.text;

async function typeTaxedLine({ page, field, fill }: Owner, item: string, cells: Record<string, string>): Promise<void> {
  // Narrows the fields labelled Item to the one that is a combobox.
  await choose(field('Item').and(page.getByRole('combobox')), item);
  await fill(cells);
  await choose(field('Tax'), 'VAT 18%');
}

/** 200 bags at 16,500 and VAT make 3,894,000. With the first 100, a bag now costs 16,000. */
export async function orderAndReceive(owner: Owner, server: RunningServer): Promise<void> {
  const { page, fill, pick, press, save, act, agree, row, look } = owner;
  const email = freshAddress('wazo');
  await page.goto('/procurement/?tab=vendors');
  await press('Add Supplier', page);
  await fill({ 'Supplier name': SUPPLIER, Email: email });
  await save('Save Supplier');

  await page.goto('/procurement/?tab=pos&action=new-po');
  await pick('Supplier', SUPPLIER);
  // The average cost follows from (100 × 15,000 + 200 × 16,500) ÷ 300 = 16,000, which later sets
  // the cost of the bags sold.
  await typeTaxedLine(owner, 'Cement', { Qty: '200', Rate: '16500' });
  await save('Save Purchase Order');
  await act(row(SUPPLIER), 'Approve');
  await expect(row(SUPPLIER)).toContainText(owner.words('Approved'));
  await act(row(SUPPLIER), 'Send to supplier');
  await agree();
  await expect.poll(mailTo(server, email)).toContain('3,894,000');

  const printed = await openedBy(page, () => act(row(SUPPLIER), 'Print'));
  // The `s` flag lets the match run over line breaks between the company name and the total.
  await expect(printed.locator('body')).toContainText(/Mlima Hardware.*3,894,000/s);
  // The line shows 200 × 16,500 before VAT; the total above includes 594,000 of VAT.
  await expect(printed.getByRole('row', { name: 'Cement' })).toContainText('3,300,000');
  await look('printed-order', printed);
  await printed.close();

  await act(row(SUPPLIER), 'Receive');
  await save('Record receipt');
  await look('orders');
}

export async function paySupplierInPart({ page, dialog, fill, save, act, row, look }: Owner): Promise<void> {
  // Opens no page of its own: it goes on from the list of orders where `orderAndReceive` ended.
  await act(row(SUPPLIER), 'Record invoice');
  await fill({ 'Invoice number': 'W-17' });
  await save('Record purchase invoice');
  // The button bears the amount still owed, so after 2,000,000 is paid it has to read 1,894,000.
  await dialog.getByRole('button', { name: 'TSh 3,894,000' }).click();
  await fill({ Amount: '2000000' });
  await save('Record Payment');
  await expect(dialog.getByRole('button', { name: 'TSh 1,894,000' })).toBeVisible();
  await look('purchase-invoice');
  await page.keyboard.press('Escape');
}

/** 250 bags at 20,000 and VAT make 5,900,000; they cost 4,000,000. */
export async function quoteAndInvoice(owner: Owner, server: RunningServer): Promise<void> {
  const { page, dialog, fill, pick, save, act, row, look } = owner;
  const email = freshAddress('juma');
  await page.goto('/accounting/?tab=customers&action=openNewCustomerModal');
  await fill({ 'Display Name': CUSTOMER, Email: email, Phone: '0754 000 111', TIN: '111-222-333' });
  await save('Save Customer');

  await page.goto('/accounting/?tab=quotes&action=openNewQuoteModal');
  await pick('Customer', CUSTOMER);
  // No rate is typed, so the price has to come from the imported item: 250 × 20,000 = 5,000,000
  // before VAT.
  await typeTaxedLine(owner, 'Cement', { Qty: '250' });
  await save('Save Quotation');
  await act(row(CUSTOMER), 'View');
  await look('quotation');
  await act(dialog, 'Accept');
  await expect(row(CUSTOMER)).toContainText(owner.words('Accepted'));
  // The invoice is saved as converted, with nothing typed again, so customer, line and tax must
  // come from the quotation.
  await act(row(CUSTOMER), 'Convert');
  await save('Save Invoice');

  await page.goto('/accounting/?tab=invoices');
  await act(row(CUSTOMER), 'Send');
  await expect.poll(mailTo(server, email)).toContain('INV-');
  await look('sending');
}

export async function printAndCollect({ page, fill, pick, save, act, row, look }: Owner): Promise<void> {
  await page.goto('/accounting/?tab=invoices');
  const printed = await openedBy(page, () => act(row(CUSTOMER), 'Print'));
  // The address and payment instructions were entered in the wizard and must reach the printed
  // invoice.
  for (const text of ['Mlima Hardware', 'Sokoine Road', 'CRDB 0150 2233 4455', CUSTOMER, '5,900,000']) {
    await expect(printed.locator('body')).toContainText(text);
  }
  await expect(printed.getByRole('row', { name: 'Cement' })).toContainText(/250.*20,000.*5,000,000/);
  await look('printed-invoice', printed);
  await printed.close();

  // The customer has a single invoice at this point. After the cash sale the name would match two
  // rows, so this step has to come before it.
  await act(row(CUSTOMER), 'Pay');
  await fill({ Amount: '4000000' });
  await pick('Deposit To', 'Bank Account');
  await save('Record Payment');
  await expect(row(CUSTOMER)).toContainText('TSh 1,900,000');
  await look('invoices');
}

/** 10 sheets at 32,000 and VAT make 377,600; they cost 250,000. */
export async function sellForCash(owner: Owner): Promise<void> {
  const { page, pick, save, act, row, words } = owner;
  await page.goto('/accounting/?tab=invoices&action=openNewInvoiceModal');
  await pick('Customer', CUSTOMER);
  await typeTaxedLine(owner, 'Iron sheet', { Qty: '10' });
  await save('Save Invoice');
  // Found by amount, because the customer now has two invoices: 10 × 32,000 = 320,000, and 57,600
  // of VAT.
  await act(row('377,600'), 'Pay');
  await pick('Deposit To', 'Bank Account');
  await save('Record Payment');
  await expect(row('377,600')).toContainText(words('Paid'));
}

export async function payRent({ page, fill, pick, save, row, look }: Owner): Promise<void> {
  await page.goto('/accounting/?tab=expenses&action=openNewExpenseModal');
  await pick('Expense Account', 'Rent');
  await fill({ Description: 'Yard rent', Amount: '150000' });
  // Paid from the same account that took the capital and the customer's money, so it lowers the
  // closing cash by 150,000.
  await pick('Paid From', 'Bank Account');
  await save('Save Expense');
  await expect(row('TSh 150,000').first()).toBeVisible();
  await look('expenses');
}

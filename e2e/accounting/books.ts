/*
 * Sets up and reads accounting records for the browser tests, and finds the fields of the document
 * editor. Customers, items and documents are created through the signed-in company's API, so they
 * pass through the server's own handling. Only addCopies and ledgerBalances go straight to the
 * server's modules with the company's context. The add helpers spread the caller's values over
 * their defaults, so a test names just what matters to it.
 */
import type { Locator, Page } from '@playwright/test';
import type { AccountingDocument, DocumentInput, DocumentType } from '#contract/accounting/document.ts';
import type { Customer } from '#contract/accounting/party.ts';
import type { Item, NewItem } from '#contract/inventory/item.ts';
import { choose } from '#e2e/harness/fields.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { accountTotals } from '#server/ledger/balances.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export const INVOICES = '/api/accounting/invoices';
export const INVOICE_LIST = '/accounting/?tab=invoices';

export function addCustomer({ api }: SignedIn, displayName = 'Juma Builders', details: object = {}) {
  return api.post<Customer>('/api/accounting/customers', { displayName, ...details });
}

export function addItem({ api }: SignedIn, item: Partial<NewItem> = {}) {
  return api.post<Item>('/api/inventory/items', { name: 'Cement', itemType: 'goods', sellingPrice: 18_000, ...item });
}

/** An issued invoice of TSh 100,000, unless told otherwise. */
export function addDocument({ api }: SignedIn, document: DocumentInput = {}) {
  // A caller's `lines` replace this array as a whole and are not merged with it, so they must be
  // complete.
  const lines = [{ description: 'Cement', quantity: 1, unitPrice: 100_000, taxRate: 0 }];
  return api.post<AccountingDocument>(INVOICES, { customerName: 'Juma Builders', status: 'sent', lines, ...document });
}

/** More than a page holds at once. */
export function addCopies({ context }: SignedIn, document: AccountingDocument, count = 520) {
  // One transaction around direct inserts, so either all copies are stored or none. Copies run
  // from COPY-1001 with total 1 to COPY-1520 with total 520, which tells them apart. Payment ids
  // get the copy's number as a suffix to stay distinct.
  context.db.transaction(() => {
    for (let copy = 1; copy <= count; copy += 1)
      documents.insert(context, {
        ...document,
        invoiceId: '',
        referenceNumber: `COPY-${1000 + copy}`,
        totalAmount: copy,
        payments: document.payments.map((payment) => ({ ...payment, paymentId: `${payment.paymentId}-${copy}` })),
      });
  });
}

export function storedInvoices(company: SignedIn): Promise<AccountingDocument[]> {
  return storedDocuments(company, 'invoice');
}

/** In shillings by account code, debit positive. */
export function ledgerBalances({ context }: SignedIn): Record<string, number> {
  // Nets are kept in hundredths, so 11,800,000 becomes 118,000. Accounts at zero are left out, so
  // an exact comparison must not list them.
  return Object.fromEntries(
    accountTotals(context).flatMap(({ account, net }) => (net ? [[account.accountCode, net / 100]] : [])),
  );
}

export async function openNewInvoice(page: Page): Promise<Locator> {
  await page.goto(`${INVOICE_LIST}&action=openNewInvoiceModal`);
  return page.getByRole('dialog', { name: 'New Invoice' });
}

/**
 * Takes a line's position from zero and returns locators, which search the page only when used.
 * Labels must match exactly, or a short one such as 'Tax' could match a longer label too.
 */
export function sheetLine(editor: Locator, index: number) {
  const row = editor.locator('.line-row').nth(index);
  const cell = (name: string) => row.getByLabel(name, { exact: true });
  return {
    row,
    item: cell('Item'),
    quantity: cell('Qty'),
    rate: cell('Rate'),
    discount: cell('Discount percent'),
    tax: cell('Tax'),
  };
}

export async function storedDocuments({ api }: SignedIn, type: DocumentType): Promise<AccountingDocument[]> {
  // The reply holds its documents under `invoices`, whichever type is asked for.
  return (await api.get<{ invoices: AccountingDocument[] }>(`${INVOICES}?documentType=${type}`)).invoices;
}

/** Types one free-text line with 18% VAT. */
export async function typeTaxedLine(editor: Locator, name: string, quantity: number, price: number): Promise<void> {
  // It works on the first line only, so a second call in the same editor overwrites the first.
  const line = sheetLine(editor, 0);
  await line.item.fill(name);
  await line.quantity.fill(String(quantity));
  await line.rate.fill(String(price));
  await choose(line.tax, 'VAT 18%');
}

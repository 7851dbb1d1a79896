import type { AccountingDocument } from '#contract/accounting/document.ts';
import { withheldOn } from '#contract/accounting/held-money.ts';
import { roundMoney } from '#contract/money.ts';
import { accountingData } from '../accounting-api.ts';

/** What is still to be withheld from the supplier, where Procurement recorded the invoice behind a bill. */
export async function taxToWithhold(bill: AccountingDocument): Promise<number> {
  if (bill.documentType !== 'bill' || bill.sourceModule !== 'procurement') return 0;
  const query = { accountingBillId: bill.invoiceId };
  const invoices = await accountingData.rows('GET /procurement/purchase-invoices', 'purchaseInvoices', { query });
  const invoice = invoices.ok && invoices.data.find(({ accountingBillId }) => accountingBillId === bill.invoiceId);
  if (!invoice) return 0;
  const left = roundMoney(invoice.withholdingTaxAmount - withheldOn(bill));
  return Math.min(Math.max(left, 0), bill.outstandingAmount);
}

import type { LineInput } from '#contract/accounting/document.ts';
import { chargedTaxRate, standardTaxRate } from '#contract/inventory/charged-tax.ts';
import { roundMoney } from '#contract/money.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { items } from '#server/stock/items.ts';

/** The item's own rate. What is not in the catalogue, or says nothing of tax, bears what a registered company charges. */
export function vatRateOf(context: TenantContext, productId?: string): number {
  const item = items.find(context, productId);
  return (item && chargedTaxRate(item)) ?? standardTaxRate(companyOf(context));
}

/** A line whose price was agreed with its VAT: 1,180 at 18% is 1,000 and 180. */
export function lineWithVatIncluded(line: Omit<LineInput, 'taxRate'>, taxRate: number): LineInput {
  return { ...line, unitPrice: line.unitPrice / (1 + taxRate), taxRate };
}

/** One line that takes back a part of a document, with that part's share of the document's tax. */
export function shareOfDocument(
  line: Pick<LineInput, 'description' | 'accountCode'>,
  amount: number,
  document: { taxAmount: number; totalAmount: number },
): LineInput {
  const unitPrice = roundMoney(amount * (1 - document.taxAmount / (document.totalAmount || 1)));
  return { ...line, quantity: 1, unitPrice, taxRate: unitPrice > 0 ? (amount - unitPrice) / unitPrice : 0 };
}

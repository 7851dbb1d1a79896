/*
 * Types how other modules post a farm document or a tank purchase into the accounting books. The
 * reply may give the new id at the top or inside `invoice`.
 */
import type { FarmDocument } from '../farming/manage/farm-documents.ts';
import type { OfTenant } from '../requests.ts';

/** The notes begin with the purchase's tag. */
interface TankPurchaseExpense {
  customerName: string;
  documentType: 'expense';
  notes: string;
  issueDate: string;
  currencyCode: 'TZS';
  status: 'paid';
  paidAmount: number;
  /**
   * A tuple, so exactly one line: with quantity 1 and no tax, its unit price is the whole amount.
   */
  lines: [{ description: string; quantity: 1; unitPrice: number; taxRate: 0; category: 'fuel' }];
  source_module?: 'tarvolt360';
  origin_signature: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /** As other modules post it. */
    'POST /accounting/invoices': {
      body: OfTenant & (FarmDocument | TankPurchaseExpense);
      reply: { invoiceId?: string; referenceNumber?: string; invoice?: { invoiceId?: string } };
    };
  }
}

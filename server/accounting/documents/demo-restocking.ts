import type { AccountingDocument, LineInput } from '#contract/accounting/document.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { DemoCompany } from '#server/platform/demo.ts';
import { receiveStock } from '#server/stock/move-stock.ts';

const DOCUMENTS = '/api/accounting/invoices';
const SUPPLIER = 'Bandari Building Supplies Ltd';

export interface PlannedSale {
  branchId: string;
  lines: LineInput[];
}

/** Buys in what the coming sales will take off the shelves, on one bill that is paid when it falls due. */
export async function restockFor({ api, context }: DemoCompany, sales: PlannedSale[], issueDate: string) {
  const goods = sales.flatMap(({ branchId, lines }) =>
    lines.filter(({ itemType }) => itemType !== 'service').map((line) => ({ ...line, branchId })),
  );
  const dueDate = addDays(issueDate, 30);
  const bill = await api.post<AccountingDocument>(DOCUMENTS, {
    documentType: 'bill',
    status: 'received',
    customerName: SUPPLIER,
    subject: 'Monthly stock order',
    issueDate,
    dueDate,
    lines: goods.map(({ description, quantity, unitOfMeasure, costPrice, taxRate }) => ({
      description,
      quantity,
      unitOfMeasure,
      taxRate,
      unitPrice: costPrice,
      accountCode: ACCOUNT.goodsReceivedNotInvoiced,
    })),
  });

  for (const { productId, branchId, quantity, costPrice } of goods) {
    receiveStock(context, {
      itemId: productId ?? '',
      movementType: 'purchase_receipt',
      branchId,
      quantity,
      unitCost: costPrice,
      narration: `${bill.referenceNumber} · ${SUPPLIER}`,
      occurredAt: issueDate,
      counterAccount: ACCOUNT.goodsReceivedNotInvoiced,
    });
  }

  if (dueDate > today()) return;
  await api.post(`${DOCUMENTS}/${bill.invoiceId}/pay`, {
    paidAmount: bill.totalAmount,
    paymentMethod: `account:${ACCOUNT.bank}`,
    paymentDate: dueDate,
  });
}

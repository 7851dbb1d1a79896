import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { filedWords } from '#features/fiscal-capture/filed-words.ts';
import { accountingData } from '../accounting-api.ts';

/** Pending and failed attempts count as none, wherever they stand in the list. */
export async function fiscalReceiptForInvoice({ referenceNumber, invoiceId }: AccountingDocument) {
  const result = await accountingData.rows('GET /tra-vfd/receipts', 'receipts?', {
    query: { receiptNumber: referenceNumber, invoiceId },
  });
  return mapResult(result, (receipts) => {
    const own = receipts
      .filter(({ receiptNumber }) => receiptNumber && [referenceNumber, invoiceId].includes(receiptNumber))
      .map((receipt) => ({ ...receipt, verificationCode: receipt.verificationCode || receipt.rctVnum }));
    return (
      own.find((receipt) => receipt.verificationCode) ??
      own.find(({ submissionStatus, status = '' }) => /^(submitted|success)$/i.test(submissionStatus ?? status))
    );
  });
}

/** To be said before invoices are changed that the tax authority knows. Empty for any other. */
export async function filedWarning(...documents: readonly AccountingDocument[]): Promise<string> {
  const filed = documents.filter(({ fiscalReceiptNumber, status }) => fiscalReceiptNumber && status !== 'voided');
  const [invoice] = filed;
  if (!invoice) return '';
  if (filed.length > 1) {
    const numbers = filed.map(({ referenceNumber }) => referenceNumber);
    const some = numbers.slice(0, 5).join(', ') + (numbers.length > 5 ? ' …' : '');
    return lang(
      `TRA has receipts for ${numbers.length} of these (${some}). They stay as they were filed, whatever you change here.`,
      `TRA ina risiti za ${numbers.length} kati ya hizi (${some}). Zitabaki kama zilivyowasilishwa, hata ukibadilisha hapa.`,
    );
  }
  const found = await fiscalReceiptForInvoice(invoice);
  const total = found.ok && found.data?.requestPayload?.totals?.totalTaxInclusive;
  const { referenceNumber } = invoice;
  const sum = total ? formatMoney(total) : formatMoney(invoice.totalAmount, invoice.currencyCode);
  return filedWords(sum, referenceNumber);
}

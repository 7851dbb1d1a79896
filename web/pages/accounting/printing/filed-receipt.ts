import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { accountingData } from '../accounting-api.ts';

/** Pending and failed attempts count as none, wherever they stand in the list. */
export async function fiscalReceiptForInvoice({ referenceNumber, invoiceId }: AccountingDocument) {
  const result = await accountingData.rows('GET /tra-vfd/receipts', 'receipts?');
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

/** To be said before an invoice is changed that the tax authority knows. Empty for any other. */
export async function filedWarning(invoice: AccountingDocument): Promise<string> {
  if (!invoice.fiscalReceiptNumber) return '';
  const found = await fiscalReceiptForInvoice(invoice);
  const filed = found.ok && found.data?.requestPayload?.totals?.totalTaxInclusive;
  const { referenceNumber } = invoice;
  const sum = filed ? formatMoney(filed) : formatMoney(invoice.totalAmount, invoice.currencyCode);
  return lang(
    `TRA has a receipt of ${sum} for ${referenceNumber}. It stays as it was filed, whatever you change here.`,
    `TRA ina risiti ya ${sum} ya ${referenceNumber}. Itabaki kama ilivyowasilishwa, hata ukibadilisha hapa.`,
  );
}

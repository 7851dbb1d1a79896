/*
 * Prints or downloads the tax receipt of one sale. `outputReceipt` looks the receipt up first: a
 * failed lookup closes the window and shows an error, and a sale without a receipt gets an
 * explanation instead. With a receipt, the official PDF is fetched, and when that fails a document
 * is built from the filed figures. An undefined `target` means there is no window to fill, so the
 * PDF is saved as a file.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import type { FiscalReceipt } from '#contract/fiscal/receipt.ts';
import { BASE_CURRENCY, inShillings } from '#contract/money.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { escapeHtml } from '#core/outside-text/escape-html.ts';
import { failureText } from '#core/requests/request.ts';
import { writePage } from '#documents/output/document-window.ts';
import { receiptModel } from '#features/invoice-print/print-models.ts';
import { outputModel, type PrintTarget } from '#features/invoice-print/print-output.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { accountingData } from '../accounting-api.ts';
import { fiscalReceiptForInvoice } from './filed-receipt.ts';
import { printSource } from './print-output.ts';

/**
 * The window loads the PDF through a temporary address, which has to outlive that loading.
 * Revoking it afterwards lets the browser free the blob.
 */
const PDF_ADDRESS_LIFETIME_MS = 10 * MINUTE_MS;

/**
 * A failed request comes back as undefined, not as an error, and that is what sends
 * `outputReceipt` on to the document built from the filed figures.
 */
async function fetchOfficialPdf({ id = '', receiptRecordId = id }: FiscalReceipt): Promise<Blob | undefined> {
  const params = { receiptRecordId };
  const file = await accountingData.call('GET /tra-vfd/receipts/:receiptRecordId/pdf', { params, as: 'file' });
  return file.ok ? new Blob([file.data], { type: 'application/pdf' }) : undefined;
}

function explainMissingReceipt(invoice: AccountingDocument, target: PrintTarget): void {
  const sale = invoice.referenceNumber || lang('this sale', 'mauzo haya');
  const message = lang(
    `No TRA fiscal receipt exists for ${sale} yet — fiscalize it in the TRA VFD module first.`,
    `Bado hakuna risiti ya TRA ya ${sale} — itoe kwanza kwenye moduli ya TRA VFD.`,
  );
  const look = 'display:grid;place-items:center;height:90vh;margin:0 2rem;font:16px system-ui;text-align:center';
  if (target)
    writePage(
      target,
      `<!doctype html><title>${escapeHtml(sale)}</title><body style="${look}">${escapeHtml(message)}</body>`,
    );
  toast(message, 'info');
}

/** The sale as it was filed, for one that was changed since. */
function asFiled(invoice: AccountingDocument, { requestPayload = {} }: FiscalReceipt): AccountingDocument {
  const { lines = [], totals = {} } = requestPayload;
  // A gap under one shilling counts as rounding: 11,800 filed against 11,800.40 prints the invoice
  // as it stands, while 12,980 switches to the filed lines.
  const totalAmount = totals.totalTaxInclusive ?? 0;
  if (lines.length === 0 || Math.abs(totalAmount - inShillings(invoice.totalAmount, invoice)) < 1) return invoice;
  const subtotalAmount = totals.totalTaxExclusive ?? totalAmount;
  // The tax rate is a fraction on top of the unit price: 2 at 5,000 with 0.18 gives 2 × 5,000 ×
  // 1.18 = 11,800.
  const filed = documentFrom({
    lines: lines.map((line) => ({ ...line, lineTotal: line.quantity * line.unitPrice * (1 + line.taxRate) })),
  });
  // The filed sums are in the base currency, so the rate has to be 1 or they would be converted
  // again. The paid amount equals the total, which leaves nothing outstanding on the receipt.
  return {
    ...invoice,
    currencyCode: BASE_CURRENCY,
    exchangeRate: 1,
    lines: filed.lines,
    subtotalAmount,
    taxAmount: totalAmount - subtotalAmount,
    totalAmount,
    paidAmount: totalAmount,
    creditedAmount: 0,
    outstandingAmount: 0,
  };
}

/** A sale's receipt is the tax authority's: its own PDF, else a document that carries its identity, else nothing. */
export async function outputReceipt(invoice: AccountingDocument, target: PrintTarget): Promise<void> {
  const found = await fiscalReceiptForInvoice(invoice);
  if (!found.ok) {
    target?.close();
    return toast(
      failureText(found, lang('Could not load the fiscal receipts.', 'Imeshindwa kupakia risiti za TRA.')),
      'error',
    );
  }
  const receipt = found.data;
  if (!receipt) return explainMissingReceipt(invoice, target);

  const pdf = await fetchOfficialPdf(receipt);
  if (!pdf) {
    const filed = { ...receipt, paidAt: receipt.submittedAt };
    return outputModel(receiptModel(await printSource(asFiled(invoice, receipt)), filed), target);
  }
  if (!target) {
    await saveFile(pdf, `${receipt.receiptNumber || receipt.receiptRecordId || 'receipt'}.pdf`);
    return;
  }
  // `replace` puts the PDF in place of the window's waiting page, so that the back button does not
  // return to it.
  const address = URL.createObjectURL(pdf);
  setTimeout(() => URL.revokeObjectURL(address), PDF_ADDRESS_LIFETIME_MS);
  target.location.replace(address);
}

import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { DocumentData } from '#contract/documents/document-data.ts';
import { sanitizeRichTextHtml } from '#core/outside-text/sanitise.ts';
import { memberName, tenantId } from '#core/session/session-store.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { downloadHtmlDocument, openHtmlDocument } from '#documents/document-print.ts';
import type { DocumentWindow } from '#documents/output/document-window.ts';
import { resolveModelPaymentDetails } from '#documents/text/closing-texts.ts';
import { fetchInventoryItems } from '../item-catalogue/catalogue.ts';
import { companyPaymentDetails, presentPaymentDetails } from '../payment-details.ts';
import { invoiceModel, type PrintSource } from './print-models.ts';

/** The window that the click opened. There is none for a download. */
export type PrintTarget = DocumentWindow | undefined;

/** What a document prints from without Accounting's customer book. */
export async function ownPrintSource(document: AccountingDocument): Promise<PrintSource> {
  const needsCatalogue = document.lines.some(
    ({ productId, unitOfMeasure }) => productId && (!unitOfMeasure || /^pcs$/i.test(unitOfMeasure)),
  );
  // A given-up bank account must not be named because this page was open before.
  await Promise.all([tenantSettings.reload({ quietly: true }), needsCatalogue && fetchInventoryItems()]);
  const settings = tenantSettings.data;
  const paymentDetails = presentPaymentDetails(document.paymentDetails, settings);
  const own = { documentType: 'invoice', paymentDetails, notes: document.notes } as const;
  const company = { paymentDetails: companyPaymentDetails(settings) };
  return {
    document,
    paymentDetails: sanitizeRichTextHtml(resolveModelPaymentDetails(own, company)),
    memberName: memberName(),
  };
}

/** A download that fails is shown instead, from where it can still be saved. */
export async function outputModel(model: DocumentData, target: PrintTarget): Promise<void> {
  const ownModel = { ...model, tenantId: tenantId() };
  if (target) await openHtmlDocument(ownModel, target);
  else await downloadHtmlDocument(ownModel).catch(() => openHtmlDocument(ownModel));
}

export async function outputInvoice(invoice: AccountingDocument, target: PrintTarget): Promise<void> {
  await outputModel(invoiceModel(await ownPrintSource(invoice)), target);
}

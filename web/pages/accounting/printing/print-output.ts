import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { DocumentData } from '#contract/documents/document-data.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/request.ts';
import { sanitizeRichTextHtml } from '#core/sanitise.ts';
import { memberName, tenantId } from '#core/session/session-store.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { downloadHtmlDocument, openHtmlDocument } from '#documents/document-print.ts';
import type { DocumentWindow } from '#documents/output/document-window.ts';
import { resolveModelPaymentDetails } from '#documents/text/closing-texts.ts';
import { fetchInventoryItems } from '#features/item-catalogue/catalogue.ts';
import { toast } from '#ui/toast.tsx';
import { customerOf } from '../customers/customer-book.ts';
import { fetchDocument, fetchDocuments } from '../documents/document-requests.ts';
import {
  creditNoteModel,
  deliveryNoteModel,
  invoiceModel,
  packingSlipModel,
  type PrintSource,
  quotationModel,
} from './print-models.ts';

/** The window that the click opened. There is none for a download. */
export type PrintTarget = DocumentWindow | undefined;

const MODELS: Record<string, typeof invoiceModel> = {
  estimate: quotationModel,
  quotation: quotationModel,
  credit_note: creditNoteModel,
  delivery_note: deliveryNoteModel,
  packing_slip: packingSlipModel,
};

const FOLLOWS_INVOICE = new Set(['credit_note', 'delivery_note', 'packing_slip']);

/** A document prints from its own fields when its invoice cannot be read. */
async function findSourceInvoice({ documentType, linkedDocumentId }: AccountingDocument) {
  const invoice =
    FOLLOWS_INVOICE.has(documentType) && linkedDocumentId ? await fetchDocument(linkedDocumentId) : undefined;
  return invoice?.ok ? invoice.data : undefined;
}

export async function printSource(document: AccountingDocument): Promise<PrintSource> {
  const needsCatalogue = document.lines.some(
    ({ productId, unitOfMeasure }) => productId && (!unitOfMeasure || /^pcs$/i.test(unitOfMeasure)),
  );
  const [invoice] = await Promise.all([
    findSourceInvoice(document),
    tenantSettings.load(),
    needsCatalogue && fetchInventoryItems(),
  ]);
  const own = { documentType: 'invoice', paymentDetails: document.paymentDetails, notes: document.notes };
  const company = { paymentDetails: settingText(tenantSettings.data, 'paymentDetails', 'invoicePaymentDetails') };
  return {
    document,
    invoice,
    customer: await customerOf(document.customerId ? document : (invoice ?? document)),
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

export async function outputDocument(document: AccountingDocument, target: PrintTarget): Promise<void> {
  const modelOf = MODELS[document.documentType] ?? invoiceModel;
  await outputModel(modelOf(await printSource(document)), target);
}

/** The newest credit note against an invoice. With none, the user is led to write one. */
export async function outputCreditNoteOf(
  invoice: AccountingDocument,
  target: PrintTarget,
  onNone: () => void,
): Promise<void> {
  const found = await fetchDocuments({ documentType: 'credit_note', linkedDocumentId: invoice.invoiceId });
  const [newest] = (found.ok ? found.data : [])
    .filter(
      ({ documentType, linkedDocumentId }) => documentType === 'credit_note' && linkedDocumentId === invoice.invoiceId,
    )
    .toSorted((first, second) => second.createdAt.localeCompare(first.createdAt));
  if (newest) return outputDocument(newest, target);

  target?.close();
  if (!found.ok)
    return toast(
      failureText(found, lang('Could not load the credit notes.', 'Imeshindwa kupakia hati za krediti.')),
      'error',
    );
  const reference = invoice.referenceNumber || lang('this invoice', 'ankara hii');
  toast(
    lang(
      `No credit note exists for ${reference} yet — create one first.`,
      `Bado hakuna hati ya krediti ya ${reference} — tengeneza moja kwanza.`,
    ),
    'info',
  );
  onNone();
  void (await import('../credit-notes/credit-note-editor.tsx')).openNewCreditNoteModal(invoice);
}

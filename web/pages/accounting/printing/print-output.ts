/*
 * Gathers what a printed accounting document needs and hands it to the print model of its type.
 * `printSource` joins the document with its source invoice, the company's own print data, any held
 * money and the customer; the fiscal receipt uses it too. `outputCreditNoteOf` first finds the
 * credit note to print, then goes the same way through `outputDocument`.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { shownSettlement } from '#contract/accounting/shown-sums.ts';
import { inOrder } from '#contract/in-order.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { readHeldBooks } from '#features/held-money/held-books.ts';
import {
  addressedDocument,
  creditNoteModel,
  deliveryNoteModel,
  invoiceModel,
  packingSlipModel,
  type PrintSource,
  quotationModel,
} from '#features/invoice-print/print-models.ts';
import { outputModel, ownPrintSource, type PrintTarget } from '#features/invoice-print/print-output.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { customerWithId } from '../customers/customer-book.ts';
import { fetchDocument, fetchDocuments } from '../documents/document-requests.ts';

/**
 * A type that is not listed here, such as an invoice, falls back to `invoiceModel` in
 * `outputDocument`.
 */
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
  // Only the types that follow an invoice ask for one, and only with a link to follow. A failed
  // read ends as undefined and does not stop the print.
  const invoice =
    FOLLOWS_INVOICE.has(documentType) && linkedDocumentId ? await fetchDocument(linkedDocumentId) : undefined;
  return invoice?.ok ? invoice.data : undefined;
}

/** Asked only where a credit note left more than the debt. */
async function heldAmountOf(document: AccountingDocument): Promise<number | undefined> {
  if (document.documentType !== 'invoice' || !shownSettlement(document, document.currencyCode).heldAmount) return;
  // The books are read for the whole customer, so they are narrowed to the money held from this
  // invoice. A failed read gives undefined rather than zero, since the amount is then unknown.
  const books = await readHeldBooks('sales', { customerId: document.customerId });
  const credits = books.ok && books.data.money.filter(({ holder }) => holder.linkedDocumentId === document.invoiceId);
  return credits ? sumBy(credits, ({ left }) => left) : undefined;
}

/**
 * The first three reads do not depend on each other and run together. The customer has to wait for
 * them, because the invoice helps to decide whom the document is addressed to.
 */
export async function printSource(document: AccountingDocument): Promise<PrintSource> {
  const [invoice, own, heldAmount] = await Promise.all([
    findSourceInvoice(document),
    ownPrintSource(document),
    heldAmountOf(document),
  ]);
  // A namesake's address and tax number have no place on the document of someone who is not in the book.
  return {
    ...own,
    invoice,
    heldAmount,
    customer: await customerWithId(addressedDocument({ document, invoice }).customerId),
  };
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
  // The type and the link are checked again on the reply, so a wider answer cannot print another
  // invoice's note. Swapping the arguments of `inOrder` puts the latest first: a note of 5 March
  // comes before one of 1 March.
  const found = await fetchDocuments('credit_note', { linkedDocumentId: invoice.invoiceId });
  const [newest] = (found.ok ? found.data : [])
    .filter(
      ({ documentType, linkedDocumentId }) => documentType === 'credit_note' && linkedDocumentId === invoice.invoiceId,
    )
    .toSorted((first, second) => inOrder(second.createdAt, first.createdAt));
  if (newest) return outputDocument(newest, target);

  // A failed load stops after its error. A note may exist all the same, so the user is not led to
  // write a second one.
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
  void (await forDialog(import('../credit-notes/credit-note-editor.tsx')))?.openNewCreditNoteModal(invoice);
}

/*
 * Opens the shared document editor on a sales order, blank for a new one and filled in for a
 * stored one. An edit first finds out whether the order still has an invoice to keep in step,
 * because that decides whether the user is asked before the editor opens. The same answer then
 * travels through openOrderEditor to saveChoices, where it adds the step that carries the change
 * into the invoice.
 */
import { isWhollyCredited } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { DocumentCurrencyFields } from '#features/currency/document-currency-fields.tsx';
import { WORDS } from '#ui/common-words.ts';
import { DateField } from '#ui/form/date-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { CustomerField } from '../customers/customer-field.tsx';
import { openDocumentEditor, type SaveChoice } from '../documents/document-editor.tsx';
import { fetchDocument } from '../documents/document-requests.ts';
import { type DocumentForm, documentValues } from '../documents/document-values.ts';
import { filedWarning } from '../printing/filed-receipt.ts';
import { carryEditIntoInvoice } from './order-invoicing.ts';

function OrderHead({ form: { fields } }: { form: DocumentForm }) {
  return (
    <>
      <CustomerField fields={fields} />
      <DateField id="so_date" field={fields.issueDate} label={lang('Order Date', 'Tarehe ya Oda')} required />
      <DocumentCurrencyFields prefix="so" fields={fields} />
    </>
  );
}

function OrderNotes({ form }: { form: DocumentForm }) {
  return <TextAreaField id="so_notes" field={form.fields.notes} label={WORDS.notes()} rows={3} />;
}

/**
 * A new order may be saved as a draft or confirmed at once. A stored draft that links to no
 * document may be confirmed or merely updated, and any other stored order can only be updated. The
 * return type demands at least one choice, so every branch must give one.
 */
function saveChoices(stored: AccountingDocument | undefined, hasInvoice: boolean): [...SaveChoice[], SaveChoice] {
  const success = ({ referenceNumber }: AccountingDocument) =>
    lang(`Sales order ${referenceNumber} saved.`, `Oda ya mauzo ${referenceNumber} imehifadhiwa.`);
  const confirm: SaveChoice = { label: lang('Save & Confirm', 'Hifadhi na Thibitisha'), status: 'confirmed', success };
  if (!stored) return [{ label: lang('Save as Draft', 'Hifadhi kama Rasimu'), status: 'draft', success }, confirm];

  // Update names no status, unlike the other choices. Without an invoice the spread adds nothing,
  // so the afterwards key is absent rather than set to false.
  const update = {
    label: lang('Update Sales Order', 'Sasisha Oda ya Mauzo'),
    success,
    ...(hasInvoice && { afterwards: carryEditIntoInvoice }),
  };
  return stored.status === 'draft' && !stored.linkedDocumentId ? [confirm, update] : [update];
}

function openOrderEditor(stored?: AccountingDocument, hasInvoice = false) {
  return openDocumentEditor({
    documentType: 'sales_order',
    id: 'newSalesOrderModal',
    prefix: 'so',
    title: stored ? lang('Edit Sales Order', 'Hariri Oda ya Mauzo') : lang('New Sales Order', 'Oda Mpya ya Mauzo'),
    stored,
    initial: documentValues(stored),
    sheet: { id: 'soLines' },
    followsCustomer: true,
    Head: OrderHead,
    Foot: OrderNotes,
    saveChoices: () => saveChoices(stored, hasInvoice),
    failure: lang('Failed to save sales order.', 'Imeshindwa kuhifadhi oda ya mauzo.'),
  });
}

export function openNewSalesOrderModal() {
  return openOrderEditor();
}

export async function editSalesOrder(order: AccountingDocument): Promise<void> {
  // Three outcomes must stay apart: false means the order links to nothing, undefined means
  // forDialog gave no answer and the edit stops, and anything else is the request's result. With
  // undefined in place of false, an order without a link could never be opened.
  const invoice = order.linkedDocumentId ? await forDialog(fetchDocument(order.linkedDocumentId)) : false;
  if (invoice === undefined) return;
  const linked = invoice && invoice.ok ? invoice.data : undefined;
  // An invoice counts as gone when it is voided, wholly credited or answered with 404. Any other
  // failure proves nothing: after a 500 isGone stays false, so a linked order is still treated as
  // invoiced and the question is asked.
  const isGone = linked
    ? linked.status === 'voided' || isWhollyCredited(linked)
    : invoice && !invoice.ok && invoice.status === 404;
  const isInvoiced = !isGone && (order.status === 'invoiced' || Boolean(order.linkedDocumentId));
  // An empty string means there is nothing to warn of and is filtered out of the message below,
  // while undefined ends the edit.
  const filed = linked ? await forDialog(filedWarning(linked)) : '';
  if (filed === undefined) return;
  // The customer has no copy of a draft, but what was changed on it by hand is replaced all the same.
  const [again, tena] =
    linked?.status === 'draft' ? ['', ''] : [' and resend it to the customer', ' na kutumwa tena kwa mteja'];
  const warning = lang(
    `This sales order was already converted to an invoice.\n\nSaving your changes will also update the linked invoice${again}, so your accounting stays accurate. Continue?`,
    `Oda hii ya mauzo tayari imegeuzwa kuwa ankara.\n\nUkihifadhi mabadiliko, ankara iliyounganishwa itasasishwa${tena}, ili hesabu zako zibaki sahihi. Endelea?`,
  );
  const message = [filed, warning].filter(Boolean).join('\n\n');
  // An order without a live invoice opens with no question. Otherwise a refusal leaves the editor
  // closed. The flag that called for the question is also the one passed on, so an invoice is not
  // touched without the user having agreed.
  if (!isInvoiced || (await vxConfirm(message))) await openOrderEditor(order, isInvoiced);
}

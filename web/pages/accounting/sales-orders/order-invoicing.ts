/*
 * Turns a sales order into an invoice, and carries later edits of the order into that invoice.
 * Conversion asks first, then works on a freshly fetched order, creates the invoice and only then
 * writes the links on both records. An invoice can therefore exist while a link is still lacking,
 * which is why an unlinked order is first searched for one already made from it.
 */
import { isInForce } from '#contract/accounting/document-status.ts';
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { failureText, type Result, succeed } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { whileSaving } from '#core/saves/underway.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { fetchItemsOf } from '#features/item-catalogue/catalogue.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { announceBooksChanged } from '../accounting-api.ts';
import {
  createDocument,
  editCurrent,
  fetchForEditing,
  findInvoiceFrom,
  saveDocument,
  updateDocument,
} from '../documents/document-changes.ts';
import { fetchDocument } from '../documents/document-requests.ts';
import { withoutFormerParty } from '../documents/document-values.ts';
import { invoiceOfOrder, sharedWithInvoice } from './invoice-of-order.ts';

async function raiseInvoice(order: AccountingDocument): Promise<Result<unknown>> {
  // An order that knows its invoice may be invoiced again.
  const found = order.linkedDocumentId
    ? succeed(undefined)
    : await findInvoiceFrom({ linkedDocumentId: order.invoiceId });
  // `invoiceOfOrder` works the lines out with the catalogue, so their items have to be read before
  // it is called.
  await fetchItemsOf(order.lines);
  // A failed search is passed on as it is, and an invoice that was found is used again. Only a
  // search that succeeded and found nothing creates one, so a network failure cannot lead to a
  // second invoice.
  const created = found.ok && !found.data ? await createDocument(invoiceOfOrder(order, today())) : found;
  if (!created.ok || !created.data) {
    if (!created.ok) toast(failureText(created, lang('Failed to convert.', 'Imeshindwa kugeuza.')), 'error');
    return created;
  }
  // The invoice has taken the company's next number.
  tenantSettings.invalidate();

  const { invoiceId, referenceNumber } = created.data;
  // Each record points at the other. The writes run side by side, so one may hold while the other
  // is refused; the first refusal in this order is the one reported.
  const links = await Promise.all([
    updateDocument(order.invoiceId, { status: 'invoiced', linkedDocumentId: invoiceId }),
    updateDocument(invoiceId, { linkedDocumentId: order.invoiceId }),
  ]);
  const refused = links.find((link) => !link.ok);
  if (!refused) {
    // An order that already had a link skipped the search, so its invoice counts as new here.
    const isOld = found.ok && found.data;
    toast(
      isOld
        ? lang(
            `Invoice ${referenceNumber} had already been made from this sales order. They are linked now.`,
            `Ankara ${referenceNumber} ilikuwa imeshatengenezwa kutoka oda hii. Sasa zimeunganishwa.`,
          )
        : lang('Sales order converted to invoice.', 'Oda ya mauzo imegeuzwa kuwa ankara.'),
    );
    return created;
  }
  const outcome = lang(
    `Invoice ${referenceNumber} was created, but it could not be linked to the sales order.`,
    `Ankara ${referenceNumber} imetengenezwa, lakini haikuunganishwa na oda ya mauzo.`,
  );
  toast(`${outcome} ${failureText(refused, '')}`.trim(), 'error');
  // Reported as a failure although the invoice stands. If the order stayed unlinked, the next
  // attempt searches by the order's id before creating anything.
  return refused;
}

/** A customer is billed for one order twice only when that is meant, so the invoice that exists is named. */
async function conversionQuestion({ linkedDocumentId }: AccountingDocument): Promise<string> {
  const invoice = linkedDocumentId ? await fetchDocument(linkedDocumentId) : undefined;
  // A linked invoice that cannot be read, or is not in force, gets the same plain question as none
  // at all.
  if (!invoice?.ok || !isInForce(invoice.data))
    return lang('Convert this sales order to an invoice?', 'Geuza oda hii ya mauzo kuwa ankara?');
  const { referenceNumber, totalAmount, currencyCode } = invoice.data;
  const sum = formatMoney(totalAmount, currencyCode);
  return lang(
    `This sales order already has invoice ${referenceNumber} of ${sum}. Raise another one?`,
    `Oda hii ya mauzo tayari ina ankara ${referenceNumber} ya ${sum}. Toa nyingine?`,
  );
}

export async function convertSalesOrderToInvoice(listed: AccountingDocument): Promise<void> {
  const question = await forDialog(conversionQuestion(listed));
  // Nothing has been written yet, so a missing question or a refusal simply ends here.
  if (!question || !(await vxConfirm(question))) return;
  // A colleague may have changed, invoiced or deleted it since the list was read, and a customer is billed once.
  const convert = async (order: AccountingDocument) => {
    // Only a link that is new since the list was read stops the conversion. Listed with none and
    // now linked to A, it stops; listed with A and still at A, it goes on, as the question was
    // asked with that link in view.
    if (order.linkedDocumentId && order.linkedDocumentId !== listed.linkedDocumentId) {
      toast(lang('This sales order has been invoiced meanwhile.', 'Oda hii tayari imetolewa ankara.'), 'warning');
      return announceBooksChanged();
    }
    await saveOnce(() => writeInBulk(() => raiseInvoice(order)));
  };
  await whileSaving(() => editCurrent(listed, convert, fetchForEditing(listed)));
}

/**
 * Brings the invoice of an edited order into line. Once it was sent it goes out again, so that the customer's copy agrees
 * with the books.
 */
export async function carryEditIntoInvoice(order: AccountingDocument): Promise<void> {
  if (!order.linkedDocumentId) return;
  toast(lang('Updating linked invoice…', 'Inasasisha ankara iliyounganishwa…'), 'info');
  // The items are needed for the same reason as in a conversion: `sharedWithInvoice` prices the
  // lines from them.
  const [invoice] = await Promise.all([fetchDocument(order.linkedDocumentId), fetchItemsOf(order.lines)]);
  // What `withoutFormerParty` returns is spread last and wins where both name a field. A failed
  // read passes through as the result, so one branch below reports either failure.
  const updated = invoice.ok
    ? await saveDocument(invoice.data, { ...sharedWithInvoice(order), ...withoutFormerParty(invoice.data, order) })
    : invoice;
  if (!updated.ok) {
    const outcome = lang(
      'Sales order saved, but the linked invoice update failed.',
      'Oda ya mauzo imehifadhiwa, lakini ankara iliyounganishwa haikusasishwa.',
    );
    return toast(`${outcome} ${failureText(updated, '')}`.trim(), 'error');
  }
  toast(lang('Linked invoice updated.', 'Ankara iliyounganishwa imesasishwa.'));
  // Judged by the invoice as saved: one that is not in force keeps its update but is not sent.
  if (!isInForce(updated.data)) return;
  const { sendDocToCustomer } = await import('../documents/send-document.ts');
  await sendDocToCustomer('invoice', updated.data, { keepStatus: true });
}

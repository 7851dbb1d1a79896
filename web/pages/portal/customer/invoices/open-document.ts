/*
 * Opens an invoice or a receipt as a printable document. One print request serves both kinds: its
 * reply supplies the document, the customer and the letterhead, from which a model is built and
 * drawn in the viewer. For a receipt the payment date may come from the shared `account` resource.
 */
import type { PortalPayment } from '#contract/customer-portal/invoice-requests.ts';
import { escapeHtml } from '#contract/escape-html.ts';
import { lang } from '#core/language.ts';
import { sanitizeRichTextHtml } from '#core/outside-text/sanitise.ts';
import { failureText } from '#core/requests/request.ts';
import { openHtmlDocument } from '#documents/document-print.ts';
import { VexlaDocViewer } from '#documents/document-viewer.ts';
import { rememberTenantContext } from '#documents/letterhead/tenant-context.ts';
import { invoiceModel, receiptModel } from '#features/invoice-print/print-models.ts';
import { presentPaymentDetails } from '#features/payment-details.ts';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { portal, visit } from '../session/visit.ts';
import { account } from './invoice-data.ts';

/** A receipt is dated when the money came, not when the invoice was made. */
async function lastPaidAt(invoiceId: string): Promise<string | undefined> {
  // Payments are sorted newest first, so the first match is the latest one on this invoice.
  const loaded = await account.load();
  return loaded.ok ? loaded.data.payments.find((payment) => payment.invoiceId === invoiceId)?.paidAt : undefined;
}

/** Shown in the page's own viewer, which needs no click: a QR link opens it too. */
export async function openDocument(
  kind: 'invoice' | 'receipt',
  invoiceId: string,
  payment?: PortalPayment,
): Promise<void> {
  const result = await portal.call('GET /portals/customer/invoices/:invoiceId/print', { params: { invoiceId } });
  if (!result.ok)
    return vxAlert(failureText(result, lang('Could not open the document.', 'Imeshindwa kufungua hati.')));
  const { document, customer, letterhead } = result.data;
  const { tenantId = '' } = visit.value;
  rememberTenantContext(tenantId, letterhead);
  // Payment details are markup from the reply, so they are sanitised before they become part of
  // the document.
  const paymentDetails = sanitizeRichTextHtml(presentPaymentDetails(document.paymentDetails, letterhead));
  const source = { document, customer, paymentDetails };
  const { referenceNumber: receiptNumber, fiscalReceiptNumber: verificationCode } = document;
  // The account is loaded just for a receipt whose payment was not passed or has no date.
  const model =
    kind === 'invoice'
      ? invoiceModel(source)
      : receiptModel(source, {
          receiptNumber,
          verificationCode,
          paidAt: payment?.paidAt ?? (await lastPaidAt(invoiceId)),
          payment,
        });
  const title = document.referenceNumber;
  await openHtmlDocument(
    { ...model, tenantId },
    VexlaDocViewer.openHtml(escapeHtml(title), { title, fileName: title }),
  );
}

import type { AccountingDocument } from '#contract/accounting/document.ts';
import type { PartyInput } from '#contract/accounting/party.ts';
import type { Channel } from '#contract/documents/sending.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText, isNetworkFailure, succeed } from '#core/requests/request.ts';
import { askOnce } from '#core/saves/save.ts';
import { companyName, tenant } from '#core/session/session-store.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { openDocMail } from '#documents/document-mail.ts';
import type { DocMailFields } from '#documents/mail/mail-options.ts';
import { senderApi } from '#documents/mail/sender-api.ts';
import { type LetterInHand, sendDocument } from '#documents/send-progress.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { announceBooksChanged } from '../accounting-api.ts';
import { customerOf } from '../customers/customer-book.ts';
import { refusePattern } from '../recurring/running-schedules.ts';
import { issueDocument } from './document-changes.ts';
import { documentTypeLabel } from './document-labels.ts';
import { fetchDocument, withLines } from './document-requests.ts';

export type MailKind =
  | 'invoice'
  | 'quotation'
  | 'sales_order'
  | 'purchase_order'
  | 'receipt'
  | 'delivery_note'
  | 'packing_slip';

/** A purchase order's status lives in procurement, and the other three have no step that issues them. */
const NEVER_ISSUED = new Set<MailKind>(['purchase_order', 'receipt', 'delivery_note', 'packing_slip']);
const WITHOUT_AMOUNT = new Set<MailKind>(['delivery_note', 'packing_slip']);

interface SendOptions {
  /** Sends a draft as it is. */
  keepStatus?: boolean;
  /** Whom it goes to, when that is not a customer. */
  contact?: Pick<PartyInput, 'email' | 'phone'> | undefined;
  letter?: DocMailFields;
  channels?: Channel[];
  /** Where it may be corrected and sent again. */
  inHand?: LetterInHand;
}

/** Only a hint: the server looks the recipient up itself. */
async function contactOf(document: AccountingDocument, given: SendOptions['contact']) {
  const party = given ?? (await customerOf(document));
  return { email: party?.email || document.customerEmail, phone: party?.phone || document.customerPhone };
}

async function issueDraft(kind: MailKind, { invoiceId }: AccountingDocument): Promise<boolean> {
  // Apart from the letter, which may be corrected once the document is issued.
  const result = await askOnce(() => issueDocument(invoiceId));
  if (result.ok) return true;
  const name = documentTypeLabel(kind).toLowerCase();
  const message = isNetworkFailure(result)
    ? lang('Network error — nothing was sent.', 'Hitilafu ya mtandao — hakuna kilichotumwa.')
    : lang(`Could not issue the ${name} — nothing was sent.`, `Imeshindwa kutoa ${name} — hakuna kilichotumwa.`);
  toast(message, 'error');
  return false;
}

/** Sends a stored document by e-mail, SMS and WhatsApp. `any` tells whether at least one went out. */
export async function sendDocToCustomer(
  kind: MailKind,
  document: AccountingDocument,
  options: SendOptions = {},
): Promise<{ any: boolean }> {
  const needsIssuing = document.status === 'draft' && !options.keepStatus && !NEVER_ISSUED.has(kind);
  if (needsIssuing && ((await refusePattern(document)) || !(await issueDraft(kind, document)))) return { any: false };

  const { invoiceId, referenceNumber, customerName } = document;
  const [{ email, phone }, whole] = await Promise.all([contactOf(document, options.contact), withLines(document)]);
  const outcome = await sendDocument(
    {
      documentType: kind,
      documentId: invoiceId,
      recipientEmail: email,
      recipientName: customerName,
      recipientPhone: phone,
      notifyChannels: { email: true, sms: true, whatsapp: true },
      ...options.letter,
    },
    {
      title: `${documentTypeLabel(kind)} ${referenceNumber}`.trim(),
      subtitle: customerName && lang(`to ${customerName}`, `kwa ${customerName}`),
      channels: options.channels,
      letter: options.inHand,
    },
    whole.ok ? whole.data : document,
  );
  // The server may note on the document that it went out.
  announceBooksChanged();
  return outcome;
}

/**
 * Lets the user edit the recipients, the letter and the files before the document goes out. The letter names the sum that
 * it has now: a colleague may have corrected it since it was listed.
 */
export async function openDocSendMail(
  kind: MailKind,
  listed: AccountingDocument,
  contact?: SendOptions['contact'],
  warning?: string,
): Promise<void> {
  const isCurrent = kind === 'purchase_order' || listed.isConfidential;
  const found = await forDialog(isCurrent ? Promise.resolve(succeed(listed)) : fetchDocument(listed.invoiceId));
  if (!found) return;
  if (!found.ok)
    return toast(failureText(found, lang('This document was not found.', 'Hati hii haikupatikana.')), 'error');
  const document = found.data;
  const read = await forDialog(Promise.all([contactOf(document, contact), tenantSettings.load()]));
  if (!read) return;
  const [recipient] = read;
  const isReceipt = kind === 'receipt';
  const amount = (isReceipt && document.paidAmount) || document.totalAmount;
  const inHand: LetterInHand = {};
  await openDocMail({
    ...recipient,
    docType: kind,
    warning,
    ref: (isReceipt && document.fiscalReceiptNumber) || document.referenceNumber,
    customerName: document.customerName || document.vendorName,
    amount: WITHOUT_AMOUNT.has(kind) ? '' : formatMoney(amount, document.currencyCode),
    date: isReceipt || WITHOUT_AMOUNT.has(kind) ? '' : formatCalendarDate(document.dueDate),
    companyName: settingText(tenantSettings.data, 'companyName') || companyName(),
    companyEmail:
      settingText(tenantSettings.data, 'email', 'companyEmail') || tenant.value?.email || tenant.value?.adminEmail,
    senderApi,
    send: (letter, channels) => sendDocToCustomer(kind, document, { contact, letter, channels, inHand }),
  });
}

/*
 * Prints a case's invoice and sends it to whoever has to pay it. Both paths first read the invoice
 * afresh from Accounting. Sending then marks a draft as sent, looks for an email or phone, posts
 * the document and sums up the channels' outcomes as a `Delivery`, which `sendCaseInvoice` turns
 * into a message. Printing instead fills a window that was opened before the first wait.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { documentFrom } from '#contract/accounting/served-document.ts';
import type { FirmClient } from '#contract/attorneys/firm.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result, succeed } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { openDocumentWindow } from '#documents/output/document-window.ts';
import { postDocumentSend } from '#documents/send-progress.ts';
import { documentSendOutcome, reasonText } from '#documents/send-progress/channel-outcome.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { firm } from '../../firm-data.ts';
import { firmFailure } from '../../firm-failures.ts';
import { clientsById } from '../../labels/record-names.ts';

async function readInvoice(invoiceId: string) {
  const result = await firm.call('GET /accounting/invoices/:invoiceId', { params: { invoiceId } });
  // The reply may hold the invoice under `invoice` or be the invoice itself, and both shapes end
  // up as the same document.
  return mapResult(result, (reply) => documentFrom('invoice' in reply ? reply.invoice : reply));
}

/** Call it inside the click: a window that opens later is blocked as a pop-up. */
export async function printCaseInvoice(invoiceId: string): Promise<void> {
  const target = openDocumentWindow();
  const fallback = lang('Could not open invoice', 'Imeshindwa kufungua ankara');
  let problem: string;
  try {
    // The invoice and the print code load side by side, and the print code only when somebody
    // prints.
    const [invoice, { outputInvoice }] = await Promise.all([
      readInvoice(invoiceId),
      import('#features/invoice-print/print-output.ts'),
    ]);
    // The `await` matters: without it a failure while printing would slip past the catch below,
    // and the window would stay open with no message.
    if (invoice.ok) return await outputInvoice(invoice.data, target);
    problem = failureText(invoice, fallback);
  } catch {
    problem = fallback;
  }
  // Reached only on failure, as a successful print has returned by now.
  target.close();
  toast(problem, 'error');
}

/** The one whom the invoice names, since the case may have passed to another client. */
function payerOf(customerName: string, clientId: string) {
  const known = clientsById.peek();
  const isPayer = ({ displayName }: FirmClient) => displayName === customerName;
  const current = known.get(clientId);
  // The case's present client is tried first, which settles it if two clients share the name. Next
  // comes another client of that name, and if there is none, the present client after all.
  return current && isPayer(current) ? current : ([...known.values()].find(isPayer) ?? current);
}

/** An invoice that was made out to somebody else in Accounting names a customer, whom only the book there can tell. */
async function contactOf({ customerId, customerName }: AccountingDocument, clientId: string) {
  const book =
    customerId && hasAppAccess('accounting')
      ? await companyData.rows('GET /accounting/customers', 'customers?')
      : undefined;
  // A failed or skipped read of the customers leaves this undefined, so the search goes on among
  // the firm's clients.
  const customer = book?.ok ? book.data.find((known) => known.customerId === customerId) : undefined;
  return customer?.email || customer?.phone ? customer : payerOf(customerName, clientId);
}

interface Delivery {
  hasContact: boolean;
  /** Why it reached nobody. Empty where it did, or where the reply doesn't tell. */
  problem?: string;
}

/** Only a draft changes its status. */
async function deliver(invoiceId: string, clientId = ''): Promise<Result<Delivery>> {
  const invoice = await readInvoice(invoiceId);
  if (!invoice.ok) return invoice;
  const { status, customerName, customerEmail, customerPhone } = invoice.data;
  // Comes before the search for a contact, so an invoice that can't be delivered is marked sent
  // too, as the message for that case says. If the marking fails, nothing goes out.
  if (status === 'draft') {
    const marked = await firm.call('PUT /accounting/invoices/:invoiceId', {
      params: { invoiceId },
      body: { invoiceId, status: 'sent' },
    });
    if (!marked.ok) return marked;
  }
  const own = { email: customerEmail, phone: customerPhone };
  // Email and phone come from one source as a pair. An invoice with just a phone is sent with that
  // phone alone, not with an email taken from the client.
  const { email, phone } = own.email || own.phone ? own : ((await contactOf(invoice.data, clientId)) ?? own);
  if (!email && !phone) return succeed({ hasContact: false });
  const notifyChannels = { sms: Boolean(phone), whatsapp: Boolean(phone) };
  const sent = await postDocumentSend(
    {
      documentType: 'invoice',
      documentId: invoiceId,
      recipientName: customerName || 'Customer',
      recipientEmail: email,
      recipientPhone: phone,
      notifyChannels,
    },
    invoice.data,
  );
  const outcomes = Object.values(documentSendOutcome(sent, notifyChannels).channels);
  // No reported channel counts as delivered, since the reply then gives no sign of failure.
  // Otherwise one channel that got through is enough.
  const isDelivered = outcomes.length === 0 || outcomes.some(({ status }) => status === 'sent');
  const reasons = outcomes.flatMap(({ status, error }) =>
    status === 'failed' ? reasonText(error || 'unknown_error') : [],
  );
  // The set drops repeats: if SMS and WhatsApp fail for the same reason, it is named once.
  const problem = isDelivered ? '' : [...new Set(reasons)].join('; ') || reasonText('unknown_error');
  return mapResult(sent, () => ({ hasContact: true, problem }));
}

export function sendCaseInvoice(invoiceId: string, clientId: string | undefined) {
  return runRequest({
    request: () => deliver(invoiceId, clientId),
    success({ hasContact, problem }) {
      // Order matters here, because without a contact there is no `problem` either, and the
      // success text would follow.
      if (!hasContact)
        return lang(
          'Invoice marked sent in Accounting. Add client email or phone to deliver the branded PDF.',
          'Ankara imewekwa kuwa imetumwa. Weka barua pepe au simu ya mteja ili PDF imfikie.',
        );
      if (!problem) return lang('Invoice sent with Accounting branded PDF', 'Ankara imetumwa pamoja na PDF ya Uhasibu');
      // The request itself went well, so the failure handler doesn't run, and the missed delivery
      // has to be raised as an error here.
      toast(lang(`The invoice reached nobody: ${problem}`, `Ankara haikumfikia mtu: ${problem}`), 'error');
      return '';
    },
    failure: firmFailure(),
  });
}

/*
 * Serves the connector's invoice actions: listing what is unpaid, cancelling, marking as paid and
 * reminding the client. The routes act on the host's invoices directly and do not write to the
 * books themselves. The mirrors kept by the inbound hook are read here just to show which invoices
 * already have a document. Cancelling and marking as paid also name the accounting module, which
 * listing and reminding do not.
 */
import * as v from 'valibot';
import { today } from '#contract/calendar-day.ts';
import { day, optionalLongText, optionalText, positiveAmount } from '#contract/field-shapes.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import { requireOpenDay } from '#server/ledger/transaction-lock.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import { sendSms } from '#server/messaging/text-messages.ts';
import { balanceOf, cancelInvoice, hostInvoices, payInvoice } from '#server/outside/hosting/invoices.ts';
import { hostingClients } from '#server/outside/hosting/provider.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { refuse } from '#server/platform/refuse.ts';
import { idInput, serveConnected } from './connection.ts';
import { clientsById } from './figures.ts';
import { mirrors } from './inbound-hook.ts';

const invoiceInput = v.object({ whmcsInvoiceId: idInput });

/**
 * A full timestamp is cut to its first ten characters before the day check, so a moment with a
 * time passes as its day. Without a date, the route below checks today against the ledger's lock.
 */
const paymentInput = v.object({
  ...invoiceInput.entries,
  gateway: optionalText,
  amount: v.optional(positiveAmount),
  transactionId: optionalText,
  proofNote: optionalLongText,
  date: v.optional(
    v.pipe(
      v.string(),
      v.transform((moment) => moment.slice(0, 10)),
      day,
    ),
  ),
});

export const invoiceRoutes = [
  serveConnected('GET /whmcs-connector/invoices/unpaid', (context) => {
    const clients = clientsById(context);
    // Maps the host's invoice id to the document id. Invoices that have no mirror give undefined
    // in the list below.
    const mirrorIds = new Map(mirrors.list(context).map((mirror) => [mirror.whmcsInvoiceId, mirror.invoiceId]));
    const invoices = hostInvoices.list(context, { status: 'Unpaid' }, { orderBy: 'dueDate' }).map((invoice) => {
      const { invoiceId, clientId, dueDate, total, currency } = invoice;
      const client = clients.get(clientId);
      return {
        whmcsInvoiceId: Number(invoiceId),
        invoiceNumber: invoiceId,
        customerName: client?.companyName || client?.name,
        customerEmail: client?.email,
        dueDate,
        total,
        balance: balanceOf(invoice),
        currencyCode: currency,
        alreadyMirroredAsVexlaInvoiceId: mirrorIds.get(invoiceId),
      };
    });
    return { invoices, total: invoices.length };
  }),

  serveConnected(
    'POST /whmcs-connector/invoices/cancel',
    { body: invoiceInput, modules: ['accounting', 'whmcs_connector'] },
    (context) => ({ changed: cancelInvoice(context, context.body.whmcsInvoiceId) }),
  ),

  serveConnected(
    'POST /whmcs-connector/invoices/mark-paid',
    { body: paymentInput, modules: ['accounting', 'whmcs_connector'] },
    (context) => {
      // The host's payment call takes the proof under the name note, so it is renamed here and the
      // other fields pass through as given.
      const { whmcsInvoiceId, proofNote: note, ...payment } = context.body;
      // Otherwise it would be paid over there, and in no book.
      requireOpenDay(context, payment.date ?? today());
      return { status: payInvoice(context, whmcsInvoiceId, { ...payment, note }).status, sandbox: true };
    },
  ),

  serveConnected(
    'POST /whmcs-connector/invoices/remind',
    { body: v.object({ ...invoiceInput.entries, includeSms: v.boolean() }) },
    (context) => {
      const invoice = hostInvoices.get(context, context.body.whmcsInvoiceId);
      // The list on the caller's screen may be older than a payment or cancellation, so the state
      // is checked again before a message goes out.
      if (invoice.status !== 'Unpaid')
        refuse(409, 'invoice_not_open', [
          'This invoice is no longer waiting for payment.',
          'Ankara hii haisubiri tena malipo.',
        ]);
      const { name, email, phoneNumber } = hostingClients.get(context, invoice.clientId);
      // Asks for what is still open and not for the invoice total, so a part payment is already
      // taken off. A balance of 120000 reads as 'TZS 120,000'.
      const owed = `${invoice.currency} ${balanceOf(invoice).toLocaleString('en')}`;
      const text = `Dear ${name}, invoice #${invoice.invoiceId} of ${owed}, due on ${invoice.dueDate}, is unpaid. Please pay it to keep your service. ${companyOf(context).displayName}`;
      dispatchMessage(context, {
        channel: 'email',
        to: email,
        subject: `Reminder: invoice #${invoice.invoiceId}`,
        text,
      });
      // A wrong number would take the letter back with it.
      if (context.body.includeSms && phoneNumber && isReachablePhone(phoneNumber))
        sendSms(context, { to: phoneNumber, body: text, messageGroup: 'hosting-invoice-reminder' });
      // The answer is the same whether or not a text message went along: one that was asked for is
      // left out quietly when the phone is missing or not reachable.
      return { sent: true };
    },
  ),
];

/*
 * Declares the routes for the money of a case: time, expenses, write-offs, draft invoices, trust
 * movements, payment links and retainers. A handler first resolves the matter, from the body with
 * getMatter or from the path with namedMatter, and then hands it to the function that does the
 * work. Payment links and retainers are put together here, while the other rules live in the
 * modules beside this one. The import of invoice-changes takes nothing from it and is there for
 * the hook that it registers on loading.
 */
import * as v from 'valibot';
import { exactPayment } from '#contract/accounting/shown-sums.ts';
import {
  expenseInput,
  paymentLinkInput,
  retainerInput,
  timeEntryInput,
  trustInput,
} from '#contract/attorneys/case-records.ts';
import { notificationRule } from '#contract/attorneys/firm.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { inBoth } from '#contract/both-languages.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { GATEWAY_KEYS } from '#contract/payments/gateways.ts';
import { createSchedule } from '#server/accounting/recurring/recurring-area.ts';
import { openCheckout, sandboxAddress } from '#server/payments/checkout-sessions.ts';
import { isGatewayReady } from '#server/payments/gateway-credentials-area.ts';
import { defineArea } from '#server/platform/area.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { publicLink } from '#server/platform/http/own-hosts.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { getMatter, namedMatter } from '../case-access.ts';
import { expenses, financeLinks, timeEntries } from '../cases/case-file-records.ts';
import { clients, FIRM_AREA, firmSettings } from '../firm-records.ts';
import { messageClient } from '../message-client.ts';
import { customerOf, draftInvoice, feeLine, invoiceOfCase, paidForClients, raiseInvoice } from './case-invoices.ts';
import { writeOff } from './case-work.ts';
import { cancelTrustMovement, moveTrustMoney } from './trust.ts';
import './books-behind-walls.ts';
import './invoice-changes.ts';

/**
 * Settles what a link for an invoice may ask for. invoiceOfCase first refuses an invoice of
 * another case, of a former client or not yet sent.
 */
function amountToCollect(context: MemberContext, matter: Matter, invoiceId: string, typed: number): number {
  const invoice = invoiceOfCase(context, matter, invoiceId);
  // The typed amount is in shillings, so it could not be compared with a balance in another
  // currency.
  if (invoice.currencyCode !== BASE_CURRENCY)
    refuse(409, 'currency_not_supported', [
      'A payment link can only collect shillings.',
      'Kiungo cha malipo hupokea shilingi pekee.',
    ]);
  // Brings a sum typed in whole shillings to the exact balance: 78,667 typed against 78,666.67
  // becomes 78,666.67, and so is not refused as an overpayment below.
  const amount = exactPayment(typed, invoice.outstandingAmount, invoice.currencyCode);
  if (amount > invoice.outstandingAmount)
    refuse(409, 'overpayment', [
      `The amount is more than what is left to pay on ${invoice.referenceNumber}.`,
      `Kiasi kinazidi kilichobaki kulipwa kwenye ${invoice.referenceNumber}.`,
    ]);
  return amount;
}

function createPaymentLink(
  context: MemberContext & { request: Request },
  matter: Matter,
  input: v.InferOutput<typeof paymentLinkInput>,
) {
  // The first ready gateway in the order of GATEWAY_KEYS is used. If there is none, the request is
  // refused before a session is opened.
  const provider = GATEWAY_KEYS.find((key) => isGatewayReady(context, key));
  if (!provider)
    refuse(409, 'gateway_not_configured', [
      'Set up and verify a payment gateway in Payments first.',
      'Weka na uthibitishe kwanza njia ya kupokea malipo kwenye Malipo.',
    ]);
  // The default applies only when no description was given, and the link's notes below keep just
  // what was typed.
  const { accountingInvoiceId, description = `${matter.matterNo} ${matter.title}` } = input;
  // Without an invoice the typed amount stands as it is, and payWhatIsHeld can later put the
  // payment towards the case's next invoice.
  const amountTzs = accountingInvoiceId
    ? amountToCollect(context, matter, accountingInvoiceId, input.amountTzs)
    : input.amountTzs;

  const client = clients.find(context, matter.clientId);
  // An empty phone or email in the form falls back to the client's own. A case may have no client,
  // hence the optional chaining.
  const payer = { phone: input.customerPhone || client?.phone, email: input.customerEmail || client?.email };
  // customerOf refuses a case without a client, so it is called only when one was found; the
  // checkout then opens with no customer.
  const { sessionId } = openCheckout(context, {
    provider,
    matterId: matter.matterId,
    customerId: client && customerOf(context, matter).customerId,
    amount: amountTzs,
    description,
    invoiceId: accountingInvoiceId,
    payerName: client?.displayName,
    payerPhone: payer.phone,
  });
  // linkStatus takes the session's id from the last part of this address, so nothing may be added
  // after it.
  const checkoutUrl = publicLink(sandboxAddress(sessionId), context.request);
  // Stored before the message goes out, so the link is on the case file whether or not the client
  // can be reached.
  financeLinks.insert(context, {
    matterId: matter.matterId,
    kind: 'payment_link',
    accountingInvoiceId,
    amountTzs,
    checkoutUrl,
    notes: input.description,
  });

  // A firm that has switched this notice off gets an empty list of channels.
  const { enabled, channels } = notificationRule(firmSettings.read(context), 'payment_link');
  const sent = messageClient(context, payer, enabled ? channels : [], {
    matterId: matter.matterId,
    subject: inBoth([
      `Payment request from ${companyOf(context).displayName}`,
      `Ombi la malipo kutoka ${companyOf(context).displayName}`,
    ]),
    text: inBoth([
      `Please pay TSh ${amountTzs.toLocaleString('en-US')} for ${description}: ${checkoutUrl}`,
      `Tafadhali lipa TSh ${amountTzs.toLocaleString('en-US')} za ${description}: ${checkoutUrl}`,
    ]),
  });
  // One channel that succeeded is enough for true; the address is returned either way, so a member
  // can pass it on by hand.
  return { checkoutUrl, notified: sent.some(({ ok }) => ok) };
}

/** The first period is billed today, and Accounting's schedule bills the rest. */
function startRetainer(
  context: MemberContext,
  matter: Matter,
  { amountTzs, cycle, description }: v.InferOutput<typeof retainerInput>,
) {
  // Raised as sent, not as a draft, and then given to createSchedule as the invoice that later
  // ones are copied from. Those copies reach the case through the adoptCopiesOf hook.
  const invoice = raiseInvoice(context, matter, 'sent', [feeLine(description, amountTzs)]);
  const { recurringId } = createSchedule(context, invoice, { billingCycle: cycle });
  // The link holds the schedule's id only as text here; retainersOf finds schedules through their
  // source invoice instead.
  const notes = `cycle=${cycle} · recurringId=${recurringId} · ${description}`;
  financeLinks.insert(context, {
    matterId: matter.matterId,
    kind: 'recurring_retainer',
    accountingInvoiceId: invoice.invoiceId,
    notes,
  });
  return { accountingInvoice: invoice };
}

const { right } = firmRoles;
/**
 * The right that the billing routes share, named so that they can pass it in shorthand. Time and
 * trust routes name their own.
 */
const permission = right('billing.write');

export const caseMoneyArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('POST /attorneys/time-entries', { body: timeEntryInput, permission: right('time.write') }, (context) => {
      // The result is not used: the call is there for its check of the matter, and must come
      // before the insert.
      getMatter(context, context.body.matterId);
      // The member's id is spread last, so a userId in the body could not enter time in another's
      // name.
      return timeEntries.insert(context, { ...context.body, userId: context.userId });
    }),
    serve('POST /attorneys/expenses', { body: expenseInput, permission }, (context) => {
      getMatter(context, context.body.matterId);
      // Its payment is recorded there. A case of former days may not have opened it.
      if (context.body.billable) paidForClients(context);
      return expenses.insert(context, context.body);
    }),
    serve('POST /attorneys/matters/:matterId/write-offs', { body: v.object({ workId: v.string() }) }, (context) => {
      // The route names no permission because the answer depends on the work: writeOff lets
      // members take back their own time and asks for the billing right for the rest.
      writeOff(context, namedMatter(context).matterId, context.body.workId);
      return { ok: true };
    }),
    serve('POST /attorneys/matters/:matterId/invoices/draft', { permission }, (context) => ({
      invoice: draftInvoice(context, namedMatter(context)),
    })),
    serve(
      'POST /attorneys/matters/:matterId/trust-intents',
      { body: trustInput, permission: right('trust.write') },
      (context) => moveTrustMoney(context, namedMatter(context), context.body),
    ),
    serve(
      'DELETE /attorneys/matters/:matterId/trust-intents/:trustIntentId',
      { permission: right('trust.write') },
      (context) => {
        // A movement that is already cancelled is left as it is, so a repeated request also
        // answers ok.
        cancelTrustMovement(context, namedMatter(context), context.params.trustIntentId);
        return { ok: true };
      },
    ),
    serve('POST /attorneys/matters/:matterId/payment-links', { body: paymentLinkInput, permission }, (context) =>
      createPaymentLink(context, namedMatter(context), context.body),
    ),
    serve('POST /attorneys/matters/:matterId/recurring-invoices', { body: retainerInput, permission }, (context) =>
      startRetainer(context, namedMatter(context), context.body),
    ),
  ],
});

/*
 * Serves the pages of the sandbox hosting provider and the controls that set it up.
 * `signOnAddress` and `paymentAddress` put a short-lived token into a link, and the public routes
 * learn the company and the record from the grant behind it. Paying an invoice there also tries to
 * accept its order. The other routes work in the caller's own company, on refusals, letters and
 * mailbox passwords.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { emailAddress, optionalText, requiredText } from '#contract/field-shapes.ts';
import { newPassword } from '#server/auth/passwords.ts';
import { defineArea } from '#server/platform/area.ts';
import { requireAdmin } from '#server/platform/company/rights.ts';
import { findGrant, issueToken } from '#server/platform/company/tokens.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { attempt } from '#server/platform/scheduler.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { returnFromSandbox, sandboxLink, sandboxPage } from '../sandbox-page.ts';
import { balanceOf, hostInvoices, payInvoice } from './invoices.ts';
import { deliverLetter } from './letters.ts';
import { setTruePassword } from './mailboxes.ts';
import { acceptOrder, hostOrders } from './orders.ts';
import { plannedRefusals } from './provider.ts';

/**
 * A token is issued under one of these kinds and looked up under the same one, so both sides must
 * use the same constant.
 */
const SIGN_ON = 'hosting-sign-on';
const PAYMENT = 'hosting-payment';

/** The address that signs its holder in to one of the provider's panels, for a few minutes. */
export function signOnAddress(context: TenantContext, request: Request, panel: string, facts: Record<string, string>) {
  // The panel's name is the token's subject and the facts are its details. `showPanel` prints both
  // as they are, so whatever is put in here appears on the page.
  const { token } = issueToken(context, panel, { kind: SIGN_ON, lifetimeMs: 5 * MINUTE_MS, details: facts });
  // The request's own address is the base, which makes the link absolute and keeps it on the host
  // that the caller used.
  return new URL(sandboxLink(`/api/hosting-sandbox/panel/${token}`), request.url).href;
}

const showPanel = servePublic('GET /hosting-sandbox/panel/:pass', ({ params, ...services }) => {
  const grant =
    findGrant(services, params.pass, SIGN_ON) ??
    refuse(404, 'link_expired', ['This link has expired.', 'Muda wa kiungo hiki umeisha.']);
  // The panel only shows its facts: with no buttons there is nothing to submit.
  return sandboxPage({ title: grant.subjectId, facts: Object.entries(grant.details ?? {}), buttons: [] });
});

/** The address at which its holder can pay one invoice, for a few minutes. */
export function paymentAddress(context: TenantContext, request: Request, invoiceId: string) {
  const { token } = issueToken(context, invoiceId, { kind: PAYMENT, lifetimeMs: 15 * MINUTE_MS });
  return new URL(sandboxLink(`/api/hosting-sandbox/invoice/${token}`), request.url).href;
}

/**
 * Both the page and its payment go through here, so they accept the same links. The provider's
 * context is built from the grant's company, as these routes have no member to take it from.
 */
function invoiceBehind(services: Services, pass: string) {
  const grant =
    findGrant(services, pass, PAYMENT) ??
    refuse(404, 'link_expired', ['This link has expired.', 'Muda wa kiungo hiki umeisha.']);
  const provider = forTenant(services, grant.tenantId);
  return { provider, invoice: hostInvoices.get(provider, grant.subjectId) };
}

/**
 * The figure is the balance, not the total, so earlier part payments are taken off. A paid or
 * cancelled invoice shows 0 and no button.
 */
const showInvoice = servePublic('GET /hosting-sandbox/invoice/:pass', ({ params, ...services }) => {
  const { invoice } = invoiceBehind(services, params.pass);
  return sandboxPage({
    title: inBoth([`Invoice #${invoice.invoiceId}`, `Ankara #${invoice.invoiceId}`]),
    facts: [
      [inBoth(['Status', 'Hali']), invoice.status],
      [inBoth(['To pay', 'Ya kulipa']), `${invoice.currency} ${balanceOf(invoice).toLocaleString('en')}`],
    ],
    buttons: invoice.status === 'Unpaid' ? [['pay', inBoth(['Pay', 'Lipa'])]] : [],
  });
});

const settleInvoice = servePublic('POST /hosting-sandbox/invoice/:pass', ({ params, ...services }) => {
  const {
    provider,
    invoice: { invoiceId, status },
  } = invoiceBehind(services, params.pass);
  // The link is not revoked after use, so the status is what keeps a second press from paying
  // again. The browser is sent back either way.
  if (status === 'Unpaid') {
    // No amount is given, so `payInvoice` takes the whole balance and settles the invoice.
    payInvoice(provider, invoiceId, { gateway: 'mobilemoney' });
    // What a client has paid online is set up without waiting for the staff.
    const order = hostOrders.findBy(provider, { invoiceId });
    // An invoice need not stem from an order. The payment is recorded first, and the order follows
    // as a separate step.
    if (order) attempt(provider, () => acceptOrder(provider, order.orderId));
  }
  return returnFromSandbox('/web-hosting/?tab=billing');
});

const refusalsInput = v.object({ refusals: v.array(v.object({ action: requiredText(), recordId: optionalText })) });

const planRefusals = serve('PUT /hosting-sandbox/refusals', { body: refusalsInput, admin: true }, (context) => {
  // The new list replaces the old one entirely, so an empty `refusals` clears whatever was
  // planned.
  for (const { refusalId } of plannedRefusals.list(context)) plannedRefusals.remove(context, refusalId);
  for (const refusal of context.body.refusals) plannedRefusals.insert(context, refusal);
  return { sandbox: true };
});

const letterInput = v.object({
  mailbox: emailAddress,
  from: requiredText(),
  subject: optionalText,
  bodyText: optionalText,
  bodyHtml: optionalText,
});

const deliver = serve('POST /hosting-sandbox/letters', { body: letterInput }, (context) => {
  // The mailbox only says where the letter goes; the remaining fields are the letter itself.
  const { mailbox, ...letter } = context.body;
  return { uid: deliverLetter(context, mailbox, letter).uid, sandbox: true };
});

const passwordInput = v.object({ mailbox: emailAddress, password: newPassword });

const changePassword = serve('POST /hosting-sandbox/password', { body: passwordInput }, (context) => {
  // The right is checked in the handler, so this must stay ahead of the change of password.
  requireAdmin(context.member);
  setTruePassword(context, context.body.mailbox, context.body.password);
  return { sandbox: true };
});

export const hostingSandboxArea = defineArea({
  modules: ['whmcs_connector'],
  routes: [showPanel, showInvoice, settleInvoice, planRefusals, deliver, changePassword],
});

/*
 * Serves the routes for reminders and payment links, and registers the automatic reminders as due
 * work. Loans are presented with their current figures before a reminder is worded or an amount is
 * asked. The routes that answer with checkout sessions pass them through asLink, which narrows the
 * session to what a loan's page needs and explains any money held over.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { CHANNELS } from '#contract/microfinance/lending-policy.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import type { PaymentLink } from '#contract/microfinance/loans/loan.ts';
import type { CheckoutSession } from '#contract/payments/collection.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { checkoutSessions } from '#server/payments/checkout-sessions.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { shillings } from '../client-messages.ts';
import { presentLoan, presentLoans } from '../loans/loan-position.ts';
import { loans } from '../loans/loan-records.ts';
import { paymentAddress } from './payment-links.ts';
import { reminders, sendAutomaticReminders, sendDueReminders, sendReminder } from './reminders.ts';

const permission = lending.right('follow_arrears');
const channel = v.picklist(CHANNELS);
/**
 * Together with the descending order this keeps the newest 100 reminders.
 */
const MOST_LISTED = 100;

/**
 * Reduces a session to one of five statuses: failed and cancelled pass through, completed becomes
 * paid or needs_review, and whatever else remains is shown as pending.
 */
function asLink(context: TenantContext, session: CheckoutSession): PaymentLink {
  const { sessionId: linkId, amount, createdAt, status, repaymentId, heldId } = session;
  const link = { linkId, amount, createdAt };
  if (status === 'failed' || status === 'cancelled') return { ...link, status };
  if (status !== 'completed') return { ...link, status: 'pending' };
  // Read at the time of asking, so the note follows what is still outstanding on the held
  // document: with 2,000 left it appears, and at 0 it is gone. A session without such a document
  // counts as 0.
  const left = documents.find(context, heldId)?.outstandingAmount ?? 0;
  const held = shillings(left);
  const note = inBoth([
    `${held} was more than the loan needed, and is held for the client.`,
    `${held} zilizozidi deni la mkopo zimehifadhiwa kwa ajili ya mteja.`,
  ]);
  // A completed session without a repaymentId has no repayment tied to it, so it is shown as
  // needs_review and not as paid.
  return { ...link, status: repaymentId ? 'paid' : 'needs_review', note: left > 0 ? note : undefined };
}

export const remindersArea = defineArea({
  modules: ['microfinance'],
  dueWork: [sendAutomaticReminders],
  routes: [
    serve('GET /mf/reminders', (context) => ({
      reminders: listInView(context, reminders, {}, { descending: true, limit: MOST_LISTED }),
    })),
    serve('POST /mf/reminders/send-dues', { permission, body: v.object({ channel }) }, (context) => ({
      dispatched: sendDueReminders(context, presentLoans(context, listInView(context, loans)), context.body.channel),
    })),

    serve('GET /mf/payment-links', (context) => {
      // The loan is fetched in scope first, and its id then limits the sessions, so the list
      // follows the caller's access to the loan.
      const { loanId } = getInScope(context, loans, context.query.loanId ?? '');
      return {
        links: checkoutSessions
          .list(context, { loanId }, { descending: true })
          .map((session) => asLink(context, session)),
      };
    }),
    // The gateway's callback has booked the repayment, so a check only has to look.
    serve('POST /mf/payment-links/reconcile', { body: v.object({ linkId: v.string() }) }, (context) => {
      const session = getInScope(context, checkoutSessions, context.body.linkId);
      // Sessions need not belong to a loan. One that does not is answered as if it were missing,
      // since it is no payment link in the sense of these routes.
      return session.loanId ? asLink(context, session) : refuseAsMissing('payment link');
    }),
    serve(
      'POST /mf/payment-links/send-reminder',
      { permission, body: v.object({ loanId: v.string(), channel }) },
      (context) => {
        const loan = presentLoan(context, getInScope(context, loans, context.body.loanId));
        // Comes before the sending, so that a loan with nothing left to pay is refused before a
        // message goes out. Without a ready gateway the address is undefined, and the reminder is
        // sent without a link.
        const paymentLink = paymentAddress(context, loan);
        sendReminder(context, loan, context.body.channel, paymentLink);
        return { paymentLink };
      },
    ),
  ],
});

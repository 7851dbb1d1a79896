/*
 * Lets the client of a clearing job follow it, and ask to pay for it, through a link that carries
 * a token. A member with the clearing right makes the link, and the token keeps the client's id
 * and name of that moment, against which the job is compared. Both portal routes take the job from
 * the token, never from the request, and read their figures from the same snapshot. A payment
 * request moves no money here: it leaves a link on the job and a reminder for the company.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { DAY_MS } from '#contract/durations.ts';
import { positiveAmount, requiredText } from '#contract/field-shapes.ts';
import { isBilled, ledgerBalance, stands } from '#contract/fleet/clearing/charge-rules.ts';
import type { ClearingJob } from '#contract/fleet/clearing/clearing-records.ts';
import { fleetRoles } from '#contract/fleet/fleet-roles.ts';
import type { ClearingSnapshot } from '#contract/fleet/portal-requests.ts';
import { isSameName } from '#contract/name-key.ts';
import type { TokenGrant } from '#server/platform/company/tokens.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { definePortal } from '#server/platform/portal.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { getRecord } from '../fleet-access.ts';
import { linkRecord, recordsOf, reminders } from '../fleet-store.ts';

/** A link is for the client whom the job had when it was made. Links of before say nothing of theirs. */
function isStillClient(job: ClearingJob, { details }: TokenGrant): boolean {
  if (!details) return true;
  // Ids decide where both sides have one, so a client who is renamed keeps the link. If either is
  // missing, the names are compared. trackerLink stores a missing id as empty text, which counts
  // as missing here.
  return details.clientId && job.clientId
    ? details.clientId === job.clientId
    : isSameName(details.clientName, job.clientName);
}

const trackers = definePortal({
  kind: 'clearing-tracker',
  subjects: recordsOf('clearing_job'),
  tokenField: 'token',
  lifetimeMs: 180 * DAY_MS,
  admits: isStillClient,
});

/** Names each field that the client may see, so that no cost, supplier or note of the agent's goes out with it. */
function snapshotOf(context: TenantContext, job: ClearingJob): ClearingSnapshot {
  const { clearingJobId, jobNumber, clientName, portPoint, containerNumber, awbNumber, blNumber } = job;
  // Filtered once for both uses, so the balance and the ledger that the client sees rest on the
  // same entries.
  const entries = recordsOf('client_ledger_entry').list(context, { clearingJobId }).filter(stands);
  // The balance may be negative. At 150,000 the client can request payment and 150,000 is
  // suggested. At -20,000 the open balance is still shown as -20,000, but no payment can be
  // requested and the suggestion is 0.
  const balance = ledgerBalance(entries);
  return {
    job: { jobNumber, clientName, portPoint, containerNumber, awbNumber, blNumber, status: job.status },
    finance: { openBalanceAmount: balance },
    payment: { canRequestPayment: balance > 0, suggestedAmount: Math.max(balance, 0) },
    packages: recordsOf('clearing_package')
      .list(context, { clearingJobId })
      .map((cargo) => ({
        packageNumber: cargo.packageNumber,
        containerNumber: cargo.containerNumber,
        description: cargo.description,
        gateStatus: cargo.gateStatus,
        status: cargo.status,
      })),
    milestones: recordsOf('customs_milestone')
      .list(context, { clearingJobId })
      .map(({ milestoneType, status, tansadNumber, plannedAt, completedAt }) => ({
        milestoneType,
        status,
        tansadNumber,
        plannedAt,
        completedAt,
      })),
    charges: recordsOf('clearing_charge')
      .list(context, { clearingJobId })
      .filter(isBilled)
      .map(({ chargeName, totalAmount, status }) => ({ chargeName, totalAmount, status })),
    ledger: entries.map(({ entryDate, entryType, reference, debitAmount, creditAmount }) => ({
      entryDate,
      entryType,
      reference,
      debitAmount,
      creditAmount,
    })),
    generatedAt: now().toISOString(),
  };
}

/**
 * The details must be those of the job as it is now, because isStillClient later holds them
 * against the job. The token is encoded so that no character in it can break the query string.
 */
export function trackerLink(context: TenantContext, { clearingJobId, clientId = '', clientName = '' }: ClearingJob) {
  const { token } = trackers.signIn(context, clearingJobId, { details: { clientId, clientName } });
  return { portalLink: { url: `/tarvolt360/portal/?token=${encodeURIComponent(token)}` } };
}

const paymentRequest = v.object({ amount: positiveAmount, provider: v.picklist(['mobile_money', 'bank', 'card']) });

/**
 * The first route is for members: getRecord answers as if the job were missing when it is out of
 * their reach. The other two are for whoever holds a token, and their job is context.subject.
 */
export const trackerRoutes = [
  serve(
    'POST /tarvolt360/clearing-jobs/portal-link',
    { permission: fleetRoles.right('clearing.manage'), body: v.object({ clearingJobId: requiredText() }) },
    (context) => trackerLink(context, getRecord(context, 'clearing_job', context.body.clearingJobId)),
  ),

  trackers.portalRoute('GET /tarvolt360/customer-portal/clearing', (context) => snapshotOf(context, context.subject)),

  trackers.portalRoute(
    'POST /tarvolt360/customer-portal/clearing/payments/request',
    { body: paymentRequest },
    (context) => {
      const { clearingJobId, jobNumber, clientName } = context.subject;
      const { amount, provider } = context.body;
      // The balance is worked out anew for each request, as it may have changed since the page was
      // opened. Exactly the balance is accepted: with 50,000 open, 50,000 passes and 50,001 is
      // refused. At a balance of 0 or less every amount is refused, since amounts are positive.
      if (amount > (snapshotOf(context, context.subject).finance?.openBalanceAmount ?? 0))
        refuse(400, 'amount_exceeds_balance', ['That is more than the open balance.', 'Ni zaidi ya salio lililobaki.']);
      // An amount of 50000 with mobile_money becomes "TSh 50,000 by mobile money". The Swahili
      // reminder below swaps " by " for " kwa ", so the two wordings must change together.
      const offer = `TSh ${amount.toLocaleString('en-US')} by ${provider.replace('_', ' ')}`;
      // The target id is the wording of the offer, not the id of a stored document.
      linkRecord(context, {
        recordType: 'clearing_job',
        recordId: clearingJobId,
        targetModule: 'payments',
        targetType: 'payment_request',
        targetId: offer,
        status: 'requested',
      });
      reminders.insert(context, {
        eventName: 'clearing.payment_requested',
        title: inBoth(['Payment requested', 'Malipo yameombwa']),
        body: [jobNumber, clientName, inBoth([offer, offer.replace(' by ', ' kwa ')])].join(' · '),
      });
      return { ok: true };
    },
  ),
];

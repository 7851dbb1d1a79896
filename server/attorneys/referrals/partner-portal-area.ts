/*
 * Lets a referral partner read its own record and referrals by token. A link lasts 365 days and a
 * session one day. Posting with the link signs the partner in to a session, whose sessionId then
 * opens the same view. Both kinds resolve to a stored partner, from which ownView builds the
 * reply.
 */
import type { PartnerView } from '#contract/attorneys/partner-portal-requests.ts';
import { DAY_MS } from '#contract/durations.ts';
import { defineArea } from '#server/platform/area.ts';
import { only } from '#server/platform/only.ts';
import { definePortal, type PortalContext } from '#server/platform/portal.ts';
import { partners, referrals, type StoredPartner } from './referral-records.ts';

export const partnerLinks = definePortal({
  kind: 'referral-partner-link',
  subjects: partners,
  tokenField: 'token',
  lifetimeMs: 365 * DAY_MS,
});

export const partnerSessions = definePortal({
  kind: 'referral-partner-session',
  subjects: partners,
  tokenField: 'sessionId',
  lifetimeMs: DAY_MS,
});

function ownView(context: PortalContext<StoredPartner>): PartnerView {
  const partner = context.subject;
  // Drafts are held back, so a referral appears to the partner once its status has moved on from
  // draft.
  const sent = referrals.list(
    context,
    { partnerId: partner.partnerId, status: { not: 'draft' } },
    { descending: true },
  );
  // Fields are picked by name, which keeps sealedToken and later additions to the records out of
  // the reply until they are listed here.
  return {
    partner: {
      ...only(partner, 'partnerId', 'firmName', 'contactName', 'phone', 'email'),
      ...only(partner, 'practiceAreas', 'jurisdictions', 'feeDefaultPct'),
    },
    referrals: sent.map((referral) => ({
      ...only(referral, 'referralId', 'direction', 'subject', 'summary', 'status'),
      ...only(referral, 'feeFixedTzs', 'responseDueAt', 'createdAt'),
    })),
  };
}

export const partnerPortalArea = defineArea({
  modules: [],
  routes: [
    partnerLinks.portalRoute('POST /attorneys/partner-portal/sessions', (context) => ({
      ...ownView(context),
      session: { sessionId: partnerSessions.signIn(context, context.subject.partnerId).token },
    })),
    partnerLinks.portalRoute('GET /attorneys/partner-portal', ownView),
    partnerSessions.portalRoute('GET /attorneys/partner-portal/session', ownView),
  ],
});

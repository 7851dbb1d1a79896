import type { PartnerView } from '#contract/attorneys/partner-portal-requests.ts';
import { DAY_MS } from '#contract/durations.ts';
import { defineArea } from '#server/platform/area.ts';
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
  const { partnerId, firmName, contactName, phone, email, practiceAreas, jurisdictions, feeDefaultPct } =
    context.subject;
  return {
    partner: { partnerId, firmName, contactName, phone, email, practiceAreas, jurisdictions, feeDefaultPct },
    referrals: referrals
      .list(context, { partnerId, status: { not: 'draft' } }, { descending: true })
      .map(({ referralId, direction, subject, summary, status, feeFixedTzs, responseDueAt, createdAt }) => ({
        referralId,
        direction,
        subject,
        summary,
        status,
        feeFixedTzs,
        responseDueAt,
        createdAt,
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

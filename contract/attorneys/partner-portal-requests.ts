/*
 * Types what a partner firm gets from the portal and the three requests that bring it. A token
 * either reads the view directly or opens a session, whose `sessionId` then reads the same view;
 * opening one already replies with it.
 */
import type { Referral, ReferralPartner } from './referral.ts';

/** What a partner firm is shown: nothing of the firm's notes or cases. */
export interface PartnerView {
  /**
   * `Omit` works at compile time only and strips nothing from a reply, so whoever builds the view
   * has to leave these fields out.
   */
  partner?: Partial<Omit<ReferralPartner, 'notes' | 'portalToken'>>;
  referrals?: Omit<Referral, 'partnerId' | 'matterId' | 'matterNo' | 'matterTitle' | 'matterValueTzs'>[];
}

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /attorneys/partner-portal/sessions': {
      body: { token: string };
      reply: PartnerView & { session?: { sessionId?: string } };
    };
    'GET /attorneys/partner-portal': { query: { token: string }; reply: PartnerView };
    'GET /attorneys/partner-portal/session': { query: { sessionId: string }; reply: PartnerView; own: true };
  }
}

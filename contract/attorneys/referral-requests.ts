import type { FeeInput, PartnerInput, Referral, ReferralFee, ReferralInput, ReferralPartner } from './referral.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /attorneys/referral-partners': { reply: { partners?: ReferralPartner[] } };
    'POST /attorneys/referral-partners': { body: PartnerInput; reply: ReferralPartner };
    'POST /attorneys/referral-partners/:partnerId/rotate-token': { body: {}; own: true };
    'GET /attorneys/referrals': { reply: { referrals?: Referral[] } };
    'POST /attorneys/referrals': { body: ReferralInput };
    /** What is left out is emptied. The partner firm's portal shows only referrals that name it and are no drafts. */
    'PUT /attorneys/referrals/:referralId': { body: ReferralInput; own: true };
    /**
     * Production: a fee that is in Accounting has the sum of its document there before tax, and its status: `invoiced`, and
     * `paid` once it is.
     */
    'GET /attorneys/referral-fees': { reply: { fees?: ReferralFee[] } };
    'POST /attorneys/referral-fees': { body: FeeInput };
    'PATCH /attorneys/referral-fees/:feeId': { body: { status: 'paid' | 'invoiced' | 'cancelled' }; own: true };
    'POST /attorneys/referral-fees/:feeId/accounting': { body: {}; own: true };
  }
}

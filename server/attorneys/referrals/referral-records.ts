import type { Referral, ReferralFee, ReferralPartner } from '#contract/attorneys/referral.ts';
import { defineFirmRecords } from '../firm-records.ts';

/** The firm copies a partner's link from its list, so the token is kept, sealed. */
export type StoredPartner = ReferralPartner & { sealedToken?: string };

export const partners = defineFirmRecords<StoredPartner, 'partnerId'>('referral partner', 'partnerId');
export const referrals = defineFirmRecords<Referral, 'referralId'>('referral', 'referralId');
/** What marks a fee's document in Accounting. */
export const REFERRAL_BOOKS = 'attorneys-referrals';

export const fees = defineFirmRecords<ReferralFee, 'feeId'>('referral fee', 'feeId');

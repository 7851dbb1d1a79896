import { isInForce } from '#contract/accounting/document-status.ts';
import type { Referral, ReferralFee, ReferralPartner } from '#contract/attorneys/referral.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineFirmRecords } from '../firm-records.ts';

/** The firm copies a partner's link from its list, so the token is kept, sealed. */
export type StoredPartner = ReferralPartner & { sealedToken?: string };

export const partners = defineFirmRecords<StoredPartner, 'partnerId'>('referral partner', 'partnerId');
export const referrals = defineFirmRecords<Referral, 'referralId'>('referral', 'referralId');
/** What marks a fee's document in Accounting. */
export const REFERRAL_BOOKS = 'attorneys-referrals';

export const fees = defineFirmRecords<ReferralFee, 'feeId'>('referral fee', 'feeId');

/** A fee that is in Accounting stands as its document does there. One whose document was voided is accrued again. */
export function asBooked(context: TenantContext, fee: ReferralFee): ReferralFee {
  if (!fee.accountingLinkId) return fee;
  const document = documents.find(context, fee.accountingLinkId);
  if (!document || !isInForce(document)) return { ...fee, status: 'accrued', accountingLinkId: undefined };
  if (document.outstandingAmount > 0) return { ...fee, status: 'invoiced' };
  return { ...fee, status: document.paidAmount > 0 ? 'paid' : 'cancelled' };
}

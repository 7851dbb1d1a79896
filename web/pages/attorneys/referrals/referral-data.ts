/*
 * Holds the firm's referral partners, referrals and fees as shared lists, with the words for their
 * directions and kinds. Screen and dialogs import the same lists, and the label functions look up
 * names in them.
 */
import type { Referral, ReferralFee } from '#contract/attorneys/referral.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';
import { shownName } from '../labels/human-label.ts';

export const referralPartners = firm.list('GET /attorneys/referral-partners', 'partners?');
/**
 * Defined by the ended statuses, so a status not named here counts as open.
 */
export const isOpenReferral = ({ status }: { status: string }) => !['completed', 'closed', 'declined'].includes(status);

export const referrals = firm.list('GET /attorneys/referrals', 'referrals?');
export const referralFees = firm.list('GET /attorneys/referral-fees', 'fees?');

export const directions = vocabulary<Referral['direction']>({
  out: ['Sent out', 'Imetumwa nje'],
  in: ['Received', 'Imepokelewa'],
});

export const feeKinds = vocabulary<ReferralFee['kind']>({
  payable: ['Payable', 'Ya kulipa'],
  receivable: ['Receivable', 'Ya kupokea'],
});

/**
 * Looks only at data already loaded and fetches nothing, so the caller must see that the partners
 * are loaded.
 */
export function partnerLabel(partnerId: string): string {
  return shownName(referralPartners.data?.find((partner) => partner.partnerId === partnerId)?.firmName);
}

export function referralLabel(referralId: string): string {
  return shownName(referrals.data?.find((referral) => referral.referralId === referralId)?.subject);
}

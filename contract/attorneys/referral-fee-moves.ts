/*
 * Decides which status a referral fee may move to and when it can be pushed to Accounting. Both
 * rules look at the status and at `accountingLinkId`, which marks a fee that already has its
 * document.
 */
import type { StatusMoves } from '#contract/status-actions.ts';
import type { ReferralFee } from './referral.ts';

/**
 * No move starts from `paid`, `cancelled` or `written_off`, so a fee stays there as far as this
 * table goes. `satisfies` checks the entries yet keeps their literal keys.
 */
export const feeMoves = {
  paid: { from: ['accrued', 'invoiced'], to: 'paid' },
  invoiced: { from: ['accrued'], to: 'invoiced' },
  cancelled: { from: ['accrued', 'invoiced'], to: 'cancelled', when: (fee) => !fee.accountingLinkId },
} satisfies StatusMoves<ReferralFee>;

/**
 * The link test stops one fee from becoming two documents. An `invoiced` fee without a link can
 * still be pushed.
 */
export function canPushFee({ status, accountingLinkId }: ReferralFee): boolean {
  return !accountingLinkId && (status === 'accrued' || status === 'invoiced');
}

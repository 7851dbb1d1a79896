/*
 * Carries out what a member decides on a farmer's settlement, at its review or when a dispute is
 * resolved. Both paths find the record by a typed number, check that its status permits the
 * choice, let settlement-books.ts post the money or restate the amount, and end in moveOn, which
 * writes the status and deducts the farmer's inputs again. An amount changes before the status
 * does, because deductInputs reaches settlements in pending_review and no others. A dispute leaves
 * paidAt in place, and that tells whether money has already gone out.
 */
import type { CheckedDetail } from '#contract/farming/detail-names.ts';
import { holdsPermission } from '#contract/farming/roles.ts';
import { listedWord, READINESS } from '#contract/farming/scheme-words.ts';
import type { Details, SettlementStatus } from '#contract/farming/scheme.ts';
import { isUnpriced } from '#contract/farming/settling.ts';
import { isSameName } from '#contract/name-key.ts';
import { inWords } from '#contract/wording.ts';
import { requireOpen } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { farmBlobOf } from '../manage/farm-copy.ts';
import { priceWaiting } from './harvest-actions.ts';
import { choiceIn, dayIn, figureIn, refuseDetail, requiredDetail } from './read-details.ts';
import { type SettlementRecord, settlements } from './scheme-records.ts';
import {
  cancelSettlement,
  deductInputs,
  followPrice,
  payFarmer,
  restateNet,
  takeBackPayment,
  valueHarvest,
  withWorth,
} from './settlement-books.ts';

/**
 * Send back also accepts a settlement that is still in pending_review, which makes moveOn look up
 * its price again.
 */
const DECISIONS = {
  Approve: { from: ['pending_review'], to: 'approved' },
  'Send back': { from: ['pending_review', 'approved'], to: 'pending_review' },
  Dispute: { from: ['pending_review', 'approved', 'paid'], to: 'dispute' },
  Pay: { from: ['approved'], to: 'paid' },
} as const;

/**
 * Both Pay choices end in approved: nothing is paid out here, and a Pay review has to follow.
 */
const RESOLUTIONS = {
  'Pay in full': 'approved',
  'Pay adjusted': 'approved',
  Void: 'void',
  'Re-send for review': 'pending_review',
} as const;

/** By its own number or its intake's. */
function referredTo(context: MemberContext, details: Details, key: CheckedDetail): SettlementRecord {
  const reference = requiredDetail(details, key).toUpperCase();
  const found = settlements.findBy(context, { intakeId: reference }) ?? settlements.get(context, reference);
  return requireOpen(context, settlements, found);
}

function requireStatus({ id, status }: SettlementRecord, allowed: readonly SettlementStatus[], wanted: string): void {
  if (allowed.includes(status)) return;
  refuse(409, 'invalid_status', [
    `"${wanted}" is not possible: the status of ${id} is ${inWords(status).toLowerCase()}.`,
    `"${wanted}" haiwezekani: hali ya ${id} ni ${statusInSwahili(status)}.`,
  ]);
}

/**
 * Guards the money in both directions: paying the farmer, and taking a payment back in
 * resolveDispute.
 */
function requirePayer(context: MemberContext): void {
  if (!holdsPermission(farmBlobOf(context).security, context.member, 'settlement.post')) {
    refuse(403, 'permission_denied', [
      'Only accountant or owner/admin can pay a settlement.',
      'Ni mhasibu, mmiliki au msimamizi pekee anayeweza kulipa malipo ya mkulima.',
    ]);
  }
}

function pay(context: MemberContext, settlement: SettlementRecord, details: Details): void {
  requirePayer(context);
  // A missing figure counts as the approved amount. With 80,000 approved, 80,000 passes and 75,000
  // is refused.
  if ((figureIn(details, 'Net payable') ?? settlement.netPayable) !== settlement.netPayable) {
    refuseDetail('Net payable', [
      'Only the approved amount can be paid. Send the settlement back to change it.',
      'Ni kiasi kilichoidhinishwa pekee kinachoweza kulipwa. Ili kukibadilisha, chagua “Rudisha” kwanza.',
    ]);
  }
  // An empty entry falls through to the readiness saved by an earlier decision, then to Ready.
  const readiness = details['Payment readiness'] || settlement.details['Payment readiness'] || 'Ready';
  if (!isSameName(listedWord(READINESS, readiness), 'Ready')) {
    refuse(409, 'payment_on_hold', [
      'This payment is on hold. Set its readiness to Ready first.',
      'Malipo haya yamesimamishwa. Yaweke kuwa tayari kwanza.',
    ]);
  }
  payFarmer(context, settlement, dayIn(details, 'Date'));
}

function moveOn(context: MemberContext, settlement: SettlementRecord, status: SettlementStatus, details: Details) {
  // Names status and details alone, so the amounts and paidAt that earlier steps wrote are kept
  // although `settlement` was read before them.
  const moved = settlements.update(context, settlement.id, { status, details: { ...settlement.details, ...details } });
  if (status === 'pending_review') {
    // Needs the updated record: followPrice compares its grossAmount with the old price to tell
    // whether the amount was changed by hand.
    followPrice(context, moved);
    priceWaiting(context, settlement.farmerId);
  }
  // What a voided one gives up comes off the next, and one that waits again follows what is known by now.
  deductInputs(context, settlement.farmerId);
  // Read again, because deductInputs may have changed the recoveries and the net.
  return settlements.get(context, settlement.id);
}

function changeAmount(context: MemberContext, settlement: SettlementRecord, decision: string, details: Details): void {
  const amount = figureIn(details, 'Net payable');
  // With a price, the figure is the net after inputs: 75,000 instead of 80,000 lowers a gross of
  // 100,000 to 95,000 and leaves the recoveries alone. Without one, the figure is the worth before
  // inputs, and valueHarvest takes them off it.
  if (!isUnpriced(withWorth(context, settlement))) restateNet(context, settlement, amount ?? settlement.netPayable);
  else if (amount !== undefined) valueHarvest(context, settlement, amount);
  else if (decision === 'Approve' && settlement.grossAmount === 0) {
    refuseDetail('Net payable', [
      'No price was agreed: enter what the harvest is worth.',
      'Hakuna bei iliyokubaliwa: weka thamani ya mavuno.',
    ]);
  }
}

export function reviewSettlement(context: MemberContext, details: Details): SettlementRecord {
  const settlement = referredTo(context, details, 'Settlement');
  const decision = choiceIn(details, 'Decision', ['Approve', 'Send back', 'Dispute', 'Pay']);
  requireStatus(settlement, DECISIONS[decision].from, decision);
  if (decision === 'Pay') pay(context, settlement, details);
  else if (!settlement.paidAt) changeAmount(context, settlement, decision, details);
  return moveOn(context, settlement, DECISIONS[decision].to, details);
}

export function resolveDispute(context: MemberContext, details: Details): SettlementRecord {
  const settlement = referredTo(context, details, 'Reference');
  const resolution = choiceIn(details, 'Resolution', ['Pay in full', 'Pay adjusted', 'Void', 'Re-send for review']);
  requireStatus(settlement, ['dispute'], resolution);
  // A paid settlement in dispute still has its payment posted, so Pay in full just restores the
  // status. Any other choice first returns the money.
  if (settlement.paidAt) {
    if (resolution === 'Pay in full') return moveOn(context, settlement, 'paid', details);
    requirePayer(context);
    // Has to come before restateNet, so that the sum returned is the sum paid: 80,000 comes back,
    // then the net becomes 70,000 and waits to be paid anew.
    takeBackPayment(context, settlement, dayIn(details, 'Date'));
  }
  // Only a review can take the farmer's inputs off a worth that nobody has named yet.
  if (resolution.startsWith('Pay') && withWorth(context, settlement).worth === 0 && settlement.grossAmount === 0) {
    refuse(409, 'harvest_not_valued', [
      'No price was agreed. Re-send this for review, and enter there what the harvest is worth.',
      'Hakuna bei iliyokubaliwa. Rudisha kwa ukaguzi, kisha uweke huko thamani ya mavuno.',
    ]);
  }
  if (resolution === 'Void') cancelSettlement(context, settlement);
  if (resolution === 'Pay adjusted') {
    const adjusted = figureIn(details, 'Adjusted amount');
    restateNet(
      context,
      settlement,
      adjusted ??
        refuseDetail('Adjusted amount', ['Adjusted amount is required.', 'Kiasi kilichorekebishwa kinahitajika.']),
    );
  }
  return moveOn(context, settlement, RESOLUTIONS[resolution], details);
}

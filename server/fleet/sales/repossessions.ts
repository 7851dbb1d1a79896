/*
 * Rules on repossession notices and carries them out. `checkNotice` refuses a notice or a change
 * of status that does not fit and returns the fields to store with it. `followNotice` then acts on
 * the new status: it texts the buyer, takes the vehicle back, returns it or withdraws it from
 * stock. Taking back credits the unpaid balance and frees the unit, and giving back undoes both.
 * In each case the contract's stored status is written first, because the document check in
 * sale-receipts.ts judges credit notes by it.
 */
import { inBoth } from '#contract/both-languages.ts';
import { addDays, today } from '#contract/calendar-day.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { isLive } from '#contract/fleet/sales/sales-rules.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { recordsOf, settingValue } from '../fleet-store.ts';
import { tellBuyer } from './buyer-sms.ts';
import { creditSaleBalance, requireBooksInStep, withdrawCredit } from './sale-books.ts';
import { noteOnAgreement } from './sale-lifecycle.ts';
import { agreements, current, units } from './sale-position.ts';
import { followPosition } from './sale-receipts.ts';

type Notice = RecordOf<'repossession'>;

/**
 * A notice in one of these blocks a second one for the same contract.
 */
const OPEN = ['notice_issued', 'scheduled'];
const AFTER_RECOVERY = ['redeemed', 'resold', 'written_off'];

/**
 * Goes by the status worked out for today, not by the stored one, which may lag behind the
 * calendar.
 */
function requireLive(context: TenantContext, agreementId: string) {
  const agreement = current(context, agreementId);
  return isLive(agreement)
    ? agreement
    : refuse(409, 'contract_not_live', [
        'Only a running contract can be repossessed.',
        'Ni mkataba unaoendelea pekee ambao gari lake linaweza kurejeshwa kwa muuzaji.',
      ]);
}

export function checkNotice(context: TenantContext, notice: Notice, before: Notice | undefined): Partial<Notice> {
  const { agreementId, status = '' } = notice;
  if (!before) {
    const { position, branchId } = requireLive(context, agreementId);
    if (recordsOf('repossession').count(context, { agreementId, status: { in: OPEN } }) > 0) {
      refuse(409, 'notice_already_open', [
        'This contract already has an open notice.',
        'Mkataba huu tayari una notisi iliyo wazi.',
      ]);
    }
    const { noticeDate = today(), noticeDays = settingValue(context, 'sales', 'repossessionNoticeDays', 14) } = notice;
    return { noticeDate, noticeDays, branchId, balanceAtRepossession: position.balance };
  }
  // An edit that leaves the status alone passes, even when the contract is no longer running.
  if (status === before.status) return {};
  // Before recovery a notice may move to anything but resold or written off, so a scheduled one
  // can be redeemed without the vehicle ever being taken. Once repossessed, it can only move on to
  // the three outcomes.
  const isAllowed =
    before.status === 'repossessed' ? AFTER_RECOVERY.includes(status) : status !== 'resold' && status !== 'written_off';
  if (!isAllowed)
    refuse(409, 'invalid_status', [
      'A vehicle is first repossessed, and then redeemed, resold or written off.',
      'Gari hurejeshwa kwa muuzaji kwanza, ndipo hukombolewa, huuzwa tena au hufutwa kwenye vitabu.',
    ]);
  // The buyer may have paid since the notice was issued, so the balance is taken afresh. It must
  // be read while the contract is still running.
  return status === 'repossessed' ? { balanceAtRepossession: requireLive(context, agreementId).position.balance } : {};
}

function takeBack(context: TenantContext, agreementId: string): void {
  const agreement = agreements.update(context, agreementId, { status: 'repossessed' });
  // The credit equals what the invoice shows as outstanding. A receipt of 100,000 not yet in the
  // books would be credited as if it were unpaid.
  requireBooksInStep(context, agreement);
  creditSaleBalance(context, agreement);
  units.update(context, agreement.salesVehicleId, { status: 'repossessed', currentAgreementId: undefined });
  noteOnAgreement(context, agreement, 'repossessed', inBoth(['Vehicle repossessed', 'Gari limerejeshwa kwa muuzaji']));
}

/** The buyer has the vehicle again, and owes what was credited. */
function giveBack(context: TenantContext, agreementId: string): void {
  // A repossessed status is kept as stored, so it has to be replaced before `followPosition` can
  // work out the real one. `takeBack` cleared the unit's contract, so one found there now is
  // another sale.
  const agreement = agreements.update(context, agreementId, { status: 'active' });
  if (units.get(context, agreement.salesVehicleId).currentAgreementId)
    refuse(409, 'vehicle_not_available', ['This vehicle has been sold again.', 'Gari hili limeshauzwa tena.']);
  withdrawCredit(context, agreement);
  followPosition(context, agreementId);
  noteOnAgreement(
    context,
    agreement,
    'redeemed',
    inBoth(['Vehicle redeemed by the buyer', 'Mnunuzi amelikomboa gari']),
  );
}

export function followNotice(context: TenantContext, notice: Notice, before: Notice | undefined): void {
  const { agreementId, status, noticeDate = today(), noticeDays = 0 } = notice;
  if (status === before?.status) return;
  const agreement = current(context, agreementId);
  if (!before) {
    const amount = agreement.position.arrearsAmount + agreement.position.penaltyOutstanding;
    // The text names the last day of the notice: 1 March with 14 days gives 15 March.
    tellBuyer(context, 'smsRepossession', agreement, {
      name: notice.repossessionId,
      date: addDays(noticeDate, noticeDays),
      amount,
    });
  }
  if (status === 'repossessed') takeBack(context, agreementId);
  // A notice redeemed before recovery credited nothing and freed no unit, so there is nothing to
  // undo.
  if (status === 'redeemed' && before?.status === 'repossessed') giveBack(context, agreementId);
  // A unit that carries a contract again has been sold on, and its status belongs to that sale.
  if (status === 'written_off' && !units.get(context, agreement.salesVehicleId).currentAgreementId) {
    units.update(context, agreement.salesVehicleId, { status: 'withdrawn' });
  }
}

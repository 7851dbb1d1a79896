/*
 * Turns approved work-log entries into weekly settlements and deducts what is owed on advances.
 * planRun gathers the entries by worker or group and works out a draft for each; settleRun stores
 * those drafts, marks their entries 'settled' and adds the deductions to the advances.
 * cancelSettlement does the reverse, using the list of recoveries that settleRun keeps on the
 * settlement. Deductions stop at the gross earnings, so they cannot push the net pay below zero.
 */
import type { Subject, WorkLogEntry } from '#contract/farming/labour/labour-records.ts';
import {
  type Advance,
  type AdvanceRecovery,
  isOpenAdvance,
  type MemberSplit,
  outstandingOf,
  type SettlementLine,
  splitShillings,
  type WeeklyRun,
  type WeeklySettlement,
} from '#contract/farming/labour/pay.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { advances, farmWorkers, groupMembers, weeklySettlements, workerGroups, workLog } from './labour-collections.ts';

const daysOf = (run: WeeklyRun) => ({ from: run.periodStartDate, to: run.periodEndDate });
const earnedBy = (entries: WorkLogEntry[]) => sumBy(entries, (entry) => entry.computedAmountTzs);
const quantityOf = (entries: WorkLogEntry[]) => sumBy(entries, (entry) => entry.unitQty);

/** One line for each job and rate. */
function linesOf(entries: WorkLogEntry[]): SettlementLine[] {
  // The rate is part of the key because each entry has its own snapshot of it: 10 units at 500 and
  // 4 at 600 of the same job give two lines, 5,000 and 2,400.
  const alike = Map.groupBy(entries, (entry) => `${entry.pieceRateJobId}|${entry.rateTzsSnapshot}|${entry.unit}`);
  return [...alike.values()].map((same) => ({
    pieceRateJobName: same[0]?.pieceRateJobName,
    unit: same[0]?.unit,
    rateTzs: same[0]?.rateTzsSnapshot,
    unitQty: quantityOf(same),
    amountTzs: earnedBy(same),
  }));
}

/** Oldest first, and never more than was earned. */
function recoveriesFrom(context: TenantContext, subject: Subject, gross: number) {
  // Carried from one advance to the next, so the order of the list decides which is served first.
  // With 10,000 earned and 6,000 and 7,000 outstanding, the first gets 6,000, the second the 4,000
  // left, and later ones 0, which the filter drops.
  let left = gross;
  return advances
    .list(context, subject, { orderBy: 'advanceDate' })
    .filter(isOpenAdvance)
    .map((advance) => {
      const amount = Math.min(left, outstandingOf(advance));
      left = roundMoney(left - amount);
      return { advance, amount };
    })
    .filter(({ amount }) => amount > 0);
}

/** Quantities and days are those of the members' own entries. Where nobody has any, the shares are equal. */
function splitsOf(context: TenantContext, run: WeeklyRun, groupId: string, gross: number, net: number): MemberSplit[] {
  const { paymentSplitRule } = workerGroups.get(context, groupId);
  const members = groupMembers.list(context, { groupId });
  const measured = members.map(({ workerId, shareWeight }) => {
    // Settled entries count as well, since a member's own work may have been paid in an earlier
    // run.
    const own = workLog.list(context, { workerId, workDate: daysOf(run), status: { in: ['approved', 'settled'] } });
    const days = new Set(own.map(({ workDate }) => workDate)).size;
    return { equal: 1, custom: shareWeight, by_qty: quantityOf(own), by_days: days }[paymentSplitRule];
  });
  // One member with a weight is enough to keep the measured weights, and a member at 0 then stays
  // at 0.
  const weights = measured.some(Boolean) ? measured : members.map(() => 1);
  const [amounts, nets] = [splitShillings(gross, weights), splitShillings(net, weights)];
  return members.map(({ workerId }, index) => ({
    workerId,
    workerName: farmWorkers.find(context, workerId)?.fullName,
    shareWeight: weights[index],
    amountTzs: amounts[index],
    netTzs: nets[index],
  }));
}

function planFor(context: TenantContext, run: WeeklyRun, id: string, entries: WorkLogEntry[]) {
  const isGroup = run.type === 'group';
  const subject = isGroup ? { groupId: id } : { workerId: id };
  const name = isGroup ? workerGroups.find(context, id)?.groupName : farmWorkers.find(context, id)?.fullName;
  const gross = earnedBy(entries);
  const recoveries = recoveriesFrom(context, subject, gross);
  const recovered = roundMoney(sumBy(recoveries, ({ amount }) => amount));
  const net = roundMoney(gross - recovered);
  const draft = {
    ...subject,
    settlementType: run.type,
    subjectName: name ?? entries[0]?.workerName,
    periodStartDate: run.periodStartDate,
    periodEndDate: run.periodEndDate,
    status: 'draft',
    grossEarningsTzs: gross,
    advancesRecoveredTzs: recovered,
    netPayableTzs: net,
    breakdownJson: { lines: linesOf(entries), ...(isGroup && { splits: splitsOf(context, run, id, gross, net) }) },
  };
  return { draft, entries, recoveries };
}

/** What a run would settle. It stores nothing. */
export function planRun(context: TenantContext, run: WeeklyRun) {
  if (run.periodEndDate < run.periodStartDate)
    refuse(400, 'invalid_period', ['The period ends before it starts.', 'Kipindi kinaisha kabla hakijaanza.']);
  // An empty selection means everyone with approved entries in the period.
  const chosen = new Set(run.type === 'group' ? run.groupIds : run.workerIds);
  const approved = workLog.list(context, { status: 'approved', workDate: daysOf(run) });
  // Entries without the id asked for fall under one undefined key, which the check on id leaves
  // out.
  return [...Map.groupBy(approved, (entry) => (run.type === 'group' ? entry.groupId : entry.workerId))].flatMap(
    ([id, entries]) => (id && (chosen.size === 0 || chosen.has(id)) ? planFor(context, run, id, entries) : []),
  );
}

export function settleRun(context: TenantContext, run: WeeklyRun): WeeklySettlement[] {
  // All drafts are worked out before the first write, so they start from the same state.
  return planRun(context, run).map(({ draft, entries, recoveries }) => {
    // Inserted before the entries are marked, because they need its id.
    const settlement = weeklySettlements.insert(context, {
      ...draft,
      settlementNumber: nextNumber(context, 'WS-'),
      recoveries: recoveries.map(({ advance, amount }) => ({ advanceId: advance.advanceId, amount })),
    });
    for (const { logId } of entries) {
      workLog.update(context, logId, { status: 'settled', settlementId: settlement.settlementId });
    }
    for (const { advance, amount } of recoveries) changeRecovered(context, advance, amount);
    return settlement;
  });
}

/**
 * The amount is negative when a settlement is cancelled. On an advance of 50,000 with 20,000
 * recovered, adding 30,000 makes it 'recovered'; taking that off again gives
 * 'partially_recovered', and at 0 it is 'outstanding'. The sum starts from the record passed in,
 * so that has to be up to date.
 */
function changeRecovered(context: TenantContext, advance: Advance, amount: number): void {
  const recoveredAmountTzs = roundMoney((advance.recoveredAmountTzs ?? 0) + amount);
  const begun = recoveredAmountTzs > 0 ? 'partially_recovered' : 'outstanding';
  const status = recoveredAmountTzs < advance.amountTzs ? begun : 'recovered';
  advances.update(context, advance.advanceId, { recoveredAmountTzs, status });
}

/** Older settlements hold only the sum, which is given back to the advances that were recovered last. */
function recoveriesOf(context: TenantContext, settlement: WeeklySettlement & { recoveries?: AdvanceRecovery[] }) {
  if (settlement.recoveries) return settlement.recoveries;
  const { workerId, groupId, advancesRecoveredTzs = 0 } = settlement;
  let left = advancesRecoveredTzs;
  // Newest first, the reverse of recoveriesFrom. If 8,000 is to go back and the newest advance has
  // 5,000 recovered, it gives up 5,000 and the next one, if it has as much, 3,000.
  return advances
    .list(context, workerId ? { workerId } : { groupId }, { orderBy: 'advanceDate', descending: true })
    .map(({ advanceId, recoveredAmountTzs = 0 }) => {
      const amount = Math.min(left, recoveredAmountTzs);
      left = roundMoney(left - amount);
      return { advanceId, amount };
    });
}

/** Frees the entries for another run, and the advances that were deducted. */
export function cancelSettlement(context: TenantContext, settlement: WeeklySettlement): WeeklySettlement {
  const { settlementId } = settlement;
  // planRun picks entries by the status 'approved', so that is the one they return to.
  for (const { logId } of workLog.list(context, { settlementId })) {
    workLog.update(context, logId, { status: 'approved', settlementId: undefined });
  }
  for (const { advanceId, amount } of recoveriesOf(context, settlement)) {
    // Read afresh, since later runs may have changed the recovered sum.
    changeRecovered(context, advances.get(context, advanceId), -amount);
  }
  return weeklySettlements.update(context, settlementId, { status: 'cancelled' });
}

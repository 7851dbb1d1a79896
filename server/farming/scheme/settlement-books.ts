import { methodNamed } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { calendarDay } from '#contract/calendar-day.ts';
import { now } from '#contract/clock.ts';
import { type Details, type InputIssue, isRecoverable, recoveryTypeOf } from '#contract/farming/scheme.ts';
import { deductedFor, deductionsOf } from '#contract/farming/settling.ts';
import { inItemUnit } from '#contract/inventory/counted-units.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import { cashAccountFor } from '#server/accounting/documents/document-postings.ts';
import { credit, debit, heldByBranch, moveBetweenBranches, postEntry } from '#server/ledger/posting.ts';
import { firstOpenDay } from '#server/ledger/transaction-lock.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { items } from '#server/stock/items.ts';
import { adjustReceiptCost, receiveStock, takeBackReceipt } from '#server/stock/move-stock.ts';
import { momentOf } from '#server/stock/record-movement.ts';
import { movements } from '#server/stock/stock-records.ts';
import {
  contracts,
  farmers,
  inputIssues,
  type IntakeRecord,
  intakes,
  type SettlementRecord,
  settlements,
} from './scheme-records.ts';

/** Holds what is owed for graded harvests, from grading until payment. */
const OWED = ACCOUNT.goodsReceivedNotInvoiced;

/** Of what left the stock for a farmer. */
export const INPUT_SOURCE = 'farming_input';

const sourceOf = ({ id }: SettlementRecord) => ({ type: 'farming_settlement', id });

function post(
  context: TenantContext,
  settlement: SettlementRecord,
  what: string,
  [to, from]: [string, string],
  amount: number,
  date?: string,
) {
  const posting = {
    date,
    narration: `${settlement.id} ${settlement.farmerName}: ${what}`,
    source: sourceOf(settlement),
  };
  const minorUnits = toMinorUnits(amount);
  const lines = [debit(to, minorUnits), credit(from, minorUnits)];
  postEntry(context, { ...posting, branchId: settlement.branchId, lines });
  return posting;
}

/**
 * What is to be recovered is an advance to the farmer; anything else is a cost of the scheme. So is what was issued before
 * the Swahili words were understood, and its recovery gives that cost back.
 */
export const accountOf = (input: InputIssue) =>
  isRecoverable(input) && /recover/i.test(recoveryTypeOf(input)) ? ACCOUNT.supplierAdvances : ACCOUNT.projectMaterials;

/** With what the contract's price makes of the harvest. */
export function withWorth(context: TenantContext, settlement: SettlementRecord) {
  const { contractId, acceptedWeight = 0, ...intake } = intakes.get(context, settlement.intakeId);
  const price = intake.pricePerUnit ?? contracts.find(context, contractId)?.pricePerUnit ?? 0;
  const worth = roundMoney(acceptedWeight * price);
  return { ...settlement, worth };
}

export const dayOf = ({ details, createdAt }: { details: Details; createdAt?: string }) =>
  details.Date || calendarDay(createdAt ?? now());

export const gradedOn = (context: TenantContext, { intakeId, createdAt }: SettlementRecord) =>
  dayOf({ ...intakes.get(context, intakeId), createdAt });

/** Whatever corrects a harvest later counts on the day of its grading, or on the first that is open since. */
const harvestDay = (context: TenantContext, settlement: SettlementRecord) =>
  firstOpenDay(context, gradedOn(context, settlement));

function setRecoveries(
  context: TenantContext,
  settlement: SettlementRecord,
  recoveries: SettlementRecord['recoveries'],
): SettlementRecord {
  const harvested = harvestDay(context, settlement);
  for (const id of new Set([...settlement.recoveries, ...recoveries].map(({ inputId }) => inputId))) {
    const change = roundMoney(deductedFor([{ recoveries }], id) - deductedFor([settlement], id));
    if (change === 0) continue;
    const input = inputIssues.get(context, id);
    inputIssues.update(context, id, { recovered: roundMoney(input.recovered + change) });
    const issued = firstOpenDay(context, dayOf(input));
    const what = inBoth(
      change > 0 ? ['inputs recovered', 'pembejeo zilizokatwa'] : ['recovery undone', 'makato ya pembejeo yamefutwa'],
    );
    const day = issued > harvested ? issued : harvested;
    const accountCode = accountOf(input);
    const posting = post(context, settlement, what, [OWED, accountCode], change, day);
    const from = movements.findBy(context, { referenceType: INPUT_SOURCE, referenceId: id })?.branchId;
    const to = settlement.branchId;
    if (!from || !to) continue;
    // What is undone goes back as far as it had moved, which no recovery of former days did.
    const moved = heldByBranch(context, [settlement.id], accountCode).find(({ branchId }) => branchId === from);
    const minorUnits = Math.max(toMinorUnits(change), moved?.minorUnits ?? 0);
    moveBetweenBranches(context, posting, { accountCode, minorUnits, from, to });
  }
  const recoveredAmount = roundMoney(sumBy(recoveries, ({ amount }) => amount));
  const netPayable = roundMoney(settlement.grossAmount - recoveredAmount);
  return settlements.update(context, settlement.id, { recoveries, recoveredAmount, netPayable });
}

/** Whatever became known of a farmer's inputs and harvests changes the settlements that still wait for their review. */
export function deductInputs(context: TenantContext, farmerId: string): void {
  const waiting = settlements
    .list(context, { farmerId, status: 'pending_review' })
    .map((settlement) => withWorth(context, settlement))
    .toSorted((one, other) => gradedOn(context, one).localeCompare(gradedOn(context, other)));
  const inputs = inputIssues
    .list(context, { farmerId })
    .filter(isRecoverable)
    .toSorted((one, other) => dayOf(one).localeCompare(dayOf(other)))
    .map(({ id, cost, recovered }) => ({
      inputId: id,
      open: roundMoney(cost - recovered + deductedFor(waiting, id)),
    }));
  for (const [settlement, recoveries] of deductionsOf(waiting, inputs)) setRecoveries(context, settlement, recoveries);
}

/** A harvest that names no item, or one whose stock is not weighed, is not stocked, and is a cost at once. */
function receiveHarvest(
  context: MemberContext,
  intake: IntakeRecord,
  settlement: SettlementRecord,
  weight: number,
  day: string | undefined,
) {
  const item = items.find(context, intake.itemId);
  const quantity = item && inItemUnit(item.unitOfMeasure, weight, 'kg');
  if (!item || !quantity)
    return post(
      context,
      settlement,
      inBoth(['harvest bought', 'mavuno yaliyonunuliwa']),
      [ACCOUNT.costOfSales, OWED],
      settlement.grossAmount,
      day,
    );
  const { id: movementId } = receiveStock(context, {
    itemId: item.itemId,
    quantity,
    occurredAt: day,
    bookCost: settlement.grossAmount / quantity,
    movementType: 'purchase_receipt',
    narration: inBoth([`${intake.id} from ${intake.farmerName}`, `${intake.id} kutoka ${intake.farmerName}`]),
    source: sourceOf(settlement),
  });
  intakes.update(context, intake.id, { movementId });
}

/** On the day that the harvest was graded; today when none is given. */
export function openSettlement(context: MemberContext, intake: IntakeRecord, weight: number, day?: string): void {
  const { farmerId, farmerName } = intake;
  const grossAmount = roundMoney(weight * (contracts.find(context, intake.contractId)?.pricePerUnit ?? 0));
  const settlement = settlements.insert(context, {
    id: nextNumber(context, 'SET-'),
    branchId: context.homeBranchId,
    farmerId,
    farmerName,
    intakeId: intake.id,
    status: 'pending_review',
    grossAmount,
    recoveries: [],
    recoveredAmount: 0,
    netPayable: grossAmount,
    details: {},
  });
  receiveHarvest(context, intake, settlement, weight, day);
  deductInputs(context, farmerId);
}

/** Paying more or less changes what the harvest cost. */
export function restateNet(context: MemberContext, settlement: SettlementRecord, netPayable: number): SettlementRecord {
  const difference = roundMoney(netPayable - settlement.netPayable);
  if (difference === 0) return settlement;
  const received = movements.find(context, intakes.get(context, settlement.intakeId).movementId);
  if (received) {
    const narration = inBoth([`${settlement.id} adjusted`, `${settlement.id} imerekebishwa`]);
    adjustReceiptCost(context, received.id, difference, { narration, source: sourceOf(settlement) });
  } else {
    const what = inBoth(['adjusted', 'imerekebishwa']);
    post(context, settlement, what, [ACCOUNT.costOfSales, OWED], difference, harvestDay(context, settlement));
  }
  return settlements.update(context, settlement.id, {
    grossAmount: roundMoney(settlement.grossAmount + difference),
    netPayable: roundMoney(netPayable),
  });
}

/** What a harvest without a price is worth, as its reviewer says. The farmer's inputs come off it. */
export function valueHarvest(context: MemberContext, settlement: SettlementRecord, worth: number): void {
  restateNet(context, settlement, roundMoney(worth - settlement.recoveredAmount));
  deductInputs(context, settlement.farmerId);
}

/** Sent back for its review, a harvest follows the contract's price again, unless its amount was changed by hand. */
export function followPrice(context: MemberContext, settlement: SettlementRecord): void {
  const { id, pricePerUnit, acceptedWeight = 0 } = intakes.get(context, settlement.intakeId);
  if (pricePerUnit === undefined) return;
  intakes.update(context, id, { pricePerUnit: undefined });
  if (settlement.grossAmount === roundMoney(acceptedWeight * pricePerUnit))
    valueHarvest(context, settlement, withWorth(context, settlement).worth);
}

/** Nothing is owed any more, the inputs are again to be recovered, and the harvest never came. */
export function cancelSettlement(context: MemberContext, settlement: SettlementRecord): void {
  const { grossAmount, intakeId } = settlement;
  const unrecovered = setRecoveries(context, settlement, []);
  const received = movements.find(context, intakes.get(context, intakeId).movementId);
  if (received) {
    const narration = inBoth([`${settlement.id} voided`, `${settlement.id} imebatilishwa`]);
    const { id, quantity, bookValue } = received;
    const day = harvestDay(context, settlement);
    // Never before the harvest came in.
    const occurredAt = calendarDay(received.occurredAt) === day ? received.occurredAt : day;
    const source = sourceOf(settlement);
    const adjusted = roundMoney(grossAmount - bookValue);
    if (adjusted !== 0) adjustReceiptCost(context, id, -adjusted, { narration, source });
    takeBackReceipt(context, id, { quantity, narration, source, occurredAt });
    settlements.update(context, settlement.id, { grossAmount: 0, netPayable: 0 });
  } else restateNet(context, unrecovered, 0);
  intakes.update(context, intakeId, { status: 'void' });
}

const payingAccount = (context: MemberContext, { farmerId }: SettlementRecord) =>
  cashAccountFor(methodNamed(farmers.get(context, farmerId).paymentMethod));

export function payFarmer(context: MemberContext, settlement: SettlementRecord, day?: string): void {
  const paidFrom = payingAccount(context, settlement);
  post(context, settlement, inBoth(['paid', 'imelipwa']), [OWED, paidFrom], settlement.netPayable, day);
  settlements.update(context, settlement.id, { paidFrom, paidAt: day ? momentOf(day) : now().toISOString() });
}

/** The farmer gives the money back, to the account that it came from. */
export function takeBackPayment(context: MemberContext, settlement: SettlementRecord, day?: string): void {
  const { paidFrom = payingAccount(context, settlement) } = settlement;
  const what = inBoth(['payment returned', 'malipo yamerudishwa']);
  post(context, settlement, what, [paidFrom, OWED], settlement.netPayable, day);
  settlements.update(context, settlement.id, { paidFrom: undefined, paidAt: undefined });
}

import { sourceAccountCode } from '#contract/accounting/payment-source.ts';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { isRecoverable } from '#contract/farming/scheme.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { roundMoney, sumBy, toMinorUnits } from '#contract/money.ts';
import { credit, debit, postEntry } from '#server/ledger/posting.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { adjustReceiptCost, receiveStock, takeBackReceipt } from '#server/stock/move-stock.ts';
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

const sourceOf = ({ id }: SettlementRecord) => ({ type: 'farming_settlement', id });

function post(
  context: MemberContext,
  settlement: SettlementRecord,
  what: string,
  [to, from]: [string, string],
  amount: number,
) {
  postEntry(context, {
    narration: `${settlement.id} ${settlement.farmerName}: ${what}`,
    source: sourceOf(settlement),
    branchId: settlement.branchId,
    lines: [debit(to, toMinorUnits(amount)), credit(from, toMinorUnits(amount))],
  });
}

function changeRecovered(context: MemberContext, inputId: string, amount: number): void {
  inputIssues.update(context, inputId, { recovered: roundMoney(inputIssues.get(context, inputId).recovered + amount) });
}

/** Oldest first, as far as the harvest's worth reaches. The rest waits for the next settlement. */
function recoverInputs(context: MemberContext, farmerId: string, worth: number): SettlementRecord['recoveries'] {
  let left = worth;
  return inputIssues
    .list(context, { farmerId })
    .filter(isRecoverable)
    .flatMap(({ id, cost, recovered }) => {
      const amount = roundMoney(Math.min(left, cost - recovered));
      if (amount <= 0) return [];
      left -= amount;
      changeRecovered(context, id, amount);
      return [{ inputId: id, amount }];
    });
}

/** A harvest that names no item is not stocked, and is a cost at once. */
function receiveHarvest(context: MemberContext, intake: IntakeRecord, settlement: SettlementRecord, weight: number) {
  if (!intake.itemId)
    return post(
      context,
      settlement,
      inBoth(['harvest bought', 'mavuno yaliyonunuliwa']),
      [ACCOUNT.costOfSales, OWED],
      settlement.grossAmount,
    );
  const { id: movementId } = receiveStock(context, {
    itemId: intake.itemId,
    quantity: weight,
    bookCost: settlement.grossAmount / weight,
    movementType: 'purchase_receipt',
    narration: inBoth([`${intake.id} from ${intake.farmerName}`, `${intake.id} kutoka ${intake.farmerName}`]),
    source: sourceOf(settlement),
  });
  intakes.update(context, intake.id, { movementId });
}

export function openSettlement(context: MemberContext, intake: IntakeRecord, weight: number): void {
  const { farmerId, farmerName } = intake;
  const grossAmount = roundMoney(weight * (contracts.find(context, intake.contractId)?.pricePerUnit ?? 0));
  const recoveries = recoverInputs(context, farmerId, grossAmount);
  const recoveredAmount = roundMoney(sumBy(recoveries, ({ amount }) => amount));
  const settlement = settlements.insert(context, {
    id: nextNumber(context, 'SET-'),
    branchId: context.homeBranchId,
    farmerId,
    farmerName,
    intakeId: intake.id,
    status: 'pending_review',
    grossAmount,
    recoveries,
    recoveredAmount,
    netPayable: roundMoney(grossAmount - recoveredAmount),
    details: {},
  });
  receiveHarvest(context, intake, settlement, weight);
  post(
    context,
    settlement,
    inBoth(['inputs recovered', 'pembejeo zilizokatwa']),
    [OWED, ACCOUNT.supplierAdvances],
    recoveredAmount,
  );
}

/** Paying more or less changes what the harvest cost. */
export function restateNet(context: MemberContext, settlement: SettlementRecord, netPayable: number): SettlementRecord {
  const difference = roundMoney(netPayable - settlement.netPayable);
  if (difference === 0) return settlement;
  const received = movements.find(context, intakes.get(context, settlement.intakeId).movementId);
  if (received) {
    const narration = inBoth([`${settlement.id} adjusted`, `${settlement.id} imerekebishwa`]);
    adjustReceiptCost(context, received.id, difference, { narration, source: sourceOf(settlement) });
  } else post(context, settlement, inBoth(['adjusted', 'imerekebishwa']), [ACCOUNT.costOfSales, OWED], difference);
  return settlements.update(context, settlement.id, {
    grossAmount: roundMoney(settlement.grossAmount + difference),
    netPayable: roundMoney(netPayable),
  });
}

/** Nothing is owed any more, the inputs are again to be recovered, and the harvest never came. */
export function cancelSettlement(context: MemberContext, settlement: SettlementRecord): void {
  for (const { inputId, amount } of settlement.recoveries) changeRecovered(context, inputId, -amount);
  post(
    context,
    settlement,
    inBoth(['recovery undone', 'makato ya pembejeo yamefutwa']),
    [ACCOUNT.supplierAdvances, OWED],
    settlement.recoveredAmount,
  );
  const { grossAmount, intakeId } = settlement;
  const unrecovered = settlements.update(context, settlement.id, {
    recoveries: [],
    recoveredAmount: 0,
    netPayable: grossAmount,
  });
  const received = movements.find(context, intakes.get(context, intakeId).movementId);
  if (received) {
    const narration = inBoth([`${settlement.id} voided`, `${settlement.id} imebatilishwa`]);
    const { id, quantity, bookValue } = received;
    const source = sourceOf(settlement);
    const adjusted = roundMoney(grossAmount - bookValue);
    if (adjusted !== 0) adjustReceiptCost(context, id, -adjusted, { narration, source });
    takeBackReceipt(context, id, { quantity, narration, source });
    settlements.update(context, settlement.id, { grossAmount: 0, netPayable: 0 });
  } else restateNet(context, unrecovered, 0);
  intakes.update(context, intakeId, { status: 'void' });
}

const payingAccount = (context: MemberContext, { farmerId }: SettlementRecord) =>
  sourceAccountCode(farmers.get(context, farmerId).paymentMethod ?? '') ?? ACCOUNT.cash;

export function payFarmer(context: MemberContext, settlement: SettlementRecord): void {
  const paidFrom = payingAccount(context, settlement);
  post(context, settlement, inBoth(['paid', 'imelipwa']), [OWED, paidFrom], settlement.netPayable);
  settlements.update(context, settlement.id, { paidFrom, paidAt: now().toISOString() });
}

/** The farmer gives the money back, to the account that it came from. */
export function takeBackPayment(context: MemberContext, settlement: SettlementRecord): void {
  const { paidFrom = payingAccount(context, settlement) } = settlement;
  const what = inBoth(['payment returned', 'malipo yamerudishwa']);
  post(context, settlement, what, [paidFrom, OWED], settlement.netPayable);
  settlements.update(context, settlement.id, { paidFrom: undefined, paidAt: undefined });
}

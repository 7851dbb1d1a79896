import { isCalledOff } from '#contract/accounting/instalment-rules.ts';
import type {
  ContractPayment,
  ContractStatus,
  PaymentType,
  Position,
  ScheduleLine,
} from '#contract/accounting/instalment-sale.ts';
import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { customers } from '../parties/party-books.ts';
import { decline, receipts, type StoredContract } from './instalment-records.ts';

/** What the rules need of a contract, whether it sells goods or a vehicle. */
export interface Terms extends Pick<
  StoredContract,
  | 'depositAmount'
  | 'processingFee'
  | 'totalPayable'
  | 'schedule'
  | 'lateFeePercent'
  | 'lateFeeGraceDays'
  | 'defaultAfterDays'
> {
  /** Fees carried over from a replaced schedule, less those waived. */
  lateFeeAdjustment?: number;
}

type Paid = Pick<ContractPayment, 'amount' | 'penaltyAmount' | 'paidAt'> & { paymentType?: PaymentType };
type Split = Pick<ContractPayment, 'depositAmount' | 'allocations' | 'paymentType'>;

export type CurrentContract = Omit<StoredContract, 'status'> & { status: ContractStatus; position: Position };

const towardsPrice = ({ amount, penaltyAmount }: Paid) => amount - penaltyAmount;
const dueAtSigning = (contract: Terms) => roundMoney(contract.depositAmount + contract.processingFee);
const unpaid = ({ amount, paidAmount = 0 }: ScheduleLine) => roundMoney(amount - paidAmount);

/** The receipts that count, oldest first. */
export function postedReceipts(context: TenantContext, { contractId }: StoredContract): ContractPayment[] {
  return receipts
    .list(context, { contractId, status: 'posted' })
    .toSorted((first, second) => first.paidAt.localeCompare(second.paidAt));
}

/** Money fills the deposit and the contract fee first, and then the instalments, oldest first. */
function spread(contract: Terms, paid: number) {
  let left = paid;
  function take(wanted: number): number {
    if (left === 0) return 0;
    const taken = Math.min(wanted, left);
    left = roundMoney(left - taken);
    return roundMoney(taken);
  }
  const deposit = take(dueAtSigning(contract));
  return { deposit, schedule: contract.schedule.map((line) => ({ ...line, paidAmount: take(line.amount) })) };
}

/** Where a receipt goes, after the earlier ones. One that clears instalments ahead of their time is a settlement. */
export function splitReceipt(contract: Terms, earlier: readonly Paid[], receipt: Paid): Split {
  const paidBefore = sumBy(earlier, towardsPrice);
  const before = spread(contract, paidBefore);
  const after = spread(contract, paidBefore + towardsPrice(receipt));
  const depositAmount = roundMoney(after.deposit - before.deposit);
  const allocations = after.schedule
    .map(({ installmentNo, paidAmount }, index) => ({
      installmentNo,
      amount: roundMoney(paidAmount - (before.schedule[index]?.paidAmount ?? 0)),
    }))
    .filter(({ amount }) => amount > 0);

  function paymentType(): PaymentType {
    if (allocations.length === 0) return depositAmount > 0 ? 'deposit' : 'penalty';
    const cleared = after.schedule.every((line) => unpaid(line) === 0);
    const toCome = after.schedule.filter((line) => line.dueDate > receipt.paidAt);
    return cleared && toCome.length > 1 ? 'settlement' : 'installment';
  }
  return { depositAmount, allocations, paymentType: paymentType() };
}

/** 5% on an instalment of 190,000, of which 90,000 came in within the grace days, is a fee of 5,000. */
export function lateFeesCharged(contract: Terms, paid: readonly Paid[], day: string): number {
  if (!contract.lateFeePercent) return 0;
  let dueSoFar = dueAtSigning(contract);
  const stillFree = addDays(day, -contract.lateFeeGraceDays);
  return sumBy(contract.schedule, ({ dueDate, amount }) => {
    dueSoFar += amount;
    if (dueDate >= stillFree) return 0;
    const lastFreeDay = addDays(dueDate, contract.lateFeeGraceDays);
    const inTime = paid.filter(({ paidAt }) => paidAt <= lastFreeDay);
    const short = Math.min(Math.max(dueSoFar - sumBy(inTime, towardsPrice), 0), amount);
    return Math.round((short * contract.lateFeePercent) / 100);
  });
}

interface KnownReceipt extends Paid {
  paymentId: string;
  allocations?: ContractPayment['allocations'] | undefined;
}

/**
 * The late fees that change with the receipts before them. One that was never due, as a receipt shows that is typed late,
 * goes towards the price; and one that is due after all, since an earlier receipt was reversed, is taken first.
 */
export function changedFees(
  contract: Terms,
  before: readonly KnownReceipt[],
  after: readonly KnownReceipt[],
): Map<string, number> {
  const owedAt = (place: number, { paidAt }: Paid, paid: readonly Paid[]) =>
    lateFeesCharged(contract, paid, paidAt) - sumBy(paid.slice(0, place), (receipt) => receipt.penaltyAmount);
  const paid = [...after];
  const changes = new Map<string, number>();
  for (const [place, receipt] of after.entries()) {
    const { paymentId, penaltyAmount, allocations = [] } = receipt;
    const placeBefore = before.findIndex((other) => other.paymentId === paymentId);
    if (placeBefore < 0) continue;
    const [was, is] = [owedAt(placeBefore, receipt, before), owedAt(place, receipt, paid)];
    // One that took less than was owed had no more, or the rest was waived.
    const wanted = penaltyAmount >= was ? penaltyAmount + is - was : Math.min(penaltyAmount, is);
    const most = penaltyAmount + sumBy(allocations, ({ amount }) => amount);
    const fee = roundMoney(Math.min(Math.max(wanted, 0), most));
    if (fee === penaltyAmount) continue;
    changes.set(paymentId, fee);
    paid[place] = { ...receipt, penaltyAmount: fee };
  }
  return changes;
}

function lateFeesOwed(contract: Terms, paid: readonly Paid[], day: string): number {
  const charged = lateFeesCharged(contract, paid, day) + (contract.lateFeeAdjustment ?? 0);
  const owed = charged - sumBy(paid, (receipt) => receipt.penaltyAmount);
  return Math.max(roundMoney(owed), 0);
}

export function statusOf(
  contract: Terms,
  position: Position,
  last: Paid | undefined,
): Exclude<ContractStatus, 'returned' | 'cancelled'> {
  if (position.balance + position.penaltyOutstanding === 0) {
    return last?.paymentType === 'settlement' ? 'settled' : 'completed';
  }
  if (contract.defaultAfterDays > 0 && position.daysPastDue >= contract.defaultAfterDays) return 'defaulted';
  if (position.arrearsAmount > 0) return 'in_arrears';
  return position.depositOutstanding ? 'draft' : 'active';
}

/** Today's position, and the schedule with what each line has been paid. Nothing is owed on a contract that was called off. */
export function standingOf(contract: Terms, paid: readonly Paid[], calledOff: boolean) {
  const day = today();
  const totalPaid = roundMoney(sumBy(paid, towardsPrice));
  const progress = { totalPaid, progressPercent: Math.floor((totalPaid * 100) / contract.totalPayable) };
  const { deposit, schedule } = spread(contract, totalPaid);
  if (calledOff) {
    const nothingOwed = { balance: 0, arrearsAmount: 0, daysPastDue: 0, nextDueAmount: 0, penaltyOutstanding: 0 };
    const position: Position = { ...progress, ...nothingOwed };
    return { schedule, position };
  }

  const open = schedule.filter((line) => unpaid(line) > 0);
  const late = open.filter((line) => line.dueDate < day);
  const next = open.find((line) => line.dueDate >= day);
  const depositOutstanding = roundMoney(dueAtSigning(contract) - deposit);
  const position: Position = {
    ...progress,
    balance: roundMoney(contract.totalPayable - totalPaid),
    depositOutstanding,
    // An unpaid deposit counts as late once the first instalment is.
    arrearsAmount: late[0] ? roundMoney(depositOutstanding + sumBy(late, unpaid)) : 0,
    daysPastDue: late[0] ? daysBetween(late[0].dueDate, day) : 0,
    nextDueDate: next?.dueDate,
    nextDueAmount: next ? unpaid(next) : 0,
    penaltyOutstanding: lateFeesOwed(contract, paid, day),
  };
  return { schedule, position };
}

/** A contract falls into arrears without being written to, so its position is worked out for every reader. */
export function withPosition(context: TenantContext, contract: StoredContract): CurrentContract {
  const paid = postedReceipts(context, contract);
  // A number that was corrected in the customer book is the one to call and to write to.
  const customerPhone = customers.find(context, contract.customerId)?.phone || contract.customerPhone;
  const current = { ...contract, customerPhone, ...standingOf(contract, paid, isCalledOff(contract)) };
  return isCalledOff(contract) ? current : { ...current, status: statusOf(contract, current.position, paid.at(-1)) };
}

/** The late fees' share of a receipt: the money goes to the deposit, then to late fees, then to the instalments. */
export function lateFeeShare(contract: Terms, paid: readonly Paid[], amount: number, paidAt: string): number {
  const earlier = paid.filter((receipt) => receipt.paidAt <= paidAt);
  const { balance } = standingOf(contract, paid, false).position;
  const { depositOutstanding = 0 } = standingOf(contract, earlier, false).position;
  const lateFees = lateFeesOwed(contract, earlier, paidAt);
  if (amount > roundMoney(balance + lateFees)) decline('amount_exceeds_balance');
  return roundMoney(Math.min(lateFees, Math.max(amount - depositOutstanding, 0)));
}

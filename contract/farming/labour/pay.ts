/*
 * Holds the shapes and the sums for paying farm labour: advances, weekly runs with their
 * settlements, and grouped expenses. Schemas check what is sent, and the record types add the ids,
 * numbers and status that come back. The functions are pure and work out what is still owed on an
 * advance, how a total is shared by weight and what one expense line costs.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { day, optionalLongText, optionalText, positiveAmount, requiredName, unitAmount } from '../../field-shapes.ts';
import { roundMoney, sumBy, toAmount } from '../../money.ts';
import { type Subject, subjectFields } from './labour-records.ts';

/**
 * Spreads in the same subject fields as a work-log entry, so an advance names its worker or group
 * in the same way.
 */
export const advanceInput = v.object({
  ...subjectFields,
  amountTzs: positiveAmount,
  advanceDate: day,
  purpose: requiredName(),
  paymentMethod: optionalText,
  reference: optionalText,
  notes: optionalLongText,
});

export interface Advance extends v.InferOutput<typeof advanceInput> {
  advanceId: string;
  recoveredAmountTzs?: number;
  /** `outstanding`, `partially_recovered`, `recovered` or `cancelled`. */
  status?: string;
}

/**
 * Cancelled comes first, because nothing is owed on such an advance whatever its figures say.
 * 50,000 with 20,000 recovered leaves 30,000, and the same advance cancelled leaves 0.
 */
export const outstandingOf = ({ amountTzs, recoveredAmountTzs, status }: Advance) =>
  status === 'cancelled' ? 0 : roundMoney(toAmount(amountTzs) - toAmount(recoveredAmountTzs));

/**
 * Goes by the status alone and not by the amounts. An advance without a status does not count as
 * open.
 */
export const isOpenAdvance = ({ status }: Advance) => status === 'outstanding' || status === 'partially_recovered';

/**
 * Both lists may be missing, so a run for all workers needs just the two dates and the type
 * `worker`.
 */
export const runInput = v.object({
  periodStartDate: day,
  periodEndDate: day,
  type: v.picklist(['worker', 'group']),
  /** The list that goes with the type. Empty stands for everybody. */
  workerIds: v.optional(v.array(v.string())),
  groupIds: v.optional(v.array(v.string())),
});

export type WeeklyRun = v.InferOutput<typeof runInput>;

export interface SettlementLine {
  pieceRateJobName?: string;
  unitQty?: number;
  unit?: string;
  rateTzs?: number;
  amountTzs?: number;
}

export interface MemberSplit {
  workerId?: string;
  workerName?: string;
  shareWeight?: number;
  amountTzs?: number;
  netTzs?: number;
}

export interface WeeklySettlement extends Subject {
  settlementId: string;
  settlementNumber?: string;
  settlementType?: string;
  subjectName?: string;
  periodStartDate: string;
  periodEndDate: string;
  /** `draft`, `approved`, `paid` or `cancelled`. */
  status?: string;
  grossEarningsTzs?: number;
  advancesRecoveredTzs?: number;
  netPayableTzs?: number;
  accountingInvoiceId?: string;
  /**
   * Already an object despite its name, so there is nothing to parse. Either list may be missing.
   */
  breakdownJson?: { lines?: SettlementLine[]; splits?: MemberSplit[] };
}

/** What a settlement took off one advance. */
export interface AdvanceRecovery {
  advanceId: string;
  amount: number;
}

/** Whole shillings that add up: 100,000 in three is 33,334, 33,333 and 33,333. The largest remainders get the odd ones. */
export function splitShillings(total: number, weights: readonly number[]): number[] {
  // The weights may have any positive sum, since each is measured against it. A sum of 0 would
  // turn every share into NaN.
  const whole = sumBy(weights, (weight) => weight);
  const exact = weights.map((weight) => (total * weight) / whole);
  // The shillings left over once each share is rounded down: 100,000 less three times 33,333 is 1.
  // Rounding removes floating-point dust. The parts add up to the total only if the total is
  // whole.
  const odd = Math.round(total - sumBy(exact, Math.floor));
  // The index travels along, so sorting does not lose whose remainder it is. The sort is stable,
  // so among equal remainders the earlier share comes first.
  const byRemainder = exact
    .map((share, index) => ({ index, rest: share % 1 }))
    .sort((one, other) => other.rest - one.rest);
  // One extra shilling each is enough, because remainders below 1 add up to less than the number
  // of shares.
  const favoured = new Set(byRemainder.slice(0, odd).map(({ index }) => index));
  // Maps the unsorted shares, so the result keeps the order of the weights. For 101 with weights
  // 2, 1 and 1 the shares are 50.5, 25.25 and 25.25, which become 51, 25 and 25.
  return exact.map((share, index) => Math.floor(share) + Number(favoured.has(index)));
}

const itemInput = v.object({
  itemName: requiredName(),
  quantity: unitAmount,
  unit: optionalText,
  unitPriceTzs: unitAmount,
  sortOrder: v.number(),
});

export type ExpenseItem = v.InferOutput<typeof itemInput>;

/**
 * No total is sent; `totalAmountTzs` belongs only to the record that comes back.
 */
export const expenseGroupInput = v.object({
  subject: requiredName(inBoth(['Subject is required', 'Mada inahitajika'])),
  vendorName: optionalText,
  expenseDate: day,
  category: requiredName(),
  projectId: optionalText,
  items: v.pipe(v.array(itemInput), v.nonEmpty(inBoth(['Add at least one item.', 'Ongeza angalau bidhaa moja.']))),
});

/**
 * `items` is taken out and declared again, because an interface cannot make an inherited required
 * field optional.
 */
export interface ExpenseGroup extends Omit<v.InferOutput<typeof expenseGroupInput>, 'items'> {
  expenseGroupId: string;
  expenseGroupNumber?: string;
  totalAmountTzs?: number;
  /** `draft`, `posted` or `paid`. */
  status?: string;
  accountingInvoiceId?: string;
  items?: ExpenseItem[];
}

/**
 * Needs only the two figures, so a line can be priced before it is a complete item. 2.5 at 1,200
 * is 3,000.
 */
export const lineTotal = ({ quantity, unitPriceTzs }: Pick<ExpenseItem, 'quantity' | 'unitPriceTzs'>) =>
  roundMoney(quantity * unitPriceTzs);

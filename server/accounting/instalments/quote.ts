/*
 * Turns the terms of a sale on credit into a price and a dated schedule, or declines them. The
 * number of instalments is settled first, because the contract price may be worked out from it,
 * and the deposit then comes off that price to leave the amount to spread. Due dates are worked
 * out apart from the amounts, and the two are joined by position at the end. A contract goes the
 * same way once its items are added up to a cash price. Nothing is stored here.
 */
import { cashTotal, minimumDeposit } from '#contract/accounting/instalment-rules.ts';
import type { ContractInput, Frequency, PlanInput, Quote } from '#contract/accounting/instalment-sale.ts';
import { addDays, addMonths, today, weekday } from '#contract/calendar-day.ts';
import { BASE_CURRENCY, roundMoney } from '#contract/money.ts';
import { decline } from './instalment-records.ts';

const MOST_INSTALMENTS = 1000;
const SUNDAY = 0;
/**
 * A frequency in neither table, such as `custom_days`, takes its step from `intervalDays`.
 */
const MONTHS_APART: Partial<Record<Frequency, number>> = { monthly: 1, quarterly: 3 };
const DAYS_APART: Partial<Record<Frequency, number>> = { daily: 1, weekly: 7, biweekly: 14 };

type PlanRules = Pick<PlanInput, 'minimumDepositPercent' | 'graceDays' | 'skipSundays'>;

/** What a schedule is made from, whatever is sold. */
export type SaleTerms = Pick<
  ContractInput,
  | 'frequency'
  | 'intervalDays'
  | 'installmentCount'
  | 'pricingMethod'
  | 'markupPercent'
  | 'installmentAmount'
  | 'skipSundays'
  | 'contractPrice'
  | 'depositAmount'
  | 'processingFee'
  | 'allowLowDeposit'
  | 'agreementDate'
  | 'firstDueDate'
>;

/** Checks the terms that plans and contracts share, and answers the number of instalments. */
export function requireTerms(terms: Pick<SaleTerms, 'frequency' | 'intervalDays' | 'installmentCount'>): number {
  const { installmentCount: count = 0 } = terms;
  // A missing count has become 0 by now and is declined here, as are 2.5 and 1,001. The upper
  // limit also bounds the array that `dueDates` builds.
  if (!Number.isInteger(count) || count < 1 || count > MOST_INSTALMENTS) decline('installment_count_invalid');
  if (terms.frequency === 'custom_days' && !terms.intervalDays) decline('interval_days_required');
  return count;
}

/** Each date is counted from the start, so that 31 January is followed by 28 February and then 31 March. */
function dueDates(input: SaleTerms, count: number, rules: PlanRules): string[] {
  const { frequency, intervalDays = 0, firstDueDate, skipSundays = rules.skipSundays } = input;
  const agreed = input.agreementDate || today();
  if (firstDueDate && firstDueDate < agreed) decline('first_due_before_agreement');
  const start = firstDueDate || addDays(agreed, rules.graceDays ?? 0);
  const months = MONTHS_APART[frequency];
  const days = DAYS_APART[frequency] ?? intervalDays;

  let previous = '';
  return Array.from({ length: count }, (_, index) => {
    // A given first due date is itself the first instalment, so counting starts at 0. Without one,
    // the first falls a whole period after the grace days: agreed on 1 March with 5 grace days, a
    // monthly plan starts from 6 March and is first due on 6 April.
    const periods = firstDueDate ? index : index + 1;
    const planned = months ? addMonths(start, months * periods) : addDays(start, days * periods);
    // A skipped Sunday pushes daily instalments along, rather than making two fall on the Monday.
    const free = planned > previous ? planned : addDays(previous, 1);
    // `previous` keeps the day after any shift, so the dates strictly rise. Daily instalments from
    // a Saturday with Sundays skipped fall on Saturday, Monday and Tuesday.
    previous = skipSundays && weekday(free) === SUNDAY ? addDays(free, 1) : free;
    return previous;
  });
}

function contractPriceOf(input: SaleTerms, cashPrice: number, count: number): number {
  if (input.pricingMethod === 'fixed_price') return input.contractPrice || cashPrice;
  if (input.pricingMethod === 'markup') {
    // The markup is rounded to a whole number before it is added: 10 percent on 1,005 is 100.5,
    // which becomes 101 and a price of 1,106.
    return roundMoney(cashPrice + Math.round((cashPrice * (input.markupPercent ?? 0)) / 100));
  }
  if (!input.installmentAmount) decline('installment_amount_required');
  // An agreed price wins. Otherwise the price is what the buyer will pay: a deposit of 200,000 and
  // ten instalments of 100,000 make 1,200,000.
  return input.contractPrice || roundMoney((input.depositAmount ?? 0) + input.installmentAmount * count);
}

/** An agreed price and instalment tell the number: 2,400,000 to pay off at 250,000 takes ten, the last of 150,000. */
function countOf(input: SaleTerms): number {
  const { pricingMethod, contractPrice, installmentAmount, depositAmount = 0 } = input;
  // The count worked out here replaces one that was typed in. A deposit equal to the price gives
  // 0, which `requireTerms` declines.
  return pricingMethod === 'fixed_installment' && contractPrice && installmentAmount
    ? requireTerms({ ...input, installmentCount: Math.ceil((contractPrice - depositAmount) / installmentAmount) })
    : requireTerms(input);
}

/** Instalments are whole shillings and the last takes the remainder: 1,000 in three is 333, 333 and 334. */
export function quoteSale(input: SaleTerms, cashPrice: number, rules: PlanRules): Quote {
  const { frequency, depositAmount = 0, processingFee = 0 } = input;
  const count = countOf(input);
  const contractPrice = contractPriceOf(input, cashPrice, count);
  if (contractPrice < cashPrice) decline('contract_price_below_cash');
  if (!input.allowLowDeposit && depositAmount < minimumDeposit(cashPrice, rules.minimumDepositPercent ?? 0)) {
    decline('deposit_below_minimum');
  }

  const financed = roundMoney(contractPrice - depositAmount);
  const agreedAmount = input.pricingMethod === 'fixed_installment' ? input.installmentAmount : undefined;
  const installmentAmount = agreedAmount ?? Math.floor(financed / count);
  // This also stops a balance too small to share out: 2 shillings over three instalments rounds
  // down to 0.
  if (installmentAmount <= 0) decline('deposit_covers_price');
  // The amounts add up to `financed` exactly. The last is at least the others when they were
  // rounded down, and at most the others when the buyer agreed the instalment.
  const lastAmount = roundMoney(financed - installmentAmount * (count - 1));
  const dates = dueDates(input, count, rules);

  return {
    currency: BASE_CURRENCY,
    cashPrice,
    contractPrice,
    totalCharge: roundMoney(contractPrice - cashPrice),
    depositAmount,
    processingFee,
    installmentCount: count,
    installmentAmount,
    frequency,
    firstDueDate: dates[0] ?? '',
    lastDueDate: dates.at(-1) ?? '',
    totalPayable: roundMoney(contractPrice + processingFee),
    schedule: dates.map((dueDate, index) => ({
      installmentNo: index + 1,
      dueDate,
      amount: index === count - 1 ? lastAmount : installmentAmount,
    })),
  };
}

export function quoteContract(input: ContractInput, rules: PlanRules): Quote {
  const { items } = input;
  if (items.length === 0) decline('contract_items_required');
  // A unit price of zero counts as missing, so an item cannot be given away within a contract.
  if (items.some((item) => !item.description || !item.unitCashPrice)) decline('item_incomplete');
  return quoteSale(input, cashTotal(items), rules);
}

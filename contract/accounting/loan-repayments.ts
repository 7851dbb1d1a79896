import { inOrder } from '../in-order.ts';
import { roundMoney } from '../money.ts';
import type { Repayment, ScheduleRow } from './loan.ts';

/** An instalment is paid once less than this is left of it: nobody pays the cents of a shilling. */
export const tolerance = (currencyCode: string) => (currencyCode === 'TZS' ? 0.5 : 0);

type Paid = Pick<Repayment, 'amount' | 'periodNumber'>;

interface Parts {
  principal: number;
  interest: number;
  charges: number;
}

interface OpenInstalment extends ScheduleRow {
  left: number;
}

/** By their days, whenever they were typed: the earliest has paid the first of the instalments that they name. */
export function inPaidOrder(repayments: readonly Repayment[]): Repayment[] {
  const oldestFirst = repayments.toSorted((first, second) => inOrder(first.paidOn, second.paidOn));
  const named = oldestFirst
    .flatMap(({ periodNumber }) => periodNumber ?? [])
    .toSorted((first, second) => first - second);
  return oldestFirst.map((repayment) =>
    repayment.periodNumber ? { ...repayment, periodNumber: named.shift() } : repayment,
  );
}

/** Each repayment goes to the instalment that it names, then to the oldest unpaid: charges, interest, principal. */
export function spreadRepayments<One extends Paid>(
  schedule: readonly ScheduleRow[],
  repayments: readonly One[],
  currencyCode: string,
): { applied: (One & Parts)[]; open: OpenInstalment[] } {
  const rows = schedule.map((row) => ({ ...row }));
  const applied = repayments.map((repayment) => {
    const split = { charges: 0, interest: 0, principal: 0 };
    const named = rows.filter((row) => row.periodNumber === repayment.periodNumber);
    let rest = repayment.amount;
    for (const row of [...named, ...rows]) {
      for (const part of ['charges', 'interest', 'principal'] as const) {
        const taken = Math.min(rest, row[part]);
        if (taken === 0) continue;
        row[part] = roundMoney(row[part] - taken);
        split[part] = roundMoney(split[part] + taken);
        rest = roundMoney(rest - taken);
      }
    }
    return { ...repayment, ...split, principal: roundMoney(split.principal + rest) };
  });
  const remaining = rows.map((row) => ({ ...row, left: roundMoney(row.charges + row.interest + row.principal) }));
  return { applied, open: remaining.filter((row) => row.left > tolerance(currencyCode)) };
}

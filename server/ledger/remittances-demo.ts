import { addDays, addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { accountTotals } from './balances.ts';
import { credit, debit, postEntry } from './posting.ts';

const RETURNS: { narration: string; dueDay: number; accountCodes: string[] }[] = [
  {
    narration: 'PAYE, NSSF, SDL and WCF for last month',
    dueDay: 7,
    accountCodes: [ACCOUNT.payePayable, ACCOUNT.pensionPayable, ACCOUNT.payrollLeviesPayable, ACCOUNT.accruedExpenses],
  },
  { narration: 'VAT return for last month', dueDay: 20, accountCodes: [ACCOUNT.outputVat, ACCOUNT.inputVat] },
];

/** Pays the authorities what each month left owing. It runs after every module has posted. */
export const remittancesDemo = defineDemo({
  name: 'remittances',
  stage: 'closing',
  fill({ context, branchId }) {
    for (let monthsAgo = 10; monthsAgo >= 0; monthsAgo -= 1) {
      const first = addMonths(startOfMonth(today()), -monthsAgo);
      const totals = accountTotals(context, { to: addDays(first, -1) });
      for (const { narration, dueDay, accountCodes } of RETURNS) {
        const date = addDays(first, dueDay - 1);
        const lines = totals
          .filter(({ account }) => accountCodes.includes(account.accountCode))
          .map((total) => debit(total.account.accountCode, total.credit - total.debit));
        const owed = sumBy(lines, (line) => line.minorUnits);
        if (date > today() || owed <= 0) continue;
        const source = { type: 'tax_payment', id: date };
        postEntry(context, { date, narration, branchId, source, lines: [...lines, credit(ACCOUNT.bank, owed)] });
      }
    }
  },
});

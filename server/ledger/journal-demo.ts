/*
 * Gives the demo company its opening capital, cash and lorry, then eleven months of depreciation
 * and bank charges. The entries go through the API, so they pass the same checks as a person's,
 * and each is awaited before the next.
 */
import { addMonths, endOfMonth, startOfMonth, today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { accountByCode } from './accounts.ts';

const VEHICLES = '1510';
const ACCUMULATED_DEPRECIATION = '1600';
const DEPRECIATION = '6500';

export const journalDemo = defineDemo({
  name: 'journals',
  async fill({ api, context }) {
    // Amounts are in shillings here; the route turns them into cents.
    const journal = (postedAt: string, narration: string, debited: string, credited: string, amount: number) =>
      api.post('/api/accounting/journal-entries', {
        postedAt,
        narration,
        lines: [
          { accountId: accountByCode(context, debited).accountId, debitAmount: amount },
          { accountId: accountByCode(context, credited).accountId, creditAmount: amount },
        ],
      });

    const opening = addMonths(startOfMonth(today()), -12);
    await journal(opening, 'Share capital paid in by the directors', ACCOUNT.bank, ACCOUNT.capital, 120_000_000);
    await journal(opening, 'Cash float for the counter', ACCOUNT.cash, ACCOUNT.bank, 15_000_000);
    await journal(opening, 'Delivery lorry T 482 DKM', VEHICLES, ACCOUNT.bank, 36_000_000);
    // The last round falls on the end of last month, so nothing is dated ahead. Charges move in a
    // cycle of four: 45,500, 49,000, 52,500, then 42,000.
    for (let month = 1; month < 12; month += 1) {
      const monthEnd = endOfMonth(addMonths(opening, month));
      await journal(monthEnd, 'Depreciation of the delivery lorry', DEPRECIATION, ACCUMULATED_DEPRECIATION, 375_000);
      await journal(monthEnd, 'Monthly bank charges', ACCOUNT.bankCharges, ACCOUNT.bank, 42_000 + (month % 4) * 3500);
    }
  },
});

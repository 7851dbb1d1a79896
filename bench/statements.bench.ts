import { addDays } from '#contract/calendar-day.ts';
import { test } from '#e2e/harness/test.ts';
import { credit, debit, postEntry } from '#server/ledger/posting.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { median, report } from './measure.ts';

const MANY_LINES = 50_000;
/** A shop's trade touches few accounts, day after day. */
const CODES = ['1000', '1100', '1200', '1300', '2000', '2100', '4000', '5000'];
/** In times as long for ten times the lines. The cash flow is told entry by entry; the others read sums. */
const STATEMENTS = {
  'trial-balance': 2,
  'reports/profit-loss': 2,
  'reports/balance-sheet': 2,
  'reports/cash-flow': 12,
};

function fillLedger({ context }: SignedIn, lineCount: number): void {
  const code = (place: number) => CODES[place % CODES.length] ?? '';
  context.db.transaction(() => {
    for (let entry = 1; entry <= lineCount / 2; entry += 1) {
      const lines = [debit(code(entry), entry), credit(code(entry + 3), entry)];
      postEntry(context, { date: addDays('2025-01-01', entry % 730), narration: 'Trading', lines });
    }
  });
}

async function timeOf({ api }: SignedIn, statement: string): Promise<number> {
  const times: number[] = [];
  for (let run = 0; run < 9; run += 1) {
    const start = performance.now();
    await api.get(`/api/accounting/${statement}?periodStart=2026-01-01&periodEnd=2026-12-31`);
    times.push(performance.now() - start);
  }
  return median(times);
}

test('a statement hardly grows with the ledger', async ({ server }) => {
  const [small, large] = [server.createCompany(), server.createCompany()];
  fillLedger(small, MANY_LINES / 10);
  fillLedger(large, MANY_LINES);
  for (const [statement, limit] of Object.entries(STATEMENTS)) {
    const [few, many] = [await timeOf(small, statement), await timeOf(large, statement)];
    report(`${statement} over 50,000 lines`, many, 'ms');
    report('ten times the lines take', many / few, 'times as long', limit);
  }
});

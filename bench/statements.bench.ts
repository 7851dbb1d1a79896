import { addDays } from '#contract/calendar-day.ts';
import { STANDARD_CHART } from '#contract/ledger/standard-accounts.ts';
import { test } from '#e2e/harness/test.ts';
import { credit, debit, postEntry } from '#server/ledger/posting.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { median, report } from './measure.ts';

const MANY_LINES = 50_000;
const CODES = Object.keys(STANDARD_CHART);
const STATEMENTS = ['trial-balance', 'reports/profit-loss', 'reports/balance-sheet', 'reports/cash-flow'];

function fillLedger({ context }: SignedIn, lineCount: number): void {
  const code = (place: number) => CODES[place % CODES.length] ?? '';
  context.db.transaction(() => {
    for (let entry = 1; entry <= lineCount / 2; entry += 1) {
      const lines = [debit(code(entry), entry), credit(code(entry * 7 + 1), entry)];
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

test('each statement grows in step with the ledger', async ({ server }) => {
  const [small, large] = [server.createCompany(), server.createCompany()];
  fillLedger(small, MANY_LINES / 10);
  fillLedger(large, MANY_LINES);
  for (const statement of STATEMENTS) {
    const [few, many] = [await timeOf(small, statement), await timeOf(large, statement)];
    report(`${statement} over 50,000 lines`, many, 'ms');
    report('ten times the lines take', many / few, 'times as long', 12);
  }
});

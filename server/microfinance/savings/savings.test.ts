/*
 * Tests savings accounts through the HTTP API: minimum balances, daily interest, back-dated
 * entries, reversals, rate changes and closing. The saver helper opens an account for a new client
 * and hands back small functions bound to it, with dates given as days before today. Most figures
 * follow from the default rate of 7.3 percent a year, which is 0.02 percent a day, or 20 on a
 * balance of 100,000. A day earns on its closing balance, the day of the run included.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import type { EodRun } from '#contract/microfinance/office/office-records.ts';
import type { SavingsAccount, SavingsTerms, SavingsTransaction } from '#contract/microfinance/office/savings.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { activeBorrower } from '../testing/borrowers.ts';

const refusal = (status: number, error: string) => ({ status, error });

/**
 * Opens the account in a company of its own unless one is given, which the test of entry orders
 * needs. The choices override the default terms, and edit sends these same terms again, so a
 * change touches only what it names.
 */
async function saver(choices: Partial<SavingsTerms> = {}, given?: SignedIn) {
  const company = given ?? (await testCompany());
  const { api } = company;
  const { clientId } = await activeBorrower(company);
  const terms = { accountType: 'voluntary', minimumBalance: 10_000, interestRatePerAnnum: 7.3, ...choices };
  const { savingsAccountId } = await api.post<SavingsAccount>('/api/mf/savings/accounts', {
    ...terms,
    clientId,
  });
  const move = (transactionType: string, amount: number, daysAgo = 0) =>
    api.post<SavingsTransaction>('/api/mf/savings/transactions', {
      savingsAccountId,
      transactionType,
      amount,
      method: 'cash',
      transactionDate: addDays(today(), -daysAgo),
    });
  const account = async () =>
    (await api.get<{ account: SavingsAccount }>(`/api/mf/savings/accounts/${savingsAccountId}`)).account;
  const reverse = ({ transactionId }: SavingsTransaction) =>
    api.post(`/api/mf/savings/transactions/${transactionId}/reverse`, { reason: 'Entered twice' });
  const edit = (changes: Partial<SavingsAccount>) =>
    api.put(`/api/mf/savings/accounts/${savingsAccountId}`, {
      ...terms,
      status: 'active',
      editReason: 'Asked for',
      ...changes,
    });
  const close = () => edit({ status: 'closed' });
  const runDay = (daysAgo = 0) => api.post<EodRun>('/api/mf/eod/run', { runDate: addDays(today(), -daysAgo) });
  // The report is flattened to text, so that a pattern such as Client Savings[^}]*60012 finds the
  // figure within the same JSON object as the name.
  const books = async () => JSON.stringify(await api.get('/api/accounting/reports/balance-sheet'));
  return { api, move, reverse, edit, close, account, runDay, books };
}

it('keeps the minimum balance, credits a day of interest once, and owes it all in the books', async () => {
  const { api, move, account, runDay, books } = await saver();
  await move('deposit', 100_000);
  // The minimum of 10,000 leaves 90,000 to withdraw.
  await expect(move('withdrawal', 95_000)).rejects.toMatchObject(refusal(409, 'insufficient_balance'));
  await move('withdrawal', 40_000);

  const run = await runDay();
  expect(run.savingsInterestAccrued).toBe(12);
  // Deleting the record of the run does not take back its interest, so a second run of the same
  // day must find nothing left to credit.
  await api.delete(`/api/mf/eod/${run.eodRunId}`);
  expect((await runDay()).savingsInterestAccrued).toBe(0);
  // The 12 is one day on 60,000. It raises the balance but does not count as a deposit.
  expect(await account()).toMatchObject({ currentBalance: 60_012, availableBalance: 50_012, totalDeposits: 100_000 });
  expect(await books()).toMatch(/Client Savings[^}]*60012/);
});

it('names an account for its client as they are called now', async () => {
  const { api, account } = await saver();
  const { clientId } = await account();
  await api.put(`/api/mf/clients/${clientId}`, { firstName: 'Rehema', lastName: 'Mushi', editReason: 'Married' });
  expect((await account()).clientName).toMatch(/^Rehema.* Mushi$/);
});

it('makes up the interest of days without a run, each on its own balance', async () => {
  const { move, runDay } = await saver();
  await move('deposit', 100_000, 9);
  await move('withdrawal', 50_000, 4);
  // Days nine to five ago close at 100,000 and earn 20 each. From four days ago until today the
  // balance is 50,000, which earns 10 a day.
  expect((await runDay()).savingsInterestAccrued).toBe(5 * 20 + 5 * 10);
  expect((await runDay(2)).savingsInterestAccrued).toBe(0);
});

it('holds a back-dated withdrawal against the balance of its own day', async () => {
  const { move } = await saver();
  await move('deposit', 30_000, 9);
  await move('deposit', 100_000, 2);
  // Five days ago the account held 30,000, so only 20,000 was above the minimum, whatever came in
  // later.
  await expect(move('withdrawal', 25_000, 5)).rejects.toMatchObject(refusal(409, 'insufficient_balance'));
  await move('withdrawal', 25_000, 2);
});

it('corrects at once the interest that a late entry missed, or a reversed one earned', async () => {
  const { reverse, move, runDay, account } = await saver();
  await move('deposit', 100_000, 5);
  const mistaken = await move('deposit', 1_000_000, 2);
  // The run ends yesterday: five days on the first deposit, and two days on the mistaken million
  // at 200 each.
  expect((await runDay(1)).savingsInterestAccrued).toBe(5 * 20 + 2 * 200);
  await reverse(mistaken);
  expect((await account()).currentBalance).toBe(100_100);
  await move('deposit', 200_000, 3);
  // The late 200,000 earns 40 a day for the three days up to yesterday, credited without another
  // run.
  expect((await account()).currentBalance).toBe(300_100 + 3 * 40);
  // Credited interest earns as well: 300,220 gives 60.04, hence the loose comparison.
  expect((await runDay()).savingsInterestAccrued).toBeCloseTo(60, 0);
});

it('leaves interest reversed that was reversed by hand, also when the balance is corrected later', async () => {
  const { api, reverse, move, runDay, account } = await saver();
  const { savingsAccountId } = await move('deposit', 100_000, 5);
  await runDay(1);
  const path = `/api/mf/savings/accounts/${savingsAccountId}`;
  const { transactions } = await api.get<{ transactions: SavingsTransaction[] }>(path);
  for (const credit of transactions) if (credit.transactionType === 'interest_credit') await reverse(credit);
  await move('deposit', 200_000, 3);
  // Neither the 100 reversed by hand nor the 120 that the late deposit would earn over three days
  // appears in the balance.
  expect((await account()).currentBalance).toBe(300_000);
});

it('withholds from the next credit what was withdrawn before its deposit turned out to be wrong', async () => {
  const { reverse, move, runDay, account } = await saver({ minimumBalance: 0 });
  const mistaken = await move('deposit', 1_000_000, 9);
  // Five days on the million earn 1000, which the saver then withdraws before the mistake is
  // found.
  await runDay(5);
  await move('withdrawal', 1000, 4);
  await reverse(mistaken);
  expect((await account()).currentBalance).toBe(0);
  await move('deposit', 5_000_000);
  // One day on 5,000,000 earns 1000, exactly what was paid out wrongly, so nothing is credited.
  expect((await runDay()).savingsInterestAccrued).toBe(0);
});

it('pays out the balance as it is shown, with the interest until yesterday, and closes with nothing left', async () => {
  const { move, account, runDay, close, books } = await saver({ minimumBalance: 0, interestRatePerAnnum: 6 });
  await move('deposit', 100_000, 20);
  await runDay(10);
  // Eleven days, from twenty to ten days ago, at 6 percent: 100,000 × 0.06 / 365 × 11 = 180.82.
  expect((await account()).currentBalance).toBe(100_180.82);
  // The whole shilling typed is cut to the exact balance. Emptying the account credits the nine
  // days up to yesterday, 148.21 on 100,180.82, so a second withdrawal is needed before closing.
  expect(await move('withdrawal', 100_181)).toMatchObject({ amount: 100_180.82, interestCredited: 148.21 });
  await expect(close()).rejects.toMatchObject(refusal(409, 'account_not_empty'));
  await move('withdrawal', 148);
  await close();
  expect((await account()).currentBalance).toBe(0);
  expect(await books()).not.toMatch(/Client Savings[^}]*[1-9]/);
});

it('gives the cents that no screen shows back when an account is closed', async () => {
  const { move, account, close } = await saver({ minimumBalance: 0 });
  await move('deposit', 500.4);
  await move('withdrawal', 500.1);
  await close();
  expect(await account()).toMatchObject({ status: 'closed', currentBalance: 0 });
});

it('applies a new rate from its own day, also to what is entered late', async () => {
  const { move, account, runDay, edit } = await saver();
  await move('deposit', 100_000, 5);
  await edit({ interestRatePerAnnum: 73 });
  // The change of rate credits the five days until yesterday at the old rate, 20 each.
  expect((await account()).currentBalance).toBe(100_100);
  await move('deposit', 100_000, 5);
  // The late deposit also earns 100 for those past days at the old rate. Only today counts at 73
  // percent, which is about 400 on 200,200.
  expect((await account()).currentBalance).toBe(200_200);
  expect((await runDay()).savingsInterestAccrued).toBeCloseTo(400, 0);
});

it('reverses a transaction once, and never into an overdraft', async () => {
  const { reverse, move, account, books } = await saver();
  const [deposit, withdrawal] = [await move('deposit', 100_000), await move('withdrawal', 40_000)];

  await expect(reverse(deposit)).rejects.toMatchObject(refusal(409, 'insufficient_balance'));
  await reverse(withdrawal);
  await expect(reverse(withdrawal)).rejects.toMatchObject(refusal(409, 'invalid_status'));
  expect((await account()).currentBalance).toBe(100_000);
  expect(await books()).toMatch(/Client Savings[^}]*100000/);
});

it('owes a saver the same in whatever order the facts are entered', async () => {
  // In the middle of a month, since the books are compared by month.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-06-25T09:00:00Z') });
  // Registered at once, so that the real clock returns even when the test fails.
  onTestFinished(() => void vi.useRealTimers());
  await everyOrder(async (company) => {
    // At 36.5 percent a day earns a thousandth of the balance. The earliest entry, twenty days
    // back, falls on 5 June and so stays in the month of the fixed date.
    const { move, reverse, runDay } = await saver({ minimumBalance: 0, interestRatePerAnnum: 36.5 }, company);
    let mistaken: SavingsTransaction | undefined;
    return {
      'paid in': () => move('deposit', 1_000_000, 20),
      'taken out, entered late': () => move('withdrawal', 400_000, 8),
      'typed ten times too high': async () => (mistaken = await move('deposit', 900_000, 12)),
      // In some orders the correction comes before the entry it corrects, and there is nothing to
      // reverse yet. The step then refuses.
      corrected: () => (mistaken ? reverse(mistaken) : refuse(409, 'too_early', ['Not yet.', 'Bado.'])),
      'two days are ended': async () => [await runDay(5), await runDay()],
    };
  });
});

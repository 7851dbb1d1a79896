import { expect, it } from 'vitest';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { addAccount } from './accounts.ts';
import { accountBalance } from './balances.ts';
import { listEntries } from './journal.ts';
import { credit, debit, postEntry, replaceEntry, reverseEntries } from './posting.ts';
import { balanceSheet, cashFlow, profitAndLoss, trialBalance } from './statements.ts';
import { transactionLock } from './transaction-lock.ts';

function entry(date: string, debited: string, credited: string, shillings: number) {
  return { date, narration: 'Test', lines: [debit(debited, shillings * 100), credit(credited, shillings * 100)] };
}

function trade(context: TenantContext): void {
  postEntry(context, entry('2026-01-05', ACCOUNT.bank, ACCOUNT.capital, 1000));
  postEntry(context, entry('2026-02-01', '1500', ACCOUNT.bank, 300));
  postEntry(context, entry('2026-02-10', ACCOUNT.receivables, ACCOUNT.sales, 500));
  postEntry(context, entry('2026-02-11', ACCOUNT.costOfSales, ACCOUNT.payables, 200));
  postEntry(context, entry('2026-02-28', '6100', ACCOUNT.bank, 50));
  postEntry(context, { ...entry('2026-02-28', '6100', ACCOUNT.bank, 9), status: 'draft' });
  postEntry(context, entry('2026-03-01', ACCOUNT.cash, ACCOUNT.receivables, 500));
}

it('draws statements that agree with one another', async () => {
  const { context } = await testCompany();
  trade(context);
  const february = { from: '2026-02-01', to: '2026-02-28' };

  expect(trialBalance(context)).toMatchObject({ totalDebit: 1700, totalCredit: 1700 });
  expect(profitAndLoss(context, february)).toMatchObject({ revenue: { total: 500 }, grossProfit: 300, netProfit: 250 });
  expect(balanceSheet(context, february)).toMatchObject({
    assets: { total: 1450, nonCurrent: { total: 300 } },
    liabilities: { total: 200 },
    equity: { total: 1250 },
  });
  expect(await cashFlow(context, february)).toMatchObject({
    openingCash: 1000,
    operating: { total: -50 },
    investing: { total: -300 },
    closingCash: 650,
  });
});

it('tells what customers paid from what suppliers were paid, also with an exchange gain', async () => {
  const { context } = await testCompany();
  const gain = credit(ACCOUNT.exchangeGain, 1000);
  const narration = 'Paid at another rate';
  postEntry(context, { narration, lines: [debit(ACCOUNT.payables, 5000), credit(ACCOUNT.bank, 4000), gain] });
  postEntry(context, { narration, lines: [debit(ACCOUNT.bank, 8000), credit(ACCOUNT.receivables, 7000), gain] });

  expect((await cashFlow(context)).operating.lines).toEqual([
    { description: 'Received from customers', amount: 80 },
    { description: 'Paid to suppliers, staff and for expenses', amount: -40 },
  ]);
});

it('tells of opening balances and of a sold bus only the money that moved', async () => {
  const { context } = await testCompany();
  const VEHICLES = '1510';
  const post = (narration: string, amounts: Record<string, number>) =>
    postEntry(context, {
      narration,
      lines: Object.entries(amounts).map(([code, shillings]) => debit(code, shillings * 100)),
    });
  const { cash, bank, longTermLoans, openingBalances, capital, outputVat, otherIncome } = ACCOUNT;
  post('Opening', { [cash]: 5, [bank]: 60, [VEHICLES]: 900, [longTermLoans]: -300, [openingBalances]: -665 });
  post('Old bus sold', { [bank]: 28, [ACCOUNT.depreciation]: 4, 1600: 60, [VEHICLES]: -92 });
  post('Van sold with VAT', { [bank]: 59, [VEHICLES]: -40, [outputVat]: -9, [otherIncome]: -10 });
  post('Goods and cash from the owner', { [cash]: 10, [ACCOUNT.inventory]: 5, [capital]: -15 });
  post('VAT paid', { [outputVat]: 9, [bank]: -9 });

  const story = {
    operating: { lines: [{ description: 'Taxes paid', amount: -9 }], total: -9 },
    investing: { lines: [{ description: 'Motor Vehicles', amount: 87 }], total: 87 },
    netChange: 153,
  };
  const ownersCapital = { description: "Owner's Capital", amount: 10 };
  const opening = { description: 'Opening Balance Equity', amount: 65 };
  expect(await cashFlow(context)).toMatchObject({
    ...story,
    financing: { lines: [ownersCapital, opening], total: 75 },
  });

  // Whoever takes the opening entry back by another one, and enters more debts than things, moves only cash again.
  post('Opening taken back', {
    [cash]: -5,
    [bank]: -60,
    [VEHICLES]: -900,
    [longTermLoans]: 300,
    [openingBalances]: 665,
  });
  post('Opening', { [cash]: 5, [bank]: 60, [longTermLoans]: -300, [openingBalances]: 235 });
  expect(await cashFlow(context)).toMatchObject({
    ...story,
    financing: { lines: [ownersCapital, opening], total: 75 },
  });
});

it('keeps branches and companies apart', async () => {
  const [{ context }, other] = [await testCompany(), await testCompany()];
  const { branchId } = addBranch(context, { name: 'Mwanza' });
  trade(context);
  postEntry(context, { ...entry('2026-02-02', ACCOUNT.cash, ACCOUNT.sales, 70), branchId });

  expect(accountBalance(context, ACCOUNT.sales, { branchIds: [branchId] })).toBe(-70);
  expect(listEntries(other.context)).toEqual([]);
});

it('replaces and reverses by source, but not in a locked period', async () => {
  const { context } = await testCompany();
  const source = { type: 'invoice', id: 'one' };
  replaceEntry(context, source, entry('2026-02-01', ACCOUNT.cash, ACCOUNT.sales, 10));
  replaceEntry(context, source, entry('2026-02-01', ACCOUNT.cash, ACCOUNT.sales, 25));
  expect(listEntries(context)).toMatchObject([{ journalEntryNumber: 'JE-00001', totalDebit: 25, referenceId: 'one' }]);

  transactionLock.merge(context, { date: '2026-02-02' });
  expect(() => reverseEntries(context, source)).toThrow(/locked/);
  transactionLock.merge(context, { date: '2026-02-01' });
  reverseEntries(context, source);
  expect(accountBalance(context, ACCOUNT.cash)).toBe(0);
});

it.each([
  ['must equal', [debit(ACCOUNT.cash, 100), credit(ACCOUNT.sales, 99)]],
  ['whole cents', [debit(ACCOUNT.cash, 0.5), credit(ACCOUNT.sales, 0.5)]],
  ['no account', [debit('9999', 100), credit(ACCOUNT.sales, 100)]],
])('refuses an entry: %s', async (message, lines) => {
  const { context } = await testCompany();
  expect(() => postEntry(context, { narration: 'Test', lines })).toThrow(message);
  expect(listEntries(context)).toEqual([]);
});

it('keeps account codes unique', async () => {
  const { context } = await testCompany();
  expect(() => addAccount(context, { accountCode: ACCOUNT.cash, name: 'Till' })).toThrow(/Another account/);
});

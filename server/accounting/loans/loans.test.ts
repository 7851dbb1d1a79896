/*
 * Checks the schedule by itself first, then the loans through the API of a test company with a
 * real ledger behind it. The API tests write loans and repayments and compare the progress with
 * account balances, in which debts and money paid out are negative. Several of them set a
 * transaction lock to see which changes are refused, or undo a slip and expect the books to look
 * as if it had never been made.
 */
import * as v from 'valibot';
import { expect, it } from 'vitest';
import { loanInput, type LoanDetail, type LoanInput } from '#contract/accounting/loan.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { credit, debit, replaceEntry } from '#server/ledger/posting.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { loanSchedule } from './loan-schedule.ts';

const LOANS = '/api/accounting/loans';
/**
 * Round numbers to reckon with: 1% a month is 12,000 on the whole principal, and equal parts of it
 * are 100,000. The start on the 31st tests the short months.
 */
const TERMS = { providerName: 'NMB', principal: 1_200_000, annualRate: 0.12, termPeriods: 12, startDate: '2024-01-31' };
/**
 * The fee names no timing and counts as upfront: 24,000 is held back and 1,176,000 received.
 */
const FLAT: LoanInput = {
  ...TERMS,
  interestMethod: 'flat',
  autoPost: true,
  charges: [{ label: 'Fee', percentOfPrincipal: 0.02 }],
};

// The last column is the first instalment. Flat interest is 12 x 12,000 = 144,000, and with the
// fee of 24,000 the cost is 168,000. With equal principal the interest is 1% of 1,200,000 +
// 1,100,000 and so on down to 100,000, together 78,000. Insurance of 120,000 raises the debt to
// 1,320,000, so an instalment is 110,000 and the ledger fee of 500.
it.each<[string, Partial<LoanInput>, object, number]>([
  ['flat', FLAT, { netDisbursed: 1_176_000, totalRepayable: 1_344_000, totalCostOfBorrowing: 168_000 }, 112_000],
  ['reducing', {}, { effectiveAnnualRatePercent: 12.68 }, 106_618.55],
  ['equal principal', { interestMethod: 'equal_principal' }, { totalInterest: 78_000 }, 112_000],
  ['interest only', { interestMethod: 'interest_only' }, { totalInterest: 144_000 }, 12_000],
  ['grace', { gracePeriods: 2 }, { principal: 1_200_000 }, 12_000],
  ['free', { annualRate: 0 }, { effectiveAnnualRatePercent: 0 }, 100_000],
  [
    'added and periodic charges',
    {
      annualRate: 0,
      charges: [
        { label: 'Insurance', amount: 120_000, timing: 'capitalised' },
        { label: 'Ledger fee', amount: 500, timing: 'periodic' },
      ],
    },
    { netDisbursed: 1_200_000, totalCharges: 126_000, totalRepayable: 1_326_000 },
    110_500,
  ],
])('draws a schedule that ends at zero: %s', (_name, terms, totals, firstInstalment) => {
  // Parsing supplies what the terms leave out, such as the repayment frequency, without which the
  // schedule has no rate per period.
  const schedule = loanSchedule(v.parse(loanInput, { ...TERMS, ...terms }));
  expect(schedule).toMatchObject(totals);
  expect(schedule.rows[0]?.total).toBe(firstInstalment);
  expect(schedule.rows.at(-1)?.closingBalance).toBe(0);
  expect(schedule.rows.slice(0, 2).map((row) => row.dueDate)).toEqual(['2024-02-29', '2024-03-31']);
});

// A month's interest is 2% of 1,000,000. Three months make 60,000, and the 15 days to 30 September
// are 15/31 of a month, about 9,677, which the tolerance of 500 accepts as 10,000. Without a date
// the first period is one month.
it.each([
  ['2024-12-15', 60_000],
  ['2024-10-15', 20_000],
  ['2024-09-30', 10_000],
  [undefined, 20_000],
])('counts interest up to a first repayment on %s', (firstRepaymentDate, interest) => {
  const terms = {
    providerName: 'NMB',
    principal: 1_000_000,
    annualRate: 0.24,
    termPeriods: 12,
    startDate: '2024-09-15',
  };
  const schedule = loanSchedule(v.parse(loanInput, { ...terms, firstRepaymentDate }));
  expect(schedule.rows[0]?.interest).toBeCloseTo(interest, -3);
  expect(schedule.rows.at(-1)?.closingBalance).toBe(0);
  // The longer first period bears more interest but is also discounted for longer, so the yearly
  // rate stays near 1.02 ** 12.
  expect(schedule.effectiveAnnualRatePercent).toBeCloseTo(26.8, 0);
});

it('follows repayments in the progress and the ledger, to settlement', async () => {
  const { api, context } = await testCompany();
  const { loan } = await api.post<LoanDetail>(LOANS, FLAT);
  const repay = (body: object) => api.post<LoanDetail>(`${LOANS}/${loan.loanId}/repayments`, body);

  // The money goes to the instalment it names, so the first is still open and no period counts as
  // paid. All twelve due dates have passed, and eleven rows remain.
  expect((await repay({ amount: 112_000, periodNumber: 2 })).progress).toMatchObject({
    periodsPaid: 0,
    overduePeriods: 11,
  });
  // Without a number the money fills the oldest gap: 112,000 for the first instalment, then 38,000
  // for the third, of which 12,000 is interest. The principal repaid is 100,000 + 100,000 +
  // 26,000, which leaves 974,000.
  expect((await repay({ amount: 150_000, paymentMethod: 'cash' })).progress).toMatchObject({
    periodsPaid: 2,
    balanceOutstanding: 974_000,
  });
  expect(accountBalance(context, ACCOUNT.longTermLoans)).toBe(-974_000);

  // The three repayments add up to the 1,344,000 of the schedule, so the loan settles without
  // being told. The bank got 1,176,000 and paid 112,000 and 1,082,000, which leaves -18,000; the
  // 150,000 came from cash.
  expect((await repay({ amount: 1_082_000 })).loan.status).toBe('settled');
  expect(
    [ACCOUNT.longTermLoans, ACCOUNT.interestExpense, ACCOUNT.bank, ACCOUNT.cash].map((code) =>
      accountBalance(context, code),
    ),
  ).toEqual([0, 144_000, -18_000, -150_000]);
});

it('keeps a loan that cannot be posted, and refuses an edit that would change a locked period', async () => {
  const { api, context } = await testCompany();
  const { loan } = await api.post<LoanDetail>(LOANS, FLAT);
  const path = `${LOANS}/${loan.loanId}`;
  await api.put(path, { ...FLAT, principal: 1_000_000 });
  // The edit replaces the first posting: 1,000,000 less the fee of 2%. Had it been added to it,
  // the bank would hold 2,156,000.
  expect(accountBalance(context, ACCOUNT.bank)).toBe(980_000);

  transactionLock.merge(context, { date: '2025-01-01' });
  // A note changes nothing in the ledger, so the lock does not stand in its way. The next edit
  // would raise the principal in the locked year and is refused.
  await api.put(path, { ...FLAT, principal: 1_000_000, notes: 'Secured on the lorry' });
  await expect(api.put(path, FLAT)).rejects.toMatchObject({ error: 'period_locked' });
  expect((await api.post<LoanDetail>(LOANS, FLAT)).postingError).toContain('locked');
  // The 2,200,000 is 1,000,000 + 1,200,000: the refused edit left the first loan as it was, and
  // the second is kept although it could not be posted.
  expect(await api.get(LOANS)).toMatchObject({ summary: { activeCount: 2, totalPrincipal: 2_200_000 } });
});

it('forgets a repayment that was a slip, as if the right one had been typed at first', async () => {
  const { api, context } = await testCompany();
  const borrow = async (repayments: object[]) => {
    const { loan } = await api.post<LoanDetail>(LOANS, FLAT);
    const path = `${LOANS}/${loan.loanId}`;
    let detail = await api.get<LoanDetail>(path);
    for (const repayment of repayments) detail = await api.post<LoanDetail>(`${path}/repayments`, repayment);
    return { path, detail };
  };
  // The balances are those of the whole company, so they add up over the loans made in one test.
  const books = () =>
    [ACCOUNT.longTermLoans, ACCOUNT.interestExpense, ACCOUNT.bank, ACCOUNT.cash].map((code) =>
      accountBalance(context, code),
    );
  const [first, second] = [
    { amount: 112_000, periodNumber: 1 },
    { amount: 100_000, paymentMethod: 'cash' },
  ];
  const right = await borrow([first, second]);
  const wanted = books();

  // The slip is as large as everything the schedule asks for, so it settles the loan at once.
  // Deleting it has to make the loan active again before the right amount is entered.
  const slip = { amount: 1_344_000, periodNumber: 1 };
  const { path, detail } = await borrow([slip, second]);
  expect(detail.loan.status).toBe('settled');
  await api.delete(`${path}/repayments/${detail.loan.repayments[0]?.repaymentId}`);
  const { loan, progress } = await api.post<LoanDetail>(`${path}/repayments`, first);
  expect({ status: loan.status, progress }).toEqual({ status: 'active', progress: right.detail.progress });
  // Both loans must have left the same balances, so the accounts hold exactly twice those of the
  // first.
  expect(books()).toEqual(wanted.map((balance) => 2 * balance));
});

it('owes nothing more once it was paid off early and is said to be settled, until that repayment is deleted', async () => {
  const { api, context } = await testCompany();
  const terms = { ...TERMS, principal: 12_000_000, annualRate: 0.24, startDate: '2026-01-05', autoPost: true };
  const { loan } = await api.post<LoanDetail>(LOANS, terms);
  const path = `${LOANS}/${loan.loanId}`;
  const [instalment] = loanSchedule(loan).rows;
  const repay = (paidOn: string, amount: number) => api.post<LoanDetail>(`${path}/repayments`, { paidOn, amount });
  for (const month of ['02', '03', '04']) await repay(`2026-${month}-05`, instalment?.total ?? 0);
  const owed = accountBalance(context, ACCOUNT.longTermLoans);
  // After three instalments about 9,261,814 is owed, and a month's interest at 2% brings it to
  // 9,447,050. The schedule still expects the interest of the later months, so the loan stays
  // active until someone says it is settled.
  const { loan: repaid } = await repay('2026-05-05', 9_447_050);
  expect(repaid.status).toBe('active');

  transactionLock.merge(context, { date: '2026-05-31' });
  const settled = { ...terms, status: 'settled' };
  // Settling changes how the repayment of 5 May is split, and that day is locked.
  await expect(api.put(path, settled)).rejects.toMatchObject({ error: 'period_locked' });
  transactionLock.merge(context, { date: '' });
  await api.put(path, settled);
  expect(accountBalance(context, ACCOUNT.longTermLoans)).toBe(0);
  expect(await api.get(path)).toMatchObject({
    progress: { periodsPaid: 12, balanceOutstanding: 0, remainingToPay: 0, percentComplete: 100 },
  });

  // What the bank still asks for afterwards is a cost.
  const cost = accountBalance(context, ACCOUNT.interestExpense);
  const { loan: closed } = await repay('2026-05-20', 50_000);
  expect([ACCOUNT.longTermLoans, ACCOUNT.interestExpense].map((code) => accountBalance(context, code))).toEqual([
    0,
    cost + 50_000,
  ]);
  // Without the 50,000 the loan is reckoned by its schedule again, which still has later interest
  // open. It becomes active, and so it has to be marked as settled once more.
  await api.delete(`${path}/repayments/${closed.repayments.at(-1)?.repaymentId}`);
  await api.put(path, settled);
  expect(accountBalance(context, ACCOUNT.longTermLoans)).toBe(0);

  // With the early payoff gone, three instalments remain and the debt must be back at what it was
  // after April.
  await api.delete(`${path}/repayments/${repaid.repayments.at(-1)?.repaymentId}`);
  expect(await api.get(path)).toMatchObject({ loan: { status: 'active' }, progress: { periodsPaid: 3 } });
  expect(accountBalance(context, ACCOUNT.longTermLoans)).toBe(owed);
});

// By the schedule, each instalment is 106,618.55.
it.each([106_000, 107_000])('owes nothing once it is settled, where the lender took %d a month', async (amount) => {
  const { api, context } = await testCompany();
  const terms = { ...TERMS, autoPost: true };
  const { loan } = await api.post<LoanDetail>(LOANS, terms);
  const settle = () => api.put(`${LOANS}/${loan.loanId}`, { ...terms, status: 'settled' });
  const books = () => [ACCOUNT.longTermLoans, ACCOUNT.interestExpense].map((code) => accountBalance(context, code));
  for (const { dueDate: paidOn, periodNumber } of loanSchedule(loan).rows) {
    await api.post(`${LOANS}/${loan.loanId}/repayments`, { paidOn, amount });
    // The early settling is tried once, after the first repayment. The later ones are then added
    // to a loan that already counts as settled.
    if (periodNumber > 1) continue;
    // Its other repayments are still to be typed.
    const before = books();
    await settle();
    // One repayment is far below the debt of 1,200,000, so the settled status must not yet turn
    // the missing principal into anything else.
    expect(books()).toEqual(before);
  }
  await settle();
  // What the lender got beyond the principal is the interest: 72,000 at 106,000 a month and 84,000
  // at 107,000, whatever the schedule had reckoned.
  expect(books()).toEqual([0, 12 * amount - 1_200_000]);
});

it('books a dollar loan at the rate of the day that it came, and each repayment at that of its own', async () => {
  const { api, context } = await testCompany();
  const terms = { providerName: 'Exim', principal: 1000, currencyCode: 'USD', termPeriods: 2, autoPost: true };
  const { loan } = await api.post<LoanDetail>(LOANS, { ...terms, startDate: '2024-01-31', exchangeRate: 2500 });
  const balances = () =>
    [ACCOUNT.bank, ACCOUNT.longTermLoans, ACCOUNT.exchangeLoss].map((code) => accountBalance(context, code));
  expect(balances()).toEqual([2_500_000, -2_500_000, 0]);

  // Saved without a rate and in the same currency, the loan must keep its 2,500.
  await api.put(`${LOANS}/${loan.loanId}`, { ...terms, startDate: '2024-01-31' });
  for (const exchangeRate of [2600, 2700]) {
    await api.post(`${LOANS}/${loan.loanId}/repayments`, { amount: 500, exchangeRate });
  }
  // The repayments cost 500 x 2,600 + 500 x 2,700 = 2,650,000 for a debt booked at 2,500,000. The
  // difference of 150,000 is the exchange loss.
  expect(balances()).toEqual([-150_000, 0, 150_000]);

  // Its currency was a slip, found only now, and then it was none.
  await api.put(`${LOANS}/${loan.loanId}`, { ...terms, startDate: '2024-01-31', currencyCode: 'TZS' });
  // In shillings 1,000 came in and twice 500 went out, so the bank is back at zero and no exchange
  // loss is left.
  expect(balances()).toEqual([0, 0, 0]);
  // The currency changes back, so the rate has to be given again; the stored one belongs to the
  // shilling loan.
  await api.put(`${LOANS}/${loan.loanId}`, { ...terms, startDate: '2024-01-31', exchangeRate: 2500 });
  expect(balances()).toEqual([-150_000, 0, 150_000]);
});

it('a loan whose papers come late, and whose currency was a slip: each month bears its own interest', async () => {
  const terms = { ...TERMS, principal: 1_200_000, startDate: '2026-01-05', autoPost: true };
  await everyOrder(async ({ api }) => {
    const { loan } = await api.post<LoanDetail>(LOANS, { ...terms, currencyCode: 'USD', exchangeRate: 2500 });
    const path = `${LOANS}/${loan.loanId}`;
    // Counts the repayments as they are typed, not the months they belong to. If March is typed
    // first it gets number 1, and the books must still come out the same.
    let periodNumber = 0;
    // The form proposes the next instalment.
    const repay = (paidOn: string) =>
      api.post(`${path}/repayments`, {
        amount: 100_000,
        paidOn,
        exchangeRate: 2600,
        periodNumber: (periodNumber += 1),
      });
    // The steps are handed over by name and not run here. The last one saves the loan without a
    // currency, which makes it a shilling loan.
    return {
      'paid in February': () => repay('2026-02-05'),
      'paid in March': () => repay('2026-03-05'),
      'paid in April': () => repay('2026-04-05'),
      'known to be in shillings': () => api.put(path, terms),
    };
  });
});

it('puts right what an earlier rule booked, once the loan is saved again and its month is open', async () => {
  const { api, context } = await testCompany();
  const terms = { ...TERMS, annualRate: 0, startDate: '2026-01-05', autoPost: true };
  const { loan } = await api.post<LoanDetail>(LOANS, terms);
  const path = `${LOANS}/${loan.loanId}`;
  const { loan: repaid } = await api.post<LoanDetail>(`${path}/repayments`, { amount: 1000, paidOn: '2026-02-05' });
  // Overwrites the entry of the repayment with one that the present rules would not book. The
  // lines are in hundredths: 100,000 stands for the 1,000 repaid, and 9e7 for a loss of 900,000.
  replaceEntry(
    context,
    { type: 'loan_repayment', id: repaid.repayments[0]?.repaymentId ?? '' },
    {
      date: '2026-02-05',
      narration: 'At a dollar rate',
      lines: [
        debit(ACCOUNT.longTermLoans, 100_000),
        debit(ACCOUNT.exchangeLoss, 9e7),
        credit(ACCOUNT.bank, 90_100_000),
      ],
    },
  );
  const loss = async (changes: object) => {
    await api.put(path, { ...terms, ...changes });
    return accountBalance(context, ACCOUNT.exchangeLoss);
  };
  transactionLock.merge(context, { date: '2026-03-01' });
  // The entry lies in February, before the lock, so saving a note goes through and leaves the
  // wrong loss in place.
  expect(await loss({ notes: 'Secured on the lorry' })).toBe(900_000);
  transactionLock.merge(context, { date: '' });
  // Saving the loan is enough to have the February entry written anew; a repayment in the loan's
  // own currency bears no exchange loss.
  expect(await loss({})).toBe(0);
});

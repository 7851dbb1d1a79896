/*
 * Checks that what a client owes, and what the ledger says, depend on when money was paid and not
 * on when it was entered. The scenarios lend, pay, reverse, waive, settle and reschedule, mostly
 * through the API, then compare the loan with its account balances. Most backdate a loan or a
 * receipt relative to today, so the order of the calls is the order of entry while daysAgo gives
 * the order of payment. The expected figures are worked out to the shilling, which makes them
 * sensitive to rounding and to the order in which parts are cleared.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import { DAY_MS } from '#contract/durations.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import { sumBy } from '#contract/money.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { transactionLock } from '#server/ledger/transaction-lock.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { runEndOfDay } from '../office/end-of-day.ts';
import { lateBy, type LoanChoices, paidOutLoan } from '../testing/paid-out-loan.ts';
import { postRepayment } from './loan-postings.ts';
import { loans, payments } from './loan-records.ts';
import { payOutLoan } from './payout.ts';

async function lender() {
  const { api, context } = await testCompany();
  return {
    context,
    balance: (code: string) => accountBalance(context, code),
    lend(choices: LoanChoices) {
      const { loanId } = paidOutLoan(context, choices);
      const path = `/api/mf/loans/${loanId}`;
      return {
        loanId,
        read: () => api.get<Loan>(path),
        check: () => api.post(`${path}/update-arrears`, {}),
        waive: () => api.post(`${path}/waive-penalty`, { reason: 'Was ill' }),
        reschedule: () =>
          api.post(`${path}/reschedule`, {
            duration: 6,
            durationUnit: 'months',
            interestRatePerAnnum: 24,
            reason: 'Flood',
          }),
        quote: async () =>
          (await api.get<{ totalSettlementAmount: number }>(`${path}/early-settlement`)).totalSettlementAmount,
        settle: (amount: number) => api.post(`${path}/settle`, { amount, method: 'cash' }),
        // The receipt is entered now but dated daysAgo days back, so a later call can place a
        // payment before an earlier one.
        pay: async (amount: number, daysAgo = 0) => {
          const receipt = { loanId, amount, paymentDate: addDays(today(), -daysAgo), method: 'cheque' };
          return (await api.post<{ payment: Payment }>('/api/mf/payments', receipt)).payment;
        },
      };
    },
    reverse: ({ paymentId }: Payment) => api.post(`/api/mf/payments/${paymentId}/reverse`, { reason: 'It bounced' }),
  };
}

it('asks the same of a client in whatever order the repayments are entered', async () => {
  const { context, lend, reverse, balance } = await lender();
  // The same figures on every run.
  let state = 7919;
  // The product stays below 2 ** 53, so it is exact. Each call moves the state on, so an added or
  // reordered call changes all later figures. The first state is 382,258,049, which makes the
  // first loan 200,000 + 658,049.
  const random = (most: number) => (state = (state * 48_271) % 2_147_483_647) % most;
  const penalties = ['flat', 'flat_per_installment', 'percentage_arrears', 'percentage_principal'] as const;

  for (let round = 0; round < 12; round += 1) {
    // Twelve rounds give each of the four kinds three turns. The first two kinds are fixed sums
    // and get 5000 as their value; the other two are percentages and get 2.
    const penaltyType = penalties[round % penalties.length];
    const choices = {
      amount: 200_000 + random(900_000),
      duration: 8,
      daysAgo: 30 + random(40),
      product: {
        interestMethod: random(2) ? 'flat_rate' : 'declining_balance',
        repaymentFrequency: 'weekly',
        durationUnit: 'weeks',
        interestRatePerAnnum: 26 + random(50),
        penaltyType,
        penaltyValue: round % 4 < 2 ? 5000 : 2,
        penaltyGraceDays: random(4),
        feeCollectionMethod: random(2) ? 'amortized' : 'upfront',
      },
    } as const;
    // No receipt is dated before the payout, since random stays below daysAgo. Each is at most
    // about a fifth of the loan and 1,000 more, so the four together never reach the amount lent
    // and the loan keeps running.
    const receipts = [1, 2, 3, 4].map(
      () => [1000 + random(Math.round(choices.amount / 5)), random(choices.daysAgo)] as const,
    );

    async function owedAfter(order: typeof receipts, isChecked: boolean) {
      const { pay, check, read, quote } = lend(choices);
      for (const [amount, daysAgo] of order) {
        const payment = await pay(amount, daysAgo);
        if (!isChecked) continue;
        await check();
        // Each receipt is bounced and entered again with a check on either side, so fees come and
        // go between the entries and must leave no trace in what is owed.
        await reverse(payment);
        await check();
        await pay(amount, daysAgo);
      }
      // Every variant ends with the same check, so the figures are compared after the same last
      // step.
      await check();
      const { outstandingPrincipal, outstandingInterest, accruedPenalty, daysInArrears, dueNowAmount } = await read();
      return [outstandingPrincipal, outstandingInterest, accruedPenalty, daysInArrears, dueNowAmount, await quote()];
    }
    const owed = await owedAfter(receipts, false);
    expect(await owedAfter(receipts.toReversed(), false)).toEqual(owed);
    expect(await owedAfter(receipts, true)).toEqual(owed);
  }
  // Covers the loans of all rounds together, reversals included, so a posting left behind by any
  // replay would show.
  expect(balance(ACCOUNT.clientLoans)).toBe(sumBy(loans.list(context), (loan) => loan.outstandingPrincipal));
  const confirmed = payments.list(context, { status: 'confirmed' });
  // Income is a credit and comes out negative, so adding the interest applied to confirmed
  // payments must give zero.
  expect(balance(ACCOUNT.interestIncome) + sumBy(confirmed, (payment) => payment.interestApplied)).toBe(0);
});

it('waives future interest for whoever paid ahead, and keeps it waived when a cheque bounces', async () => {
  const { lend, reverse, balance } = await lender();
  const loan = lend({ amount: 1_200_000, duration: 6, daysAgo: 7 });
  const asked = await loan.quote();
  const cheque = await loan.pay(1_100_000);
  // The payment also covers interest of months to come. The quote turns that towards the rest, so
  // it falls by the full 1,100,000.
  expect(await loan.quote()).toBe(asked - 1_100_000);
  await loan.settle(asked - 1_100_000);
  expect(await loan.read()).toMatchObject({ status: 'completed', totalRepaid: asked });
  expect([balance(ACCOUNT.clientLoans), balance(ACCOUNT.interestIncome)]).toEqual([0, 1_200_000 - asked]);

  await reverse(cheque);
  // The settlement stands without the cheque. Interest stays stopped at the day of settling, and
  // the missing 1,100,000 is due at once instead of following the old plan.
  expect(await loan.read()).toMatchObject({ status: 'active', dueNowAmount: 1_100_000, dueNowSince: today() });
  expect(balance(ACCOUNT.interestIncome)).toBe(1_200_000 - asked);

  const settled = lend({ amount: 1_200_000, duration: 6, daysAgo: 7 });
  // The 5,000 beyond the quote clears nothing that is owed, so it is kept as interest. That leaves
  // a quote of zero, and a settlement of zero must still be able to close the loan.
  await settled.pay(asked + 5000);
  expect(await settled.quote()).toBe(0);
  await settled.settle(0);
  expect((await settled.read()).status).toBe('completed');
});

it('counts interest that was paid ahead when the rest is planned afresh, and the books agree', async () => {
  const { context, lend, balance } = await lender();
  const loan = lend({ amount: 1_200_000, duration: 6, daysAgo: 7 });
  const asked = await loan.quote();
  await loan.pay(1_100_000);
  await loan.reschedule();
  // The first instalment's earned interest is already paid, so only principal is left to plan,
  // reduced by the interest that was paid ahead.
  expect(await loan.read()).toMatchObject({ status: 'rescheduled', outstandingPrincipal: asked - 1_100_000 });
  expect(balance(ACCOUNT.clientLoans)).toBe(asked - 1_100_000);
  await loan.pay(50_000);
  // The receipt after the reschedule must book its own split only. If it bore the converted
  // interest as well, the account would drift from the loan.
  expect(balance(ACCOUNT.clientLoans)).toBe(loans.get(context, loan.loanId).outstandingPrincipal);
});

it('leaves a receipt after a reschedule as it was when an earlier repayment is entered late', async () => {
  const { context, lend } = await lender();
  const loan = lend({ amount: 1_200_000, duration: 6, daysAgo: 40 });
  await loan.reschedule();
  // Only Date is faked, so real timers keep working for the awaited calls. The clock is moved on
  // two days so that a receipt can follow the reschedule by day.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 2 * DAY_MS });
  onTestFinished(() => void vi.useRealTimers());
  const { paymentId } = await loan.pay(100_000);
  // Three days back is the day before the reschedule. The replay now converts interest paid ahead
  // on the reschedule's day, and the 100,000 receipt must not have its interest reduced for it.
  await loan.pay(600_000, 3);
  expect(payments.get(context, paymentId).interestApplied).toBeGreaterThan(0);
});

it('charges a loan that was paid out again after a slip what the days closed before had charged', async () => {
  const { api, context } = await testCompany();
  const owedAfterReceipt = async ({ loanId }: Loan) => {
    const paymentDate = addDays(today(), -5);
    await api.post('/api/mf/payments', { loanId, amount: 212_000, paymentDate, method: 'cash' });
    return loans.get(context, loanId).outstandingPrincipal;
  };
  const slip = paidOutLoan(context, lateBy(10));
  runEndOfDay(context, addDays(today(), -8));
  // The day closed eight days ago charged 5,000 before this receipt. Of the 212,000, that fee and
  // 12,000 interest go first, so 195,000 reaches the principal of 600,000.
  expect(await owedAfterReceipt(slip)).toBe(405_000);
  await api.delete(`/api/mf/loans/${slip.loanId}`, {});
  const again = payOutLoan(context, slip.applicationId, { method: 'cash', day: addDays(today(), -24) });
  // No day is closed between the second payout and this receipt, yet the 5,000 fee must be there,
  // or the principal would be 400,000.
  expect(await owedAfterReceipt(again)).toBe(405_000);
});

it('charges the same when a forgotten day is closed after a later one', async () => {
  const { product, ...late } = lateBy(40);
  for (const days of [
    [30, 0],
    [0, 30],
  ]) {
    const { context, lend } = await lender();
    const loan = lend({ ...late, product: { ...product, penaltyType: 'percentage_arrears', penaltyValue: 5 } });
    await loan.pay(212_000, 5);
    for (const daysAgo of days) runEndOfDay(context, addDays(today(), -daysAgo));
    // Thirty days ago 5% of 212,000 is charged, 10,600. The receipt pays that first and leaves
    // 10,600 of the instalment unpaid, which costs 530 in its second month. The next instalment is
    // late by now and adds 10,600, so 21,730 has been charged in all.
    expect(await loan.read()).toMatchObject({ accruedPenalty: 21_730 });
  }
});

it('charges no late fee for a repayment that was on time and entered late, and never one that was waived', async () => {
  const { lend } = await lender();
  const loan = lend(lateBy(10));
  await loan.check();
  expect((await loan.read()).accruedPenalty).toBe(5000);
  // Dated on the due day, the receipt comes before the fee in the replay. The instalment is then
  // paid by the day of the fee, which falls away.
  expect(await loan.pay(212_000, 10)).toMatchObject({ penaltyApplied: 0, principalApplied: 200_000 });
  expect(await loan.read()).toMatchObject({ accruedPenalty: 0, daysInArrears: 0 });

  const waived = lend(lateBy(10));
  await waived.check();
  await waived.waive();
  // The receipt is dated between the fee and the waiver. The waived share is taken off as the fee
  // is charged, so none of the money goes to a penalty.
  expect(await waived.pay(212_000, 3)).toMatchObject({ penaltyApplied: 0, principalApplied: 200_000 });
});

it.each<[LoanChoices, number[]]>([
  [{ amount: 100_000 }, [35_333, 35_333, 35_333]],
  [{ amount: 200_000 }, [70_667, 70_667, 70_667]],
  [
    { amount: 100_000, product: { feeCollectionMethod: 'amortized', processingFeeValue: 2.5 } },
    [36_166, 36_166, 36_166],
  ],
])('takes the stated instalment, paid on every due day, as repaid: %j', async (choices, instalments) => {
  const { lend, balance } = await lender();
  const loan = lend({ ...choices, daysAgo: 130 });
  const { schedule = [], installmentAmount } = await loan.read();
  expect(installmentAmount).toBe(instalments[0]);
  for (const [index, amount] of instalments.entries()) {
    const line = schedule[index];
    // Both dates parse as midnight UTC, so the division gives whole days.
    if (line) await loan.pay(amount, (Date.parse(today()) - Date.parse(line.dueDate)) / 86_400_000);
    expect((await loan.read()).paidInstallments).toBe(index + 1);
    // Later instalments are already past due but not yet entered as paid, so a fee charged on them
    // here has to be gone again by the end.
    await loan.check();
  }
  expect(await loan.read()).toMatchObject({ status: 'completed', accruedPenalty: 0, daysInArrears: 0 });
  expect(balance(ACCOUNT.clientLoans)).toBe(0);
});

it('puts a running loan right that was late for a shilling, and leaves its locked months alone', async () => {
  const { context, lend, balance } = await lender();
  const { loanId, pay, check, read } = lend({ amount: 100_000, daysAgo: 130 });
  const { paymentId } = await pay(105_999, 30);
  // As it was kept before: a shilling short, and penalised for it.
  const { events, lines } = loans.get(context, loanId);
  const dueDate = lines.at(-1)?.dueDate ?? '';
  const last = { penalty: 5000, fees: 0, interest: 2000, principal: 33_334 };
  // The last instalment is put back to 33,333 paid of 33,334, with a penalty on top.
  const kept = lines
    .slice(0, -1)
    .concat({ startDate: '', dueDate, due: last, paid: { ...last, penalty: 0, principal: 33_333 } });
  // Without a day the fee stands as entered, and the replay drops it only if nothing is owed on
  // that due date any more.
  const fee = { kind: 'penalty', dueDate, times: 1, amount: 5000 } as const;
  const loan = loans.update(context, loanId, { status: 'active', events: [...events, fee], lines: kept });
  const split = { principalApplied: 99_999, interestApplied: 6000 };
  postRepayment(context, loan, payments.update(context, paymentId, split));
  // The payment of 30 days ago now lies before the first open day, so its split can no longer be
  // changed.
  transactionLock.merge(context, { date: addDays(today(), -5) });

  await check();
  expect(await read()).toMatchObject({ status: 'completed', accruedPenalty: 0 });
  // The replay forgives the shilling and splits the payment into 100,000 and 5,999. The payment
  // keeps 99,999 and 6,000, so an entry of today moves one shilling from interest to principal.
  expect([balance(ACCOUNT.clientLoans), balance(ACCOUNT.interestIncome)]).toEqual([0, -5999]);
  expect(payments.get(context, paymentId)).toMatchObject(split);
});

/*
 * Plays loans from payout to their end through the API of a test company, and checks the loan, the
 * ledger and the change log against each other. lender pays out one loan and returns helpers to
 * pay, reverse and read it; withLink adds a sandbox payment link on top. The plain loan is 600,000
 * in three instalments of 200,000 principal and 12,000 interest, with a fee of 12,000 held back,
 * and most figures below follow from that. Days are counted from today, so the tests hold on
 * whatever date they run.
 */
import { DatabaseSync } from 'node:sqlite';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Member } from '#contract/company/member.ts';
import { DAY_MS } from '#contract/durations.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Guarantor } from '#contract/microfinance/applications/application.ts';
import type { CollectionCase } from '#contract/microfinance/loans/collection.ts';
import { type GeneratedDocument, LOAN_DOCUMENT_TYPES } from '#contract/microfinance/loans/loan-document.ts';
import type { Loan, Payment, PaymentLink, SettlementQuote } from '#contract/microfinance/loans/loan.ts';
import type { Dashboard } from '#contract/microfinance/reports/portfolio.ts';
import { sumBy } from '#contract/money.ts';
import { backupOfSnapshot } from '#server/backup/backup-store.ts';
import { restoreTables } from '#server/backup/restore-tables.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { optOut } from '#server/messaging/opt-outs.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { upgradeData } from '#server/platform/store/data-version.ts';
import { everyOrder } from '#server/platform/testing/same-facts.ts';
import { decideInSandbox } from '#server/platform/testing/sandbox-decision.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { changeLog } from '../change-log.ts';
import { reminders } from '../collections/reminders.ts';
import { clients, collateral } from '../records.ts';
import { GUARANTOR } from '../testing/borrowers.ts';
import { lateBy, type LoanChoices, paidOutLoan } from '../testing/paid-out-loan.ts';
import { loans, payments } from './loan-records.ts';
import { payOutLoan } from './payout.ts';

/**
 * A company can be passed in, so that a caller which prepares its own, such as the test of entry
 * orders, gets the loan in that one.
 */
async function lender(choices?: LoanChoices, given?: SignedIn) {
  const company = given ?? (await testCompany());
  const { api, context } = company;
  const { loanId, applicationId } = paidOutLoan(context, choices);
  const path = `/api/mf/loans/${loanId}`;
  const balance = (code: string) => accountBalance(context, code);
  const incomeAccounts = [ACCOUNT.interestIncome, ACCOUNT.loanFees, ACCOUNT.loanPenalties, ACCOUNT.loansRecovered];
  const receipt = { loanId, paymentDate: today(), method: 'cash' };
  return {
    ...company,
    loanId,
    applicationId,
    path,
    balance,
    receipt,
    loan: () => api.get<Loan>(path),
    // Gives what clients owe and the income so far. Income accounts have credit balances, which
    // are negative here, hence the subtraction. A fresh loan gives [600,000, 12,000], the 12,000
    // being the fee.
    books: () => [balance(ACCOUNT.clientLoans), incomeAccounts.reduce((sum, code) => sum - balance(code), 0)],
    // daysAgo dates the payment back, though it is entered now; a negative value would lie in the
    // future.
    pay: async (amount: number, daysAgo = 0) => {
      const paymentDate = addDays(today(), -daysAgo);
      return (await api.post<{ payment: Payment }>('/api/mf/payments', { ...receipt, amount, paymentDate })).payment;
    },
    reverse: ({ paymentId }: Payment) => api.post(`/api/mf/payments/${paymentId}/reverse`, { reason: 'Entered twice' }),
    updatePar: () => api.post(`${path}/update-arrears`, {}),
  };
}

describe('a loan', () => {
  it('is repaid, reversed and settled, and the books follow', async () => {
    const { api, path, loan, books, balance, pay, reverse, context, loanId } = await lender();
    // 600,000 lent less the fee of 12,000 that was held back.
    expect(balance(ACCOUNT.cash)).toBe(-588_000);
    const payment = await pay(212_000);
    expect(payment).toMatchObject({ interestApplied: 12_000, principalApplied: 200_000 });
    // Principal falls by 200,000, and the interest of 12,000 joins the fee in income.
    expect(books()).toEqual([400_000, 24_000]);

    await reverse(payment);
    // A second reversal must be refused, or the books would take the same money back twice.
    await expect(reverse(payment)).rejects.toMatchObject({ status: 409 });
    expect(books()).toEqual([600_000, 12_000]);
    expect(changeLog.latest(context, 1, { entityId: loanId })[0]).toMatchObject({
      reason: 'Entered twice',
      previousValues: expect.stringContaining('"outstandingPrincipal":400000'),
      newValues: expect.stringContaining('"outstandingPrincipal":600000'),
    });

    // On the day of the payout no interest has accrued yet, so only the principal is asked for.
    expect(await api.get(`${path}/early-settlement`)).toMatchObject({ totalSettlementAmount: 600_000 });
    await expect(api.post(`${path}/settle`, { amount: 599_000, method: 'cash' })).rejects.toMatchObject({
      status: 409,
    });
    // The three instalments of 12,000 interest are given up, so income stays at the fee alone.
    expect(await api.post(`${path}/settle`, { amount: 600_000, method: 'cash' })).toEqual({ interestWaived: 36_000 });
    expect(await loan()).toMatchObject({ status: 'completed', outstandingInterest: 0 });
    expect(books()).toEqual([0, 12_000]);
  });

  it('is settled with interest by the day, and runs again when an earlier payment is reversed', async () => {
    const { api, path, loan, books, pay, reverse } = await lender(lateBy(7));
    const first = await pay(212_000);
    // Instalments fall every 14 days here, and 7 days into the second one half of its 12,000 has
    // accrued. The other 6,000 and the 12,000 of the third are saved, and 400,000 principal with
    // 6,000 interest makes 406,000.
    const quote = { accruedInterestToDate: 6000, interestSaved: 18_000, totalSettlementAmount: 406_000 };
    expect(await api.get(`${path}/early-settlement`)).toMatchObject(quote);
    await api.post(`${path}/settle`, { amount: 406_000, method: 'cash' });
    await reverse(first);
    // The settlement stands, so the loan owes 600,000 and the 18,000 interest up to that day. Less
    // the 406,000 paid, 212,000 is left and due at once. The interest is covered in full, which
    // makes income 12,000 and 18,000.
    expect(await loan()).toMatchObject({ status: 'active', totalRepaid: 406_000, dueNowAmount: 212_000 });
    expect(books()).toEqual([212_000, 30_000]);
  });

  it('is settled for what it owed when the money came, though entered later', async () => {
    const { api, path, loan, books, pay, reverse } = await lender({ daysAgo: 20 });
    const day = addDays(today(), -10);
    const quote = (query = '') => api.get<SettlementQuote>(`${path}/early-settlement${query}`);
    const { totalSettlementAmount: amount, accruedInterestToDate: interest } = await quote(`?day=${day}`);
    // Ten days fewer of interest make the earlier day cheaper than today.
    expect(amount).toBeLessThan((await quote()).totalSettlementAmount);

    const later = await pay(50_000, 5);
    // A payment dated after the day asked for makes a quote for that day void; reversing it opens
    // the way again.
    await expect(quote(`?day=${day}`)).rejects.toMatchObject({ error: 'changed_since' });
    await reverse(later);
    await api.post(`${path}/settle`, { amount, day, method: 'bank_transfer' });
    expect(await loan()).toMatchObject({ status: 'completed', totalRepaid: amount });
    expect(books()).toEqual([0, 12_000 + interest]);
  });

  it('refuses overpayment, impossible dates and a second payout', async () => {
    const { api, receipt, context, applicationId, books } = await lender();
    // 636,001 is one shilling above three instalments of 212,000, and the last date lies before
    // the payout.
    for (const wrong of [
      { amount: 636_001 },
      { amount: 0 },
      { paymentDate: addDays(today(), 1) },
      { paymentDate: '2020-01-01' },
    ]) {
      expect((await api.send('POST', '/api/mf/payments', { ...receipt, amount: 1000, ...wrong })).ok).toBe(false);
    }
    expect(() => payOutLoan(context, applicationId, { method: 'cash' })).toThrow('already been paid out');
    // None of the refused attempts may have left an entry behind.
    expect(books()).toEqual([600_000, 12_000]);
  });

  it('is rescheduled with what it owed, and the fee of the policy, once also after a slip in the term', async () => {
    const { api, path, loan, updatePar, context, loanId } = await lender(lateBy(7));
    await api.patch('/api/tenants/settings', { mfPolicyRestructuringFee: 1 });
    await updatePar();
    const terms = { duration: 12, durationUnit: 'weeks', interestRatePerAnnum: 26, reason: 'Flood' };
    // The slip: two weeks at 52 percent. The call after it, on the same day, has to replace it and
    // not reschedule a second time.
    await api.post(`${path}/reschedule`, { ...terms, duration: 2, interestRatePerAnnum: 52 });
    await api.post(`${path}/reschedule`, terms);
    const { schedule = [], ...rest } = await loan();
    // Twelve weeks in steps of two make 6 instalments of 100,000. At 26 percent a year two weeks
    // cost 1 percent, so 6,000 interest is added to each.
    expect(rest).toMatchObject({
      status: 'rescheduled',
      daysInArrears: 0,
      totalInstallments: 6,
      installmentAmount: 106_000,
    });
    // The first instalment also bears what was owed before: 12,000 interest due and 6,000 accrued,
    // and the penalty of 5,000. The fee is 1 percent of 600,000, once, although two reschedulings
    // were sent.
    expect(schedule[0]).toMatchObject({ principal: 100_000, interest: 6000 + 18_000, fees: 6000, penalty: 5000 });
    expect(changeLog.latest(context, 1, { entityId: loanId })[0]).toMatchObject({
      previousValues: expect.stringContaining('"interestRatePerAnnum":52'),
      newValues: expect.stringContaining('"interestRatePerAnnum":26'),
    });
  });

  it('is paid out afresh after a slip, and comes back only once that loan is deleted', async () => {
    const { api, context, path, loanId, applicationId, books } = await lender();
    await api.delete(path, {});
    // Deleting the loan reopened its application, so it can be paid out again, this time by bank
    // and three days back.
    const again = payOutLoan(context, applicationId, { method: 'bank_transfer', day: addDays(today(), -3) });
    const restore = () => api.post(`/api/mf/trash/loan/${loanId}/restore`, {});
    // Two loans from one application would count the payout twice, so the first stays in the trash
    // while the second exists.
    await expect(restore()).rejects.toMatchObject({ error: 'paid_out_again' });
    expect(books()).toEqual([600_000, 12_000]);
    await api.delete(`/api/mf/loans/${again.loanId}`, {});
    await restore();
    // The restored loan has closed the application again.
    expect(() => payOutLoan(context, applicationId, { method: 'cash' })).toThrow();
    expect(books()).toEqual([600_000, 12_000]);
  });

  it('leaves the books with its payments while it is in the trash', async () => {
    const { api, path, loanId, books, pay, reverse } = await lender();
    // One reversed and one standing payment go to the trash together, to see that they come back
    // differently.
    await reverse(await pay(50_000));
    await pay(212_000);
    await api.send('DELETE', path, { reason: 'Wrong client' });
    expect(books()).toEqual([0, 0]);
    expect(await api.get('/api/mf/payments')).toEqual({ payments: [] });
    await api.post(`/api/mf/trash/loan/${loanId}/restore`, {});
    // Only the 212,000 is booked again. Had the reversed 50,000 been booked too, the loan would
    // stand below 400,000.
    expect(books()).toEqual([400_000, 24_000]);
  });

  // Each row is a member, a request and the expected status. The space after DELETE leaves an
  // empty action, so the request goes to the loan itself. A member without the branch gets 404, as
  // if the loan did not exist, and not 403.
  it.each<[Partial<Member>, string, number]>([
    [{ roles: ['loan_officer'] }, 'DELETE ', 403],
    [{ roles: ['loan_officer'] }, 'POST /waive-penalty', 403],
    [{ roles: ['internal_auditor'] }, 'POST /settle', 403],
    [{ roles: ['branch_manager'], accessAllBranches: false, branchIds: [] }, 'POST /settle', 404],
  ])('is closed to %j for %s, whatever role the body names', async (member, request, status) => {
    const company = await lender();
    const [method = '', action] = request.split(' ');
    // The amount would settle the loan in full and the body claims to be a director, so only the
    // member's own rights can be the reason for refusal.
    const body = { role: 'director', reason: 'Because', amount: 600_000, method: 'cash' };
    expect((await company.addMember(member).api.send(method, company.path + action, body)).status).toBe(status);
  });
});

it('lists every loan, unless a picker asks for a few', async () => {
  const { api, context } = await testCompany();
  for (let count = 0; count < 60; count += 1) paidOutLoan(context);
  const listed = async (query: string) => (await api.get<{ loans: Loan[] }>(`/api/mf/loans?${query}`)).loans.length;
  // Without a limit the 60 loans come back uncut. The third query types the loan number in lower
  // case, which has to match as well.
  expect([await listed(''), await listed('limit=20'), await listed('limit=20&q=ln-00007')]).toEqual([60, 20, 1]);
  expect(await listed(`search=${clients.latest(context, 1)[0]?.clientNumber}`)).toBe(1);
});

it("values collateral by its latest revaluation, for its own branch's members only", async () => {
  const { api, context, member, loan, loanId, applicationId, addMember } = await lender();
  const item = { loanId, applicationId, status: 'pending_valuation', type: 'other', description: 'Sofa' };
  const { collateralId } = collateral.insert(context, { ...item, estimatedValue: 900_000 });
  const path = '/api/mf/collateral-revaluations';
  const valuation = { collateralId, valuedByUserId: member.userId, reason: 'Worn', valuationDate: today() };
  await api.post(path, { ...valuation, newValue: 700_000 });
  // Entered second but dated 30 days earlier, so it must not displace the valuation of today: the
  // date of valuation decides, not the order of entry.
  await api.post(path, { ...valuation, newValue: 800_000, valuationDate: addDays(today(), -30) });
  expect((await loan()).collateralValue).toBe(700_000);
  expect(collateral.get(context, collateralId).valuedAt).toBe(today());
  const logged = changeLog.list(context).map(({ entityType, entityLabel }) => [entityType, entityLabel]);
  expect(logged).toContainEqual(['revaluation', 'Sofa']);

  const outsider = addMember({ roles: ['branch_manager'], accessAllBranches: false, branchIds: [] });
  // A member outside the branch is told that the collateral is not found, even when the id is
  // right.
  await expect(outsider.api.get(`${path}?collateralId=${collateralId}`)).rejects.toMatchObject({ status: 404 });
});

describe('a late loan', () => {
  it('bears its penalty once, which is waived in part and paid first', async () => {
    const { api, path, loan, pay, updatePar } = await lender(lateBy(10));
    // Ten days late falls in the class up to 30 days, whose provision is 5 percent here.
    expect(await loan()).toMatchObject({ daysInArrears: 10, dueNowAmount: 212_000, provisionRate: 0.05 });
    await updatePar();
    // Run twice on purpose: the flat penalty of 5,000 may be charged only once.
    await updatePar();
    expect((await loan()).accruedPenalty).toBe(5000);
    await expect(api.post(`${path}/waive-penalty`, { amount: 6000, reason: 'Ill' })).rejects.toMatchObject({
      status: 409,
    });
    await api.post(`${path}/waive-penalty`, { amount: 2000, reason: 'Ill' });
    // After the waiver 3,000 is left, and another update must not charge the waived 2,000 again.
    await updatePar();
    // 215,000 is just enough for the penalty of 3,000, then 12,000 interest, then 200,000
    // principal.
    expect(await pay(215_000)).toMatchObject({
      penaltyApplied: 3000,
      interestApplied: 12_000,
      principalApplied: 200_000,
    });
  });

  // The flat penalty is charged once for the loan. Per instalment, with 7 days of grace, the ones
  // 35 and 21 days late are charged and the one at exactly 7 is not, which makes 10,000. The
  // percentages come to four charges of 1 percent, on an instalment of 212,000 or on its principal
  // of 200,000.
  it.each<[LoanChoices['product'], number]>([
    [{ penaltyType: 'flat' }, 5000],
    [{ penaltyType: 'flat_per_installment', penaltyGraceDays: 7 }, 10_000],
    [{ penaltyType: 'percentage_arrears', penaltyValue: 1 }, 4 * 2120],
    [{ penaltyType: 'percentage_principal', penaltyValue: 1 }, 4 * 2000],
  ])('of %j is charged %i when its instalments are 35, 21 and 7 days late', async (penalty, total) => {
    const late = lateBy(35);
    const { loan, updatePar } = await lender({ ...late, product: { ...late.product, ...penalty } });
    await updatePar();
    // The second update on the same day must leave the total as it is.
    await updatePar();
    expect((await loan()).accruedPenalty).toBe(total);
  });

  // The limit lies between the two rows: money that comes at 30 days late is an ordinary
  // repayment, while at 35 it counts as recovered.
  it.each([
    [35, 50_000],
    [30, undefined],
  ])('counts what is repaid %i days late as recovered: %s', async (daysLate, recoveredAmount) => {
    const { loan, pay, reverse } = await lender(lateBy(daysLate));
    const payment = await pay(50_000);
    expect((await loan()).recoveredAmount).toBe(recoveredAmount);
    await reverse(payment);
    expect((await loan()).recoveredAmount).toBeUndefined();
  });

  it('has recovered the same in whatever order the repayments of a day are entered', async () => {
    const { loan, pay, reverse } = await lender(lateBy(35));
    const whole = await pay(212_000);
    // The 212,000 has cleared the instalment that was 35 days late, and the next is only 21 days
    // late. The 50,000 still counts as recovered, because it came on the same day.
    await pay(50_000);
    expect((await loan()).recoveredAmount).toBe(262_000);
    await reverse(whole);
    await pay(212_000);
    // Now the 50,000 comes first and the 212,000 after it, and the sum has to be the same.
    expect((await loan()).recoveredAmount).toBe(262_000);
  });

  it('keeps what it had recovered before this was counted, also from an old backup', async () => {
    const { context, loanId, loan, pay } = await lender(lateBy(35));
    await pay(50_000);
    // Without recoveredAmount the record looks as it did before that figure was kept.
    const { recoveredAmount, ...older } = loans.get(context, loanId);
    const data = JSON.stringify(older);

    const sqlite = new DatabaseSync(':memory:');
    sqlite.exec('CREATE TABLE records (tenant_id, collection, data)');
    const add = sqlite.prepare(`INSERT INTO records VALUES ('t', 'mf-loans', ?)`);
    add.run(data);
    // A loan whose data has no terms cannot be played again, so the upgrade has to leave its 7,000
    // untouched.
    add.run('{"events":[{"paymentId":"without terms"}],"recoveredAmount":7000}');
    upgradeData(sqlite, '.data');
    const stored = sqlite.prepare(`SELECT data ->> '$.recoveredAmount' AS amount FROM records`).all();
    expect(stored).toEqual([{ amount: recoveredAmount }, { amount: 7000 }]);

    // The row is deleted first, so that what is read afterwards can only have come from the
    // backup.
    context.db.run(`DELETE FROM records WHERE id = ?`, loanId);
    const backup = backupOfSnapshot({ microfinance_mf_loans: [{ cells: { id: loanId, trashed: 0, data } }] });
    await restoreTables(context, backup, ['microfinance_mf_loans']);
    expect((await loan()).recoveredAmount).toBe(50_000);
  });

  it('is written off by the policy, and what comes in after is income', async () => {
    const { api, loan, books, balance, pay, updatePar } = await lender(lateBy(10));
    // The loan is 10 days late and the limit is 9, so the next update writes it off.
    await api.patch('/api/tenants/settings', { mfAutoWriteoffDays: 9 });
    await updatePar();
    expect(balance(ACCOUNT.badDebts)).toBe(600_000);
    await pay(100_000);
    expect(await loan()).toMatchObject({ status: 'written_off', recoveredAmount: 100_000 });
    // The principal of 600,000 already left client loans for bad debts, so the 100,000 is income
    // on top of the fee of 12,000 and does not push client loans below zero.
    expect(books()).toEqual([0, 112_000]);
    expect((await api.get<Dashboard>('/api/mf/dashboard')).portfolio.grossLoanPortfolio).toBe(0);
  });

  it('has one case, which a kept promise resolves', async () => {
    const { api, loanId, member, pay } = await lender(lateBy(10));
    const opening = { loanId, assignedOfficerUserId: member.userId, priority: 'medium' };
    const { caseId } = await api.post<CollectionCase>('/api/mf/collections/cases', opening);
    // While a case is open, a second one for the same loan is refused.
    await expect(api.post('/api/mf/collections/cases', opening)).rejects.toMatchObject({ status: 409 });
    await api.post(`/api/mf/collections/cases/${caseId}/promises`, {
      amount: 212_000,
      promisedDate: today(),
      notes: '',
    });
    await pay(212_000);
    expect(await api.get(`/api/mf/collections/cases/${caseId}`)).toMatchObject({
      case: { status: 'resolved', arrearsAmount: 0 },
      loan: { ptpStatus: 'kept' },
    });

    // The first case is resolved, so a new one may be opened, and then reopening the old one must
    // fail, or the loan would have two.
    await api.post('/api/mf/collections/cases', opening);
    const reopening = { ...opening, status: 'open', editReason: 'Late again' };
    expect((await api.send('PUT', `/api/mf/collections/cases/${caseId}`, reopening)).status).toBe(409);
  });

  it('is judged by its promise alike when an earlier repayment is entered or reversed after it', async () => {
    const { api, loanId, member, loan, pay, reverse } = await lender(lateBy(35));
    const slip = await pay(40_000, 5);
    const opening = { loanId, assignedOfficerUserId: member.userId, priority: 'medium' };
    const { caseId } = await api.post<CollectionCase>('/api/mf/collections/cases', opening);
    const sameDay = await pay(10_000);
    const promise = { amount: 50_000, promisedDate: today(), notes: '' };
    await api.post(`/api/mf/collections/cases/${caseId}/promises`, promise);
    await pay(60_000, 3);
    // The 60,000 is entered after the promise but dated three days before it, so it does not
    // count. Of the same day only the 10,000 is there, and that came before the promise.
    expect((await loan()).ptpStatus).toBe('pending');
    await reverse(slip);
    // Reversing the payment of five days ago changes nothing either way; these 50,000 alone keep
    // the promise.
    const kept = await pay(50_000);
    expect((await loan()).ptpStatus).toBe('kept');

    await reverse(sameDay);
    await reverse(kept);
    // Only Date is faked, so that timers and the requests that rely on them still run.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + DAY_MS });
    onTestFinished(() => void vi.useRealTimers());
    // With both payments of the promise day reversed, nothing has come since, and the promised day
    // is now over.
    expect((await loan()).ptpStatus).toBe('broken');
    await pay(50_000);
    // The full amount on a later day still keeps the promise, although the 10,000 from before it
    // has been reversed and can no longer be taken off.
    expect((await loan()).ptpStatus).toBe('kept');
  });

  it('gets the documents that are true of it, and is demanded in parts that add up', async () => {
    const late = lateBy(10);
    const withFees = { ...late, product: { ...late.product, feeCollectionMethod: 'amortized' } as const };
    const { api, loanId, applicationId, pay, updatePar } = await lender(withFees);
    await updatePar();
    const request = { loanId, documentType: 'demand_letter_1' };
    const { content = '' } = await api.post<GeneratedDocument>('/api/mf/loan-documents/generate', request);
    // Principal, interest, a third of the 12,000 fee and the penalty add up to 221,000. The last
    // figure is the whole debt: 600,000, 36,000, 12,000 and 5,000.
    expect(content.match(/(?<=: +TSh )\S+$/gm)).toEqual(['200,000', '12,000', '4,000', '5,000', '221,000', '653,000']);

    const { guarantorId } = await api.post<Guarantor>('/api/mf/guarantors', { ...GUARANTOR, applicationId });
    await api.patch(`/api/mf/guarantors/${guarantorId}/status`, { status: 'released' });
    await pay(50_000);
    const refused = [];
    for (const documentType of LOAN_DOCUMENT_TYPES) {
      const response = await api.send('POST', '/api/mf/loan-documents/generate', { loanId, documentType });
      if (response.ok) expect(await response.text()).not.toMatch(/undefined|NaN/);
      else refused.push(documentType);
    }
    // The loan is not repaid and its only guarantor has been released, so these two documents
    // would state something untrue. The others must come out without a gap in their text.
    expect(refused).toEqual(['noc_certificate', 'guarantor_agreement']);
  });
});

describe('reminders', () => {
  // Sets up a sandbox gateway, sends a reminder and returns two steps: payLink has the sandbox
  // confirm the payment, and check reconciles the link with it. The link takes its amount when the
  // reminder is sent, so later payments in cash do not change it.
  async function withLink(choices?: LoanChoices, given?: SignedIn) {
    const company = await lender(choices, given);
    const { api, loanId } = company;
    const gateway = {
      provider: 'azampay',
      mode: 'sandbox',
      credentials: { appName: 'a', clientId: 'b', clientSecret: 'c' },
    };
    await api.post('/api/payments/gateways/credentials', gateway);
    await api.post('/api/payments/gateways/credentials/verify', gateway);
    const reminder = { loanId, channel: 'whatsapp' };
    const { paymentLink } = await api.post<{ paymentLink: string }>('/api/mf/payment-links/send-reminder', reminder);
    const { links } = await api.get<{ links: PaymentLink[] }>(`/api/mf/payment-links?loanId=${loanId}`);
    const check = () => api.post<PaymentLink>('/api/mf/payment-links/reconcile', { linkId: links[0]?.linkId });
    return { ...company, check, payLink: () => decideInSandbox(new URL(paymentLink).pathname, 'pay') };
  }

  it('carry a link that makes one repayment and no advance', async () => {
    const product = { interestMethod: 'declining_balance' } as const;
    const { loan, balance, check, payLink } = await withLink({ amount: 1_200_000, duration: 6, product });
    // The level instalment for 1,200,000 over 6 months at 2 percent a month on the declining
    // balance, rounded to whole shillings.
    expect(await check()).toMatchObject({ status: 'pending', amount: 214_231 });
    await payLink();
    // Paid and checked twice over, yet only one repayment may come of it.
    await payLink();
    await check();
    expect(await check()).toMatchObject({ status: 'paid' });
    expect((await loan()).totalRepaid).toBe(214_231);
    expect(balance(ACCOUNT.customerDeposits)).toBe(0);
  });

  it('hold for review what is paid after the loan has ended', async () => {
    const { balance, check, pay, payLink } = await withLink();
    await pay(636_000);
    await payLink();
    expect(await check()).toMatchObject({ status: 'needs_review' });
    // The loan is already repaid by the 636,000 in cash, so the 212,000 is held as a deposit,
    // which is a debt to the client and hence negative.
    expect(balance(ACCOUNT.customerDeposits)).toBe(-212_000);
  });

  it('repay with a link what is left of the loan, and hold the rest', async () => {
    const { api, loan, balance, check, pay, payLink, reverse } = await withLink({ duration: 1 });
    await pay(50_000);
    await payLink();
    expect(await check()).toMatchObject({ status: 'paid', note: expect.stringContaining('50,000') });
    // The loan comes to 612,000 in all. After 50,000 in cash it can take 562,000 from the link,
    // and the other 50,000 is held for the client.
    expect(await loan()).toMatchObject({ status: 'completed', totalRepaid: 612_000 });
    expect(balance(ACCOUNT.customerDeposits)).toBe(-50_000);

    const { payments } = await api.get<{ payments: Payment[] }>('/api/mf/payments');
    await Promise.all(payments.filter(({ method }) => method === 'mobile_money').map(reverse));
    expect(await loan()).toMatchObject({ totalRepaid: 50_000 });
    // Reversing what the link repaid reopens the loan but leaves the held 50,000 where it was.
    expect(balance(ACCOUNT.customerDeposits)).toBe(-50_000);
  });

  // After 636,000 in cash nothing of the link's 212,000 fits the loan, and after 550,000 only
  // 86,000 does. Once the cash is reversed there is room for the whole amount, so no deposit and
  // no note may be left.
  it.each([636_000, 550_000])('repay with it once %d in cash turn out to be another client’s', async (cash) => {
    const { loan, balance, check, pay, payLink, reverse } = await withLink();
    const payment = await pay(cash);
    await payLink();
    await reverse(payment);
    expect(await loan()).toMatchObject({ totalRepaid: 212_000 });
    expect(balance(ACCOUNT.customerDeposits)).toBe(0);
    expect(balance(ACCOUNT.mobileMoney)).toBe(212_000);
    const { status, note } = await check();
    expect([status, note]).toEqual(['paid', undefined]);
  });

  it('leave the same behind, whenever the cash of the days before is entered', async () => {
    const everyone: Awaited<ReturnType<typeof withLink>>[] = [];
    // Runs the five steps in differing orders and compares what is repaid and owed at the end.
    // Taking back refuses while the mistaken payment has not been entered, as there is nothing to
    // reverse yet.
    await everyOrder(
      async (company) => {
        // The link is made before the first step, so it is for 612,000 whatever order follows.
        const borrower = await withLink({ duration: 1, daysAgo: 9 }, company);
        everyone.push(borrower);
        const { pay, payLink, reverse } = borrower;
        let mistaken: Payment | undefined;
        return {
          'paid by link': payLink,
          'cash of last week': () => pay(50_000, 7),
          'cash of yesterday': () => pay(30_000, 1),
          'another client’s cash': async () => (mistaken = await pay(500_000, 2)),
          'taken back': () => (mistaken ? reverse(mistaken) : refuse(409, 'too_early', ['Not yet.', 'Bado.'])),
        };
      },
      ({ context }) => ({
        repaid: sumBy(payments.list(context, { status: 'confirmed' }), (payment) => payment.totalAmount),
        owed: sumBy(loans.list(context), (loan) => loan.outstandingPrincipal),
      }),
      120,
    );
    // The first one was only asked for its steps.
    for (const { check, balance } of everyone.slice(1)) {
      // Cash of 50,000 and 30,000 stays with the loan, so 80,000 of the 612,000 paid by link is
      // too much in each order.
      expect(await check()).toMatchObject({ status: 'paid', note: expect.stringContaining('80,000') });
      expect(balance(ACCOUNT.customerDeposits)).toBe(-80_000);
    }
  });

  it('go once a day to whoever is due, and by themselves only when switched on', async () => {
    const company = await lender(lateBy(-1));
    const { api, context } = company;
    // This second loan is not due soon, so of the two only the one due tomorrow gets a reminder.
    paidOutLoan(context);
    const sendDues = () => api.post('/api/mf/reminders/send-dues', { channel: 'whatsapp' });
    expect([await sendDues(), await sendDues()]).toEqual([{ dispatched: 1 }, { dispatched: 0 }]);

    const morningAfter = `${addDays(today(), 2)}T09:00+03:00`;
    company.runDueWork(morningAfter);
    // The instalment is a day late by then, but the switch is off, so only the reminder sent by
    // hand is there.
    expect(reminders.count(context)).toBe(1);
    const switches = { mfNotifications: { overdue_reminder: true }, mfNotificationChannels: { sms: false } };
    await api.patch('/api/tenants/settings', switches);
    company.runDueWork(morningAfter);
    expect(reminders.list(context).map(({ reminderType }) => reminderType)).toEqual(['upcoming', 'overdue']);
  });

  it('wait for SMS credits that are bought the same day', async () => {
    const company = await lender(lateBy(-1));
    const { api, context } = company;
    paidOutLoan(context, lateBy(-1));
    await api.patch('/api/tenants/settings', { mfNotifications: { overdue_reminder: true } });
    const sentAt = (time: string, balance: number) => {
      smsAccount.merge(context, { balance });
      company.runDueWork(`${addDays(today(), 2)}T${time}+03:00`);
      return reminders.count(context);
    };
    // The calls run in the order written. Without credits nothing is sent at eight, and the two
    // reminders are not given up: they go at nine, once there are credits, and are not repeated a
    // minute later.
    expect([sentAt('08:00', 0), sentAt('09:00', 50), sentAt('09:01', 50)]).toEqual([0, 2, 2]);
  });

  it('reach everyone else when one borrower asked not to be messaged', async () => {
    const { api, context } = await lender(lateBy(3));
    const { clientId } = paidOutLoan(context, lateBy(3));
    clients.update(context, clientId, { phoneNumber: '255713000111' });
    optOut(context, '255713000111', 'STOP');
    // Both borrowers are late and one has opted out. That one is passed over without stopping the
    // sending to the other.
    expect(await api.post('/api/mf/reminders/send-dues', { channel: 'whatsapp' })).toEqual({ dispatched: 1 });
  });
});

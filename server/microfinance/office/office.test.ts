import { expect, it } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import type { Complaint } from '#contract/microfinance/office/complaint.ts';
import type { FiledDocument } from '#contract/microfinance/office/filed-document.ts';
import type { AuditEntry, EodRun } from '#contract/microfinance/office/office-records.ts';
import type { SavingsAccount, SavingsTransaction } from '#contract/microfinance/office/savings.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { loans, payments } from '../loans/loan-records.ts';
import { activeBorrower } from '../testing/borrowers.ts';
import { lateBy, paidOutLoan } from '../testing/paid-out-loan.ts';

const refusal = (status: number, error: string) => ({ status, error });

async function saver() {
  const company = await testCompany();
  const { api } = company;
  const { clientId } = await activeBorrower(company);
  const terms = { clientId, accountType: 'voluntary', minimumBalance: 10_000, interestRatePerAnnum: 7.3 };
  const { savingsAccountId } = await api.post<SavingsAccount>('/api/mf/savings/accounts', terms);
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
  const runDay = (daysAgo = 0) => api.post<EodRun>('/api/mf/eod/run', { runDate: addDays(today(), -daysAgo) });
  const books = async () => JSON.stringify(await api.get('/api/accounting/reports/balance-sheet'));
  return { api, move, account, runDay, books };
}

it('runs a day once, and charges nothing twice when its record is deleted and it runs again', async () => {
  const { api, context } = await testCompany();
  paidOutLoan(context, lateBy(20));
  paidOutLoan(context);
  const run = (runDate = today()) => api.post<EodRun>('/api/mf/eod/run', { runDate });

  const first = await run();
  expect(first).toMatchObject({
    loansProcessed: 2,
    arrearsUpdated: 1,
    penaltiesAccrued: 2,
    penaltyAmount: 10_000,
    collectionCasesCreated: 1,
    errors: [],
  });
  await expect(run()).rejects.toMatchObject(refusal(409, 'eod_already_completed'));
  await expect(run(addDays(today(), 1))).rejects.toMatchObject(refusal(400, 'future_date'));

  await api.delete(`/api/mf/eod/${first.eodRunId}`);
  expect(await run()).toMatchObject({ penaltiesAccrued: 0, penaltyAmount: 0, collectionCasesCreated: 0 });
});

it('keeps the minimum balance, credits a day of interest once, and owes it all in the books', async () => {
  const { api, move, account, runDay, books } = await saver();
  await move('deposit', 100_000);
  await expect(move('withdrawal', 95_000)).rejects.toMatchObject(refusal(409, 'insufficient_balance'));
  await move('withdrawal', 40_000);

  const run = await runDay();
  expect(run.savingsInterestAccrued).toBe(12);
  await api.delete(`/api/mf/eod/${run.eodRunId}`);
  expect((await runDay()).savingsInterestAccrued).toBe(0);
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
  expect((await runDay()).savingsInterestAccrued).toBe(5 * 20 + 5 * 10);
  expect((await runDay(2)).savingsInterestAccrued).toBe(0);
});

it('holds a back-dated withdrawal against the balance of its own day', async () => {
  const { move } = await saver();
  await move('deposit', 30_000, 9);
  await move('deposit', 100_000, 2);
  await expect(move('withdrawal', 25_000, 5)).rejects.toMatchObject(refusal(409, 'insufficient_balance'));
  await move('withdrawal', 25_000, 2);
});

it('settles with the next run the interest that a late entry missed, or a reversed one earned', async () => {
  const { api, move, runDay } = await saver();
  await move('deposit', 100_000, 5);
  const mistaken = await move('deposit', 50_000, 2);
  expect((await runDay(1)).savingsInterestAccrued).toBe(5 * 20 + 2 * 10);
  await api.post(`/api/mf/savings/transactions/${mistaken.transactionId}/reverse`, { reason: 'Wrong account' });
  await move('deposit', 200_000, 3);
  expect((await runDay()).savingsInterestAccrued).toBeCloseTo(60 + 3 * 40 - 2 * 10, 1);
});

it('reverses a transaction once, and never into an overdraft', async () => {
  const { api, move, account, books } = await saver();
  const [deposit, withdrawal] = [await move('deposit', 100_000), await move('withdrawal', 40_000)];
  const reverse = ({ transactionId }: SavingsTransaction) =>
    api.post(`/api/mf/savings/transactions/${transactionId}/reverse`, { reason: 'Entered twice' });

  await expect(reverse(deposit)).rejects.toMatchObject(refusal(409, 'insufficient_balance'));
  await reverse(withdrawal);
  await expect(reverse(withdrawal)).rejects.toMatchObject(refusal(409, 'invalid_status'));
  expect((await account()).currentBalance).toBe(100_000);
  expect(await books()).toMatch(/Client Savings[^}]*100000/);
});

it.each([
  ['a first loan with nothing due', {}, 0, { creditScore: 500, riskGrade: 'D', onTimePaymentRate: null }],
  ['a loan repaid on time', {}, 636_000, { creditScore: 850, riskGrade: 'A', recommendedCreditLimit: 1_200_000 }],
  ['a loan 20 days late', lateBy(20), 0, { creditScore: 100, riskGrade: 'E', onTimePaymentRate: 0 }],
])('scores %s', async (_, choices, amount, expected) => {
  const { api, context } = await testCompany();
  const { clientId, loanId } = paidOutLoan(context, choices);
  if (amount) await api.post('/api/mf/payments', { loanId, amount, method: 'cash', paymentDate: today() });
  expect(await api.post('/api/mf/credit-reports/generate', { clientId })).toMatchObject(expected);
});

it('keeps the reason of an edit, and resolves a complaint only with a resolution', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const matter = { ...(await activeBorrower(company)), subject: 'Queue', category: 'other', description: 'Two hours' };
  await expect(
    api.post('/api/mf/complaints', { ...matter, loanId: paidOutLoan(context).loanId }),
  ).rejects.toMatchObject(refusal(400, 'loan_of_another_client'));
  const complaint = await api.post<Complaint>('/api/mf/complaints', matter);
  const resolve = (resolution: string) =>
    api.put(`/api/mf/complaints/${complaint.complaintId}`, {
      ...complaint,
      status: 'resolved',
      resolution,
      escalatedToUserId: '',
      editReason: 'Settled',
    });

  await expect(resolve(' ')).rejects.toMatchObject(refusal(400, 'resolution_required'));
  expect(await resolve('A second counter')).toHaveProperty('resolvedAt');
  const { logs } = await api.get<{ logs: AuditEntry[] }>(`/api/mf/audit-logs?entityIds=${complaint.complaintId}`);
  expect(logs.map(({ action, reason }) => [action, reason])).toEqual([
    ['updated', 'Settled'],
    ['created', undefined],
  ]);
  expect(JSON.parse(logs[0]?.previousValues ?? '')).toMatchObject({ status: 'open' });
});

it('decides on a document once', async () => {
  const company = await testCompany();
  const { clientId: entityId } = await activeBorrower(company);
  const filing = {
    entityType: 'client',
    entityId,
    documentType: 'other',
    fileName: 'Licence',
    fileUrl: 'https://example.test/a.pdf',
  };
  const path = `/api/mf/documents/${(await company.api.post<FiledDocument>('/api/mf/documents', filing)).documentId}`;
  expect(await company.api.patch(`${path}/verify`, { verifiedByUserId: 'another' })).toMatchObject({
    status: 'verified',
    verifiedByUserId: company.context.userId,
  });
  await expect(company.api.patch(`${path}/reject`, { rejectionReason: 'Blurred' })).rejects.toMatchObject(
    refusal(409, 'invalid_status'),
  );
});

it('empties the trash after 30 days, with the repayments of a loan', async () => {
  const { api, context, runDueWork } = await testCompany();
  const { loanId } = paidOutLoan(context);
  await api.post('/api/mf/payments', { loanId, amount: 1000, method: 'cash', paymentDate: today() });
  await api.send('DELETE', `/api/mf/loans/${loanId}`, { reason: 'A test entry' });

  runDueWork(`${addDays(today(), 29)}T00:00+03:00`);
  expect(await api.get('/api/mf/trash')).toMatchObject({ items: [{ resourceType: 'loan', resourceId: loanId }] });
  runDueWork(`${addDays(today(), 31)}T09:00+03:00`);
  expect(await api.get('/api/mf/trash')).toEqual({ items: [] });
  expect([...loans.listTrash(context), ...payments.listTrash(context)]).toEqual([]);
});

/*
 * Tests the office routes through the API of a fresh company for each case, so loans, settings and
 * trash do not leak between tests. Loans are mostly put straight into the store by helpers, and
 * the results are then read from the answers, the store or the ledger. Covered are end of day,
 * credit scores, complaints, filed documents and the emptying of the trash.
 */
import { expect, it } from 'vitest';
import { addDays, today } from '#contract/calendar-day.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { Complaint } from '#contract/microfinance/office/complaint.ts';
import type { FiledDocument } from '#contract/microfinance/office/filed-document.ts';
import type { AuditEntry, EodRun } from '#contract/microfinance/office/office-records.ts';
import { accountBalance } from '#server/ledger/balances.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { loans, payments } from '../loans/loan-records.ts';
import { activeBorrower } from '../testing/borrowers.ts';
import { lateBy, paidOutLoan } from '../testing/paid-out-loan.ts';

const refusal = (status: number, error: string) => ({ status, error });

it('runs a day once, and charges nothing twice when its record is deleted and it runs again', async () => {
  const { api, context } = await testCompany();
  // This loan is past the seven days that a collection case waits for; the second loan is not late
  // and only raises `loansProcessed`.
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

  // Deleting the record lifts the 409 but undoes no work. The loan keeps its penalties and its
  // open case, so the second run finds nothing to add.
  await api.delete(`/api/mf/eod/${first.eodRunId}`);
  expect(await run()).toMatchObject({ penaltiesAccrued: 0, penaltyAmount: 0, collectionCasesCreated: 0 });
});

it('judges its write-offs by the limit that holds when it is repeated', async () => {
  const { api, context } = await testCompany();
  const { loanId } = paidOutLoan(context, lateBy(20));
  const runWith = async (mfAutoWriteoffDays: number) => {
    await api.patch('/api/tenants/settings', { mfAutoWriteoffDays });
    const { eodRunId } = await api.post<EodRun>('/api/mf/eod/run', { runDate: today() });
    // Removed at once, so that the next call can run the same day under another limit.
    await api.delete(`/api/mf/eod/${eodRunId}`);
    return [loans.get(context, loanId).status, accountBalance(context, ACCOUNT.badDebts)];
  };
  // The loan is 20 days late: a limit of 9 writes it off, and 90 brings it back and clears the bad
  // debt. The third call shows that it can be written off again, and the last that 0 switches
  // automatic write-off off instead of writing off everything.
  expect(await runWith(9)).toEqual(['written_off', 600_000]);
  expect(await runWith(90)).toEqual(['active', 0]);
  expect(await runWith(9)).toEqual(['written_off', 600_000]);
  expect(await runWith(0)).toEqual(['active', 0]);
});

it.each([
  ['a first loan with nothing due', {}, 0, { creditScore: 500, riskGrade: 'D', onTimePaymentRate: null }],
  ['a loan repaid on time', {}, 636_000, { creditScore: 850, riskGrade: 'A', recommendedCreditLimit: 1_200_000 }],
  ['a loan 20 days late', lateBy(20), 0, { creditScore: 100, riskGrade: 'E', onTimePaymentRate: 0 }],
])('scores %s', async (_, choices, amount, expected) => {
  const { api, context } = await testCompany();
  const { clientId, loanId } = paidOutLoan(context, choices);
  // An amount of 0 means no payment at all. The rate is null when nothing has fallen due yet, but
  // 0 when something was due and went unpaid.
  if (amount) await api.post('/api/mf/payments', { loanId, amount, method: 'cash', paymentDate: today() });
  expect(await api.post('/api/mf/credit-reports/generate', { clientId })).toMatchObject(expected);
});

it('keeps the reason of an edit, and resolves a complaint only with a resolution', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const matter = { ...(await activeBorrower(company)), subject: 'Queue', category: 'other', description: 'Two hours' };
  // `paidOutLoan` makes its loan for a client of its own, so it does not belong to the borrower
  // who complains.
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

  // A single space counts as no resolution. The refused edit leaves no entry in the log checked
  // below.
  await expect(resolve(' ')).rejects.toMatchObject(refusal(400, 'resolution_required'));
  expect(await resolve('A second counter')).toHaveProperty('resolvedAt');
  const { logs } = await api.get<{ logs: AuditEntry[] }>(`/api/mf/audit-logs?entityIds=${complaint.complaintId}`);
  // Newest first. Only the edit carries a reason.
  expect(logs.map(({ action, reason }) => [action, reason])).toEqual([
    ['updated', 'Settled'],
    ['created', undefined],
  ]);
  // The entry holds the values from before the edit as JSON text. If they were missing, the empty
  // string would make the parse throw and fail the test.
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
  // The user id sent in the body is ignored, and the signed-in user is recorded as the one who
  // verified.
  expect(await company.api.patch(`${path}/verify`, { verifiedByUserId: 'another' })).toMatchObject({
    status: 'verified',
    verifiedByUserId: company.context.userId,
  });
  // A verified document can no longer be rejected.
  await expect(company.api.patch(`${path}/reject`, { rejectionReason: 'Blurred' })).rejects.toMatchObject(
    refusal(409, 'invalid_status'),
  );
});

it('empties the trash after 30 days, with the repayments of a loan', async () => {
  const { api, context, runDueWork } = await testCompany();
  const { loanId } = paidOutLoan(context);
  await api.post('/api/mf/payments', { loanId, amount: 1000, method: 'cash', paymentDate: today() });
  await api.send('DELETE', `/api/mf/loans/${loanId}`, { reason: 'A test entry' });

  // Due work is run as if at the given moment, here short of the 30 days, so the loan is still
  // listed. Its repayment is not listed as an item of its own.
  runDueWork(`${addDays(today(), 29)}T00:00+03:00`);
  expect(await api.get('/api/mf/trash')).toMatchObject({
    items: [{ resourceType: 'loan', resourceId: loanId, label: 'LN-00001 · Asha Mrisho' }],
  });
  runDueWork(`${addDays(today(), 31)}T09:00+03:00`);
  expect(await api.get('/api/mf/trash')).toEqual({ items: [] });
  // Checks the stores themselves, since the trash list would not show a repayment left behind.
  expect([...loans.listTrash(context), ...payments.listTrash(context)]).toEqual([]);
});

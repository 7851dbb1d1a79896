/*
 * Runs payroll from end to end against a test company, partly through the HTTP routes and partly
 * by calling the functions directly, and then reads the ledger, the documents, the exports and the
 * outbox. Many tests pay a run, cancel it and pay a replacement, because month, branch, project
 * and bank must survive that. Expected amounts are worked out by hand, mostly from a gross pay of
 * 600,000, the salary that `hire` gives unless a test sets another.
 */
import { expect, test } from 'vitest';
import { addDays, endOfMonth, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import { parseCsv } from '#contract/files/csv.ts';
import type { FinalSettlement } from '#contract/hr-payroll/final-settlement.ts';
import type { PayrollRun } from '#contract/hr-payroll/payroll-run.ts';
import { inOrder } from '#contract/in-order.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import { sumBy } from '#contract/money.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { listEntries } from '#server/ledger/journal.ts';
import { trialBalance } from '#server/ledger/statements.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { smsAccount } from '#server/sms-credits/sms-account.ts';
import { PAYSLIP_READY } from '../notifications/hr-notifications.ts';
import { switches } from '../notifications/send-notification.ts';
import { employees } from '../people/employees.ts';
import { hire, HR, processPayroll } from '../testing/staff.ts';
import { approveLeave, requestLeave } from '../time/leave.ts';
import { finalSettlement } from './final-settlement.ts';
import { cancelRun, createRun, payrollRuns, payRun, payslipsOf, processRun } from './payroll-runs.ts';
import { obligationsOf } from './remittances.ts';

const RUNS = `${HR}/payroll-runs`;

// Of the three people hired, one is terminated and one starts in April, so March pays a single
// salary.
test('a run keeps the rates it was made with, and pays only those who work that month', async () => {
  const company = await testCompany();
  const { api } = company;
  await hire(company);
  await hire(company, { status: 'terminated' });
  await hire(company, { hiredAt: '2026-04-01' });
  await api.put(`${HR}/statutory/defaults`, { sdlRate: 0.04, nssfEmployeeShare: 'not_withheld' });
  const { payrollRunId } = await api.post<PayrollRun>(RUNS, { month: '2026-03' });

  // `null` brings back the legal SDL rate, while the NSSF share, which this request leaves out,
  // stays as it was stored.
  expect(await api.put(`${HR}/statutory/defaults`, { sdlRate: null })).toMatchObject({
    sdlRate: 0.035,
    nssfEmployeeShare: 'not_withheld',
  });
  // Still 4% of 600,000, although the default has changed since. No NSSF is withheld, so only
  // 36,000 of PAYE separates gross from net.
  expect(await api.get(`${RUNS}/${payrollRunId}`)).toMatchObject({ totalSdl: 24_000, totalNetPay: 564_000 });

  await expect(api.post(RUNS, { month: '2026-03' })).rejects.toMatchObject({ error: 'payroll_run_exists' });
  await api.post(`${RUNS}/${payrollRunId}/cancel`);
  // The cancelled run no longer occupies the month, and the new one takes the current rate: 3.5%
  // of 600,000.
  expect(await api.post(RUNS, { month: '2026-03' })).toMatchObject({ totalSdl: 21_000 });
});

test('payments add up to the net pay, and only the last one reaches the books', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await hire(company, { nhifMember: true });
  const path = `${RUNS}/${(await api.post<PayrollRun>(RUNS, { month: '2026-03' })).payrollRunId}`;
  const pay = (amount: number) => api.post(`${path}/pay`, { amount });

  // The run is still a draft, and a draft takes no payment.
  await expect(pay(1)).rejects.toMatchObject({ error: 'payroll_run_not_processed' });
  await api.post(`${path}/process`);
  await pay(98_000);
  // The net pay is 498,000, so 400,000 is left after the first payment and this is one shilling
  // too much.
  await expect(pay(400_001)).rejects.toMatchObject({ error: 'amount_exceeds_outstanding' });
  // The part payment is recorded on the run alone; there is no expense yet.
  expect(documents.list(context)).toEqual([]);

  expect(await pay(400_000)).toMatchObject({ status: 'paid' });
  await expect(pay(1)).rejects.toMatchObject({ status: 409 });
  // One expense for the full net pay, not one for each payment.
  expect(documents.list(context)).toMatchObject([{ documentType: 'expense', status: 'paid', totalAmount: 498_000 }]);

  const expense = `/api/accounting/invoices/${documents.list(context)[0]?.invoiceId}`;
  const follows = { error: 'expense_follows_payroll' };
  await expect(api.delete(expense)).rejects.toMatchObject(follows);
  // Neither voiding the expense nor rewriting its lines is accepted, since either would make the
  // books differ from the run.
  for (const change of [{ status: 'voided' }, { status: 'paid', lines: [{ description: 'Wages', unitPrice: 1 }] }]) {
    await expect(api.put(expense, change)).rejects.toMatchObject(follows);
  }
});

test('a cancelled run takes its salaries and its deductions out of the books, or stays as it is', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { employeeId } = await hire(company);
  // Taken before the run exists, so that the comparisons below show whether anything was left
  // behind.
  const before = trialBalance(context);
  const run = processPayroll(company, { [employeeId]: 100_000 });
  await api.post(`${RUNS}/${run.payrollRunId}/pay`, { amount: run.totalNetPay });
  const balanceOf = (code: string) => trialBalance(context).rows.find((row) => row.accountCode === code);
  // The typed deduction stays owed: it was kept from the employee and has not been passed on.
  expect(balanceOf('2020')).toMatchObject({ netBalance: 100_000, balanceSide: 'credit' });

  // A lock dated tomorrow covers today, the day on which the run was booked.
  await api.put('/api/accounting/transaction-lock', { date: addDays(today(), 1) });
  await expect(api.post(`${RUNS}/${run.payrollRunId}/cancel`)).rejects.toMatchObject({ error: 'period_locked' });
  // The refusal came before the status was changed, so run and books still agree.
  expect(await api.get(`${RUNS}/${run.payrollRunId}`)).toMatchObject({ status: 'paid' });
  // An empty date lifts the lock.
  await api.put('/api/accounting/transaction-lock', { date: '' });
  expect(await api.post(`${RUNS}/${run.payrollRunId}/cancel`)).toMatchObject({ status: 'cancelled' });
  expect(trialBalance(context)).toEqual(before);

  // Paying, deleting or restoring the expense of a cancelled run must not bring the wages back
  // into the books.
  const expense = `/api/accounting/invoices/${documents.list(context)[0]?.invoiceId}`;
  await expect(api.put(expense, { status: 'paid' })).rejects.toMatchObject({ error: 'expense_taken_back' });
  await api.delete(expense);
  await api.post(`${expense}/restore`);
  expect(trialBalance(context)).toEqual(before);
});

// A salary typed ten times too high, in three branches. Whenever it is noticed, December and each branch end alike.
test.each(['in the draft', 'once processed', 'once paid', 'twice'])(
  'wages stay in their month and branch, corrected %s',
  async (noticed) => {
    const company = await testCompany();
    const { context } = company;
    const [mwanza, moshi] = ['Mwanza', 'Moshi'].map((name) => addBranch(context, { name }).branchId);
    await hire(company, { branchId: mwanza });
    // No branch has this id, so the head office bears this salary, and each of the three branches
    // pays one person.
    await hire(company, { branchId: 'closed long ago' });
    const { employeeId } = await hire(company, { branchId: moshi, baseSalary: 6_000_000 });
    // Changes only the employee's record. A draft picks this up when it is processed, a processed
    // run does not.
    const correct = () => employees.update(context, employeeId, { baseSalary: 600_000 });
    // Sets the clock for the work, because the day of payment falls back to today.
    const onDay = <Result>(day: string, work: () => Result) => asOf(new Date(`${day}T09:00:00Z`), work);
    const prepare = () => createRun(context, { month: '2025-12', adjustments: [] });
    const settle = (run: PayrollRun) => payRun(context, run, run.totalNetPay);

    const typed = [{ employeeId, allowanceAmount: 0, overtimeAmount: 50_000, deductionAmount: 0 }];
    const draft = onDay('2025-12-28', () => createRun(context, { month: '2025-12', adjustments: typed }));
    // Comes after `createRun` and before `processRun`, so it shows that processing recalculates
    // the draft.
    if (noticed === 'in the draft') correct();
    const processed = onDay('2025-12-28', () => processRun(context, draft));
    // The typed overtime has to survive that recalculation. The third payslip belongs to the
    // employee hired last.
    expect(processed.payslips[2]).toMatchObject({ overtimeAmount: 50_000 });
    // A mistake noticed once the run is processed means that nothing was paid in December.
    const paid = noticed === 'once processed' ? processed : onDay('2025-12-29', () => settle(processed));
    let last = paid;
    // In the case `twice` the first replacement repeats the wrong salary and only the second
    // corrects it, so the December day has to pass through two cancelled runs.
    for (const day of noticed === 'twice' ? ['2026-01-03', '2026-01-05'] : ['2026-01-03']) {
      if (noticed !== 'twice' || day === '2026-01-05') correct();
      last = onDay(day, () => {
        // Cancelling comes first, since a month accepts a new run only when its other runs are
        // cancelled.
        cancelRun(context, last);
        return settle(processRun(context, prepare()));
      });
    }

    // Without an earlier payment there is no day to take over, so the wages belong to January,
    // when they were first paid.
    const month = noticed === 'once processed' ? '2026-01' : '2025-12';
    // The ledger counts in cents, hence the division by 100. Months in which a branch moved
    // nothing are left out, so a remainder of a cancelled run would show up as an extra row or a
    // higher sum. The replacement runs have no typed overtime, which makes the three branches
    // equal.
    expect(
      context.db.all(
        `SELECT substr(day, 1, 7) AS month, branch_id AS branch, sum(debit) / 100 AS moved FROM ledger_sums
         WHERE tenant_id = ? GROUP BY 1, 2 HAVING sum(debit) > 0 ORDER BY 2`,
        company.tenantId,
      ),
    ).toEqual(
      [company.branchId, mwanza, moshi].toSorted(inOrder).map((branch) => ({ month, branch, moved: 1_200_000 })),
    );
  },
);

// 620,000 less three of 31 days is 560,000: NSSF 56,000, PAYE 8% of the 234,000 above 270,000, SDL 19,600, WCF 2,800.
test.each(['before they were paid', 'after they were paid'])(
  'three days not worked come off the payslip, the returns and the books, noticed %s',
  async (noticed) => {
    const company = await testCompany();
    const { api, context } = company;
    const { employeeId } = await hire(company, { baseSalary: 620_000 });
    // Days not worked are entered as a negative allowance, which lowers the gross pay itself and
    // with it NSSF, PAYE and the levies. A deduction would lower only the net pay.
    const absent = [{ employeeId, allowanceAmount: -60_000 }];
    const run = async (adjustments: typeof absent) => {
      const { payrollRunId, totalNetPay: amount } = await api.post<PayrollRun>(RUNS, { month: '2026-03', adjustments });
      await api.post(`${RUNS}/${payrollRunId}/process`);
      await api.post(`${RUNS}/${payrollRunId}/pay`, { amount, payDate: '2026-03-31' });
      return payrollRunId;
    };
    // The full month is paid and cancelled first, so the figures below also prove that nothing of
    // it remains.
    if (noticed === 'after they were paid') await api.post(`${RUNS}/${await run([])}/cancel`);
    const payrollRunId = await run(absent);

    const exported = async (type: string) =>
      parseCsv(await (await api.send('GET', `${RUNS}/${payrollRunId}/exports/${type}`)).text())[1]?.slice(4);
    // Gross, NSSF, taxable pay and PAYE: 560,000 less 56,000 is 504,000, and 8% of 234,000 is
    // 18,720.
    expect(await exported('paye')).toEqual(['560000', '56000', '504000', '18720']);
    // The employee's 56,000 and the employer's 56,000 make 112,000.
    expect(await exported('nssf')).toEqual(['560000', '56000', '56000', '112000']);
    // 560,000 less 56,000 and 18,720.
    expect(payslipsOf(context, employeeId)[0]?.payslip).toMatchObject({ grossPay: 560_000, netPay: 485_280 });
    const balances = trialBalance(context).rows.map(({ accountCode, netBalance }) => [accountCode, netBalance]);
    // The levies are 19,600 and 2,800. Together with the employer's 56,000 they make 78,400.
    expect(Object.fromEntries(balances)).toMatchObject({
      [ACCOUNT.bank]: 485_280,
      [ACCOUNT.payePayable]: 18_720,
      [ACCOUNT.pensionPayable]: 112_000,
      [ACCOUNT.payrollLeviesPayable]: 22_400,
      [ACCOUNT.salaries]: 560_000,
      [ACCOUNT.employerContributions]: 78_400,
    });
  },
);

test('payslips by SMS reach everybody, or nobody where somebody has no e-mail address', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await hire(company, { phone: '0754 000 111', email: 'asha@example.test' });
  // No e-mail address, so this employee can be reached by SMS only.
  const { employeeId } = await hire(company, { phone: '0754 000 222' });
  const { payrollRunId } = processPayroll(company);
  switches.merge(context, { [PAYSLIP_READY.key]: true });
  smsAccount.merge(context, { balance: 1 });
  const send = () => api.post(`${RUNS}/${payrollRunId}/send-payslips`);
  await expect(send()).rejects.toMatchObject({ message: expect.stringContaining('2 are needed and 1 are left') });
  // The employee with an e-mail address got nothing either: the credits are checked before the
  // first message leaves.
  expect(context.outbox.messages()).toEqual([]);
  employees.update(context, employeeId, { email: 'juma@example.test' });
  // The balance is still 1. Now that both have an address, the lack of credits no longer stops the
  // batch.
  expect(await send()).toMatchObject({ sent: 2 });
});

test('wages approved after the month are booked on the day on which they were paid, unless it is locked', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await hire(company);
  const { payrollRunId, totalNetPay: amount } = processPayroll(company);
  const pay = (payDate: string) => api.post(`${RUNS}/${payrollRunId}/pay`, { amount, payDate });
  await api.put('/api/accounting/transaction-lock', { date: '2026-02-01' });
  // The day falls in the locked period. The payment is refused as a whole, so the run can still be
  // paid below.
  await expect(pay('2026-01-30')).rejects.toMatchObject({ error: 'period_locked' });
  await pay('2026-02-27');
  expect(documents.list(context)).toMatchObject([{ issueDate: '2026-02-27' }]);
});

test('a payslip tells the branch that has paid it, also after a transfer', async () => {
  const company = await testCompany();
  const { context } = company;
  const moshi = addBranch(context, { name: 'Moshi' }).branchId;
  const { employeeId } = await hire(company);
  const run = processPayroll(company);
  expect(run.payslips).toMatchObject([{ branchId: company.branchId }]);
  // Transferred after processing but before payment, so the new branch bears the pay.
  employees.update(context, employeeId, { branchId: moshi });
  const paid = payRun(context, run, run.totalNetPay);
  // Moving back after the payment must not change the stored payslip.
  employees.update(context, employeeId, { branchId: company.branchId });
  expect(payrollRuns.get(context, paid.payrollRunId).payslips).toMatchObject([{ branchId: moshi }]);
  expect(documents.list(context)).toMatchObject([{ branchId: moshi }]);
});

test('a corrected run keeps the project and the bank that Accounting has chosen for its wages', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await hire(company);
  const pay = (run: PayrollRun) => payRun(context, run, run.totalNetPay);
  const { project } = await api.post<{ project: { projectId: string } }>('/api/teamwork/projects', { name: 'Bridge' });
  const paid = pay(processPayroll(company));
  // The salaries and the deductions are separate entries, and both are given the project.
  for (const { journalEntryId } of listEntries(context)) {
    await api.post('/api/teamwork/projects/cost-entries/retag', {
      journalEntryIds: [journalEntryId],
      projectId: project.projectId,
    });
  }
  const [expense] = documents.list(context);
  // Replaces the bank transfer that a first payment uses, so that the replacement has something to
  // take over.
  await api.put(`/api/accounting/invoices/${expense!.invoiceId}`, { paymentMethod: 'cash' });
  // Sets are compared without regard to order, and only posted entries are read, so the cancelled
  // run does not count.
  const costs = () =>
    new Set(listEntries(context, { status: 'posted' }).map(({ lines, projectId }) => ({ lines, projectId })));
  const before = costs();
  cancelRun(context, paid);
  pay(processPayroll(company));
  expect(costs()).toEqual(before);
});

test('whoever was paid stays on record for a correction, until one has left them out', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await hire(company);
  const { employeeId } = await hire(company);
  const pay = (run: PayrollRun) => payRun(context, run, run.totalNetPay);
  const remove = () => api.delete(`${HR}/employees/${employeeId}`);

  const paid = pay(processPayroll(company));
  await expect(remove()).rejects.toMatchObject({ error: 'employee_was_paid' });
  cancelRun(context, paid);
  // Cancelling alone does not free the record, because the person is still needed for the
  // corrected run.
  await expect(remove()).rejects.toMatchObject({ error: 'employee_was_paid' });
  // Leaves the person out of the next run. Once that run is paid it is the month's last paid one,
  // and the record can go.
  employees.update(context, employeeId, { status: 'terminated' });
  pay(processPayroll(company));
  await remove();
  expect(employees.find(context, employeeId)).toBeUndefined();
});

test('wages that are paid anew after their month was locked are booked today, and say so', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await hire(company);
  const run = await api.post<PayrollRun>(RUNS, { month: '2026-03' });
  payRun(context, processRun(context, run), run.totalNetPay, '2026-03-30');
  // Cancelled while March is still open; after the lock below this would be refused.
  await api.post(`${RUNS}/${run.payrollRunId}/cancel`);
  await api.put('/api/accounting/transaction-lock', { date: '2026-04-01' });
  const next = await api.post<PayrollRun>(RUNS, { month: '2026-03' });
  await api.post(`${RUNS}/${next.payrollRunId}/process`);
  // No day is given and the former one is locked, so payment falls back to today.
  expect(await api.post(`${RUNS}/${next.payrollRunId}/pay`, { amount: next.totalNetPay })).toMatchObject({
    payDate: today(),
  });
  expect(documents.list(context, { status: 'paid' })).toMatchObject([{ issueDate: today() }]);
});

test('a statutory file holds the figures of the run and no formula', async () => {
  const company = await testCompany();
  // A spreadsheet would run a cell that starts with an equals sign.
  await hire(company, { fullName: '=HYPERLINK(1)', taxId: '111-222-333' });
  const { payrollRunId } = processPayroll(company);
  const csv = await (await company.api.send('GET', `${RUNS}/${payrollRunId}/exports/paye`)).text();
  // The apostrophe in front makes a spreadsheet read the name as text.
  expect(csv).toContain(",'=HYPERLINK(1),");
  expect(parseCsv(csv)[1]?.slice(3)).toEqual(['111-222-333', '600000', '60000', '540000', '24000']);
});

test('a levy schedule adds up to the levy of the run, and the bank list leaves out who is paid nothing', async () => {
  const company = await testCompany();
  const { api, context } = company;
  // Salaries chosen so that rounding shows: WCF at 0.5% is 1,667 for each person alone, which
  // makes 5,001, while the run owes 5,000.
  for (const baseSalary of [333_333, 333_333, 333_333]) await hire(company, { baseSalary, mobileMoneyNumber: '0754' });
  const { employeeId } = await hire(company);
  // Unpaid leave for the whole of March leaves the fourth employee without pay.
  const away = { leaveType: 'unpaid', startDate: '2026-03-01', endDate: '2026-03-31' } as const;
  approveLeave(context, requestLeave(context, employees.get(context, employeeId), away), {});

  const run = await api.post<PayrollRun>(RUNS, { month: '2026-03' });
  const exported = async (type: string) =>
    parseCsv(await (await api.send('GET', `${RUNS}/${run.payrollRunId}/exports/${type}`)).text()).slice(1);
  expect(run).toMatchObject({ totalBaseSalary: 999_999, totalSdl: 35_000, totalWcf: 5000 });
  for (const [type, total] of [
    ['sdl', run.totalSdl],
    ['wcf', run.totalWcf],
  ] as const) {
    // The last column holds each employee's levy, and these must add up exactly to what the run
    // reports.
    expect(sumBy(await exported(type), (row) => Number(row.at(-1)))).toBe(total);
  }
  // The three who are paid; the one on unpaid leave is not listed.
  expect(await exported('bank')).toHaveLength(3);
});

test.each([
  ['2020-01-01', 5],
  ['2026-03-19', 0],
])('who was hired on %s, took two days and leaves on 31 March is owed %d days of leave', async (hiredAt, days) => {
  // From January to March 7 days are earned, and 2 taken leave 5. Whoever started on 19 March has
  // taken more than was earned, and the balance stops at zero instead of reducing the settlement.
  // Seven days are worth 120,000.
  const company = await testCompany();
  const employee = await hire(company, { baseSalary: 520_000, hiredAt });
  const taken = { leaveType: 'annual', startDate: '2026-03-20', endDate: '2026-03-21' } as const;
  approveLeave(company.context, requestLeave(company.context, employee, taken), {});
  expect(
    await company.api.post(`${HR}/employees/${employee.employeeId}/final-settlement`, {
      terminationDate: '2026-03-31',
    }),
  ).toMatchObject({ accruedLeavePay: Math.round((days / 7) * 120_000) });
});

test('a settlement in the new year names the days that are left of the old one, unless the days were typed', async () => {
  const company = await testCompany();
  const employee = await hire(company, { hiredAt: '2025-01-01' });
  const { employeeId } = employee;
  const notesOf = async (terms: object) =>
    (await company.api.post<FinalSettlement>(`${HR}/employees/${employeeId}/final-settlement`, terms)).notes.join(' ');
  // The 28 days of 2025 and the 2 earned in January make the 30 that may be entered instead.
  expect(await notesOf({ terminationDate: '2026-01-31' })).toMatch(/28 day.*2025 were not taken.*enter 30 /);
  // Typed days are taken as they are, so there is nothing to point out.
  expect(await notesOf({ terminationDate: '2026-01-31', accruedLeaveDays: 30 })).not.toContain('2025');
  // The year before is 2024, when the employee had not been hired yet.
  expect(await notesOf({ terminationDate: '2025-12-31' })).not.toContain('2024');
  // Twenty days in January are more than were earned in it.
  const taken = { leaveType: 'annual', startDate: '2026-01-02', endDate: '2026-01-21' } as const;
  // The 2 days earned in January cover part of the 20. The other 18 come off the 28 of 2025, which
  // leaves 10.
  approveLeave(company.context, requestLeave(company.context, employee, taken), {});
  expect(await notesOf({ terminationDate: '2026-01-31' })).toMatch(/10 day.*2025 were not taken.*enter 10 /);
});

test('month end prepares one draft, and not again after it was cancelled', async () => {
  const company = await testCompany();
  const { api, context } = company;
  await hire(company);
  // Saving the setting also makes the current month the first one to be looked at.
  await api.put(`${HR}/payroll-settings`, { monthEndAutoRun: true });
  const lastDay = endOfMonth(today());

  const workOn = (day: string) => company.runDueWork(`${day}T09:00:00+03:00`);
  // One day before the end the job still looks at the previous month, which lies before the
  // starting month.
  workOn(addDays(lastDay, -1));
  expect(payrollRuns.list(context)).toEqual([]);
  workOn(lastDay);
  await api.post(`${RUNS}/${payrollRuns.list(context)[0]?.payrollRunId}/cancel`);
  // Three days into the next month the job arrives at the same month again, but the stored month
  // has moved past it.
  workOn(addDays(lastDay, 3));
  // The list includes the cancelled run, so a single entry means that no second one was made.
  expect(payrollRuns.list(context)).toHaveLength(1);
});

test.each([
  ['2026-01-30', 'upcoming'],
  ['2026-02-07', 'due-soon'],
  ['2026-02-08', 'overdue'],
])("on %s January's PAYE is %s", (day, status) => {
  // The due day itself still counts as due soon, and the day after it is overdue. Without a run
  // there is no amount to show.
  expect(obligationsOf('2026-01', undefined, day)[0]).toMatchObject({ dueDate: '2026-02-07', amount: null, status });
});

test.each([
  ['2023-02-27', 'redundancy', 2, 280_000],
  ['2023-02-28', 'redundancy', 3, 420_000],
  ['2035-06-30', 'termination', 15, 1_400_000],
  ['2023-02-28', 'resignation', 3, 0],
])(
  'leaving on %s for %s is %d years and a severance of %d',
  (terminationDate, reason, yearsOfService, severancePay) => {
    // Hired on 1 March 2020, so 28 February 2023 completes the third year and the day before does
    // not. A year is worth 140,000 of severance, and the 15 years earn 1,400,000, as much as ten.
    // Resignation earns none. The other 640,000 are a month's notice of 520,000 and 120,000 for
    // seven days of leave.
    const leaver = { baseSalary: 520_000, hiredAt: '2020-03-01', accruedLeaveDays: 7, noticePeriodMonths: 1 };
    expect(finalSettlement({ ...leaver, terminationDate, reason })).toMatchObject({
      yearsOfService,
      severancePay,
      grossSettlement: severancePay + 640_000,
    });
  },
);

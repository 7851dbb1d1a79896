/*
 * Times a payroll run for 2,000 employees on the server, then typing an allowance on the slowed
 * page of the same task.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { report, slowProcessor, timeTyping } from './measure.ts';

const STAFF_SIZE = 2000;

test('a company of 2,000 employees', async ({ page, company }) => {
  for (let number = 1; number <= STAFF_SIZE; number += 1) {
    employees.insert(company.context, {
      fullName: `Mfanyakazi ${number}`,
      employeeNumber: `E${number}`,
      baseSalary: 400_000 + number * 500,
      status: 'active',
    });
  }
  const start = performance.now();
  // Taken once, with the round trip included, and not as a median.
  await company.api.post('/api/hr-payroll/payroll-runs', { month: '2026-03' });
  report('payroll run on the server', performance.now() - start, 'ms', 1000);

  await page.goto('/hr-payroll/?action=run-payroll');
  // Must be exact, or the label would also match Mfanyakazi 10, 11 and so on.
  const allowance = page.getByLabel('Allowances: Mfanyakazi 1', { exact: true });
  await expect(allowance).toBeVisible();
  await slowProcessor(page);
  await allowance.focus();
  // Six keys make four rounds, 24 times in all, held to 200 ms instead of the usual 100.
  await timeTyping(page, 'keystroke to new totals in Run Payroll', '250000', 200);
});

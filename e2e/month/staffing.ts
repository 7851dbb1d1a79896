/*
 * Hires one employee, then prepares, processes and pays a payroll, checking the net pay on the run
 * and on the printed payslip. The payment enters the month's closing cash and profit.
 */
import { expect } from '#e2e/harness/test.ts';
import type { Owner } from './owner.ts';

export async function hireDriver({ page, fill, press, save, row, look }: Owner): Promise<void> {
  await page.goto('/hr-payroll/?tab=employees');
  await press('Add Employee', page);
  await fill({ 'Full Name': 'Baraka Mushi', 'Job Title': 'Driver', 'Base Salary': '600000' });
  await save('Add Employee');
  await expect(row('Baraka Mushi')).toBeVisible();
  await look('employees');
}

/** A salary of 600,000 takes 516,000 home, and costs 684,000 with the employer's NSSF, SDL and WCF. */
export async function runAndPayPayroll({ page, dialog, press, save, act, agree, row, look }: Owner): Promise<void> {
  await page.goto('/hr-payroll/?tab=payroll&action=run-payroll');
  await save('Prepare Payslips');
  await press('Process Payroll');
  await agree();
  await expect(dialog).toBeHidden();

  await act(row('TSh 516,000'), 'View');
  await look('payroll-run');
  const [payslip] = await Promise.all([
    page.waitForEvent('popup'),
    act(dialog.getByRole('row', { name: 'Baraka Mushi' }), 'Print'),
  ]);
  await expect(payslip.locator('.ps-net')).toContainText('516,000');
  await look('printed-payslip', payslip);
  await payslip.close();

  await press('Approve Payment');
  // The confirmation has a button of the same name. Waiting for the second dialog makes `save`
  // press that one, as it works on the last dialog open.
  await expect(page.getByRole('dialog')).toHaveCount(2);
  await save('Approve Payment');
  await look('payroll');

  await page.goto('/procurement/?tab=invoices');
  await expect(row('W-17')).toBeVisible();
  // An empty table would pass this too, so the supplier's invoice is awaited first.
  await expect(row('516,000'), 'wages among the purchases').toHaveCount(0);
}

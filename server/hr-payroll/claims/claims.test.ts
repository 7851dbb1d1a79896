/*
 * Follows one claim through filing, approval, reimbursement and rejection, checking at each stage
 * what is refused and what accounting shows. All steps share one company and one claim, so their
 * order is part of the test.
 */
import { expect, test } from 'vitest';
import type { ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { documents } from '#server/accounting/documents/document-store.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { hire, HR } from '../testing/staff.ts';

const CLAIMS = `${HR}/expense-claims`;

test("a claim belongs to its employee's branch, and is booked there once, until it is rejected", async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { branchId } = addBranch(context, { name: 'Arusha' });
  const { employeeId, fullName } = await hire(company);
  const filed = await api.post<ExpenseClaim>(CLAIMS, { employeeId, amount: 85_000, description: 'Fuel' });
  const claim = `${CLAIMS}/${filed.expenseClaimId}`;
  // The employee moves to Arusha after filing, so the later checks show that the claim follows the
  // employee's branch of the moment.
  await api.put(`${HR}/employees/${employeeId}`, { fullName, branchId });

  const atHeadOffice = company.addMember({
    moduleAccess: ['hr_payroll'],
    accessAllBranches: false,
    branchIds: [company.branchId],
  });
  expect(await atHeadOffice.api.get(CLAIMS)).toEqual({ expenseClaims: [] });
  // A claim of another branch answers 404, as if it did not exist, which agrees with the empty
  // list above.
  await expect(atHeadOffice.api.post(`${claim}/approve`)).rejects.toMatchObject({ status: 404 });

  // Money goes out only after approval.
  await expect(api.post(`${claim}/reimburse`)).rejects.toMatchObject({ status: 409 });
  await api.post(`${claim}/approve`);
  await api.post(`${claim}/reimburse`);
  await expect(api.post(`${claim}/reimburse`)).rejects.toMatchObject({ status: 409 });
  // The match also fixes the length of the list, so a second booking by the refused repeat would
  // fail here.
  expect(documents.list(context)).toMatchObject([{ documentType: 'expense', totalAmount: 85_000, branchId }]);

  // Rejecting a reimbursed claim keeps its document but voids it, and the claim can't be
  // reimbursed again from there.
  await api.post(`${claim}/reject`, { rejectionReason: 'Typed wrongly' });
  expect(documents.list(context)).toMatchObject([{ status: 'voided' }]);
  await expect(api.post(`${claim}/reimburse`)).rejects.toMatchObject({ status: 409 });
});

/*
 * Handles the expense claims of employees from submission to repayment. A claim begins as
 * 'submitted', whether it comes through `submitClaim` or the route, since both build it with
 * `newClaim`. From there only the approve, reject and reimburse actions move it, within the moves
 * that the contract allows. Reimbursing books a staff expense under the claim's id, and rejecting
 * takes back what is booked under that id. The branch on the claim decides where the expense is
 * booked.
 */
import * as v from 'valibot';
import { today } from '#contract/calendar-day.ts';
import { optionalDay, optionalLongText } from '#contract/field-shapes.ts';
import type { Employee } from '#contract/hr-payroll/employee.ts';
import { claimInput, claimMoves, type ClaimInput, type ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serveCollection } from '#server/platform/serve-collection.ts';
import { statusAction } from '#server/platform/status-actions.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { HR_AREA } from '../hr-access.ts';
import { employees, ofEmployee } from '../people/employees.ts';
import { bookStaffExpense, unbookStaffExpense } from '../staff-expense.ts';

export const claims = defineCollection<ExpenseClaim, 'expenseClaimId'>({
  name: 'hr-expense-claims',
  module: 'hr_payroll',
  noun: 'expense claim',
  idField: 'expenseClaimId',
  byBranch: true,
});

function newClaim(context: TenantContext, employee: Employee, input: ClaimInput) {
  // The employee's fields are spread after the input, so they win over fields of the same name
  // sent by the client.
  return {
    ...input,
    ...ofEmployee(employee),
    branchId: employee.branchId,
    expenseDate: input.expenseDate || today(),
    claimNumber: nextNumber(context, 'CLM-'),
    status: 'submitted' as const,
    submittedByUserId: context.userId,
  };
}

export function submitClaim(context: TenantContext, employee: Employee, input: ClaimInput): ExpenseClaim {
  return claims.insert(context, newClaim(context, employee, input));
}

/** Like their wages, what they have not been paid back yet is paid where they work by then. */
export function takeClaimsAlong(context: TenantContext, { employeeId, branchId }: Employee): void {
  // Only claims still open follow the employee. Rejected and reimbursed ones keep the branch they
  // had.
  for (const { expenseClaimId } of claims.list(context, { employeeId, status: { in: ['submitted', 'approved'] } }))
    claims.update(context, expenseClaimId, { branchId });
}

/** A claim is paid back the way that the employee's salary is. */
function paymentMethodOf(context: TenantContext, employeeId: string): string {
  // Bank details win over mobile money when an employee has both. With neither, or when the
  // employee is no longer found, it is cash.
  const employee = employees.find(context, employeeId);
  if (employee?.bankName) return 'bank_transfer';
  return employee?.mobileMoneyProvider ? 'mobile_money' : 'cash';
}

function bookReimbursement(context: TenantContext, claim: ExpenseClaim): void {
  // One line carries the whole amount: a claim of 50,000 becomes quantity 1 at 50,000 with tax
  // rate 0, so nothing is added on top. The claim number in the description leads back to the
  // claim.
  bookStaffExpense(context, {
    branchId: claim.branchId,
    issueDate: claim.payDate || today(),
    customerName: claim.employeeName,
    paymentMethod: paymentMethodOf(context, claim.employeeId),
    notes: claim.reimbursementRef,
    sourceRecordId: claim.expenseClaimId,
    lines: [
      { description: `${claim.description} (${claim.claimNumber})`, quantity: 1, unitPrice: claim.amount, taxRate: 0 },
    ],
  });
}

export const claimsArea = defineArea({
  ...HR_AREA,
  routes: [
    serveCollection(claims, {
      path: '/hr-payroll/expense-claims',
      listKey: 'expenseClaims',
      filters: ['status'],
      omit: ['read', 'update', 'delete'],
      body: v.object({ ...claimInput.entries, employeeId: v.string() }),
      // The employee is looked up here, so a claim cannot be made for an unknown one. Updates are
      // not served, so this runs for new claims only and a claim keeps its number.
      prepare: (context, input) => newClaim(context, employees.get(context, input.employeeId), input),
      actions: {
        approve: statusAction(claimMoves.approve, { stamp: 'reviewed' }),
        reject: statusAction(claimMoves.reject, {
          stamp: 'reviewed',
          body: v.object({ rejectionReason: optionalLongText }),
          // Uses the same id that `bookReimbursement` gave as `sourceRecordId`; the two must stay
          // alike for the expense to be found.
          after: (context, claim) => unbookStaffExpense(context, claim.expenseClaimId),
        }),
        reimburse: statusAction(claimMoves.reimburse, {
          stamp: 'reviewed',
          body: v.object({ reimbursementRef: optionalLongText, payDate: optionalDay }),
          after: bookReimbursement,
        }),
      },
    }),
  ],
});

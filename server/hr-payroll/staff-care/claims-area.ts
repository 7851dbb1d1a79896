/*
 * Takes expense claims from submitted to approved or rejected, and from approved to reimbursed,
 * when the cost is booked as a staff expense. HR's route and the employee portal both file claims
 * through submitClaim. Later steps go through review, which lets a claim move only from the one
 * status that the step expects. Paying back therefore needs an approval first, and can be done
 * once.
 */
import * as v from 'valibot';
import { today } from '#contract/calendar-day.ts';
import type { OfEmployee } from '#contract/hr-payroll/employee.ts';
import { claimInput, type ClaimInput, type ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { optionalText } from '#contract/hr-payroll/input-fields.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply, route } from '#server/platform/route.ts';
import { defineCollection, type Changes } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { HR_AREA } from '../hr-access.ts';
import { employees, forEmployee } from '../people/employees.ts';
import { bookStaffExpense } from '../staff-expense.ts';

export const claims = defineCollection<ExpenseClaim, 'expenseClaimId'>({
  name: 'hr-expense-claims',
  noun: 'expense claim',
  idField: 'expenseClaimId',
});

/**
 * The caller has already settled who the employee is. That is spread after the input, so an
 * employeeId in the request cannot replace it. submittedByUserId is whoever sent the request,
 * which for a claim filed by HR is not the employee.
 */
export function submitClaim(context: TenantContext, employee: OfEmployee, input: ClaimInput): ExpenseClaim {
  return claims.insert(context, {
    ...input,
    ...employee,
    expenseDate: input.expenseDate || today(),
    claimNumber: nextNumber(context, 'CLM-'),
    status: 'submitted',
    submittedByUserId: context.userId,
  });
}

/**
 * Approving a claim that was rejected, for example, gives a 409 with the code claim_rejected and
 * the text "This claim is rejected, not submitted."
 */
function review(
  context: TenantContext & { params: { id: string } },
  from: ExpenseClaim['status'],
  changes: Changes<ExpenseClaim>,
): ExpenseClaim {
  const { expenseClaimId, status } = claims.get(context, context.params.id);
  if (status !== from) refuse(409, `claim_${status}`, `This claim is ${status}, not ${from}.`);
  // Holds whoever took the latest step: reimbursing puts that user in place of the one who
  // approved.
  return claims.update(context, expenseClaimId, { ...changes, reviewedByUserId: context.userId });
}

/** A claim is paid back the way that the employee's salary is. */
function paymentMethodOf(context: TenantContext, employeeId: string): string {
  const employee = employees.find(context, employeeId);
  // The bank goes first when an employee has both a bank and mobile money. Cash is the fallback,
  // also when the employee record is no longer found.
  if (employee?.bankName) return 'bank_transfer';
  return employee?.mobileMoneyProvider ? 'mobile_money' : 'cash';
}

/**
 * One line with quantity 1 and tax rate 0, so a claim of 5,000 is booked as exactly 5,000. The
 * claim's id goes along as the source, which lets the expense be traced back to it.
 */
function bookReimbursement(context: TenantContext, claim: ExpenseClaim): void {
  bookStaffExpense(context, {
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
    route('GET /expense-claims', (context) => {
      // Without a status the whole list is returned; a status that no claim has gives an empty
      // list.
      const { status } = context.query;
      return {
        expenseClaims: claims
          .list(context)
          .filter((claim) => !status || claim.status === status)
          .toReversed(),
      };
    }),

    route('POST /expense-claims', { body: v.object({ ...claimInput.entries, employeeId: v.string() }) }, (context) =>
      reply(201, submitClaim(context, forEmployee(context, context.body.employeeId), context.body)),
    ),

    route('POST /expense-claims/:id/approve', (context) => review(context, 'submitted', { status: 'approved' })),

    route('POST /expense-claims/:id/reject', { body: v.object({ rejectionReason: optionalText }) }, (context) =>
      review(context, 'submitted', { ...context.body, status: 'rejected' }),
    ),

    route('POST /expense-claims/:id/reimburse', { body: v.object({ reimbursementRef: optionalText }) }, (context) => {
      // The status changes before anything is booked. A second request finds the claim already
      // reimbursed and stops here with a 409, so the expense is not booked twice.
      const claim = review(context, 'approved', { ...context.body, status: 'reimbursed' });
      // Uses the claim as review returned it, because that one carries the reimbursementRef just
      // given, which becomes the note of the expense.
      bookReimbursement(context, claim);
      return claim;
    }),
  ],
});

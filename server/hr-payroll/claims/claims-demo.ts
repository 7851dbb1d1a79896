/*
 * Fills the demo company with three expense claims, one rejected, one approved and one left
 * undecided. Each is filed through the same API path a user's claim would take, and the decision
 * is then posted to the address that filing it returned. The employees are found by full name,
 * which is why the staff demo has to run first.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import type { ClaimInput, ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { staffDemo } from '../demo/staff-demo.ts';
import { employees } from '../people/employees.ts';

const CLAIMS = '/api/hr-payroll/expense-claims';

export const claimsDemo = defineDemo({
  name: 'hr-claims',
  needs: [staffDemo],
  async fill({ api, context }) {
    async function file(fullName: string, daysAgo: number, claim: ClaimInput): Promise<string> {
      // The spelling must match the staff demo's list. A name that isn't found gives undefined,
      // and the claim is then posted without an employee.
      const employeeId = employees.findBy(context, { fullName })?.employeeId;
      const expenseDate = addDays(today(), -daysAgo);
      const { expenseClaimId } = await api.post<ExpenseClaim>(CLAIMS, { ...claim, employeeId, expenseDate });
      return `${CLAIMS}/${expenseClaimId}`;
    }

    const taxi = await file('Peter Shayo', 9, { category: 'travel', amount: 30_000, description: 'Taxi to the port' });
    await api.post(`${taxi}/reject`, { rejectionReason: 'No receipt' });

    const fuel = await file('Juma Kondo', 6, {
      category: 'travel',
      amount: 85_000,
      description: 'Fuel on the Bagamoyo trip',
    });
    await api.post(`${fuel}/approve`);

    await file('Baraka Mwakyusa', 2, { category: 'meals', amount: 64_000, description: 'Lunch with a contractor' });
  },
});

/*
 * Checks that the portal's readers bring differently shaped server replies to one form, calling
 * profileOf and leaveOf directly with no requests made.
 */
import { expect, it } from 'vitest';
import type { LeaveReply, SelfReply } from '#contract/hr-payroll/self-service.ts';
import { leaveOf, profileOf } from './portal-data.ts';

it('reads an employee’s record under either of its names, inside the reply or as the reply itself', () => {
  const known = { fullName: 'Asha Mrisho', employeeNumber: 'EMP-7' };
  const inside = { employee: known, managerName: 'Juma', tenantName: 'Kilimanjaro', tenantId: 't1', userId: 'u1' };
  const itself = {
    displayName: 'Asha Mrisho',
    employeeNo: 'EMP-7',
    managerName: 'Juma',
    companyName: 'Kilimanjaro',
    tenantId: 't1',
    portalUserId: 'u1',
  };
  // The cast is needed because the samples hold only part of a reply. Both must give the same
  // profile, though one says tenantName and userId where the other says companyName and
  // portalUserId.
  for (const reply of [inside, itself])
    expect(profileOf(reply as SelfReply)).toMatchObject({
      employee: known,
      managerName: 'Juma',
      companyName: 'Kilimanjaro',
      tenantId: 't1',
      userId: 'u1',
    });
});

// The first row guards the use of ?? in leaveOf: with || the 0 days left would fall through to the
// allowance of 21.
it.each<[LeaveReply, number]>([
  [{ balance: { remainingAnnual: 0, annual: 21 } }, 0],
  [{ balance: { annual: 21 } }, 21],
  [{ annualBalance: 12 }, 12],
])('finds the days left in %o', (reply, left) => {
  expect(leaveOf(reply).balance?.remainingAnnual).toBe(left);
});

// The missing end date becomes the start date. The second record has no days either, so its
// single-day range counts as 1, and its null requestedDays becomes undefined.
it('reads leave with its type under the older name, and days that HR saved as text', () => {
  const served = { leaveRequestId: 'l1', type: 'annual', startDate: '2026-03-02', days: '3', requestedDays: 3 };
  const reply = {
    leaveRequests: [served, { ...served, days: undefined, requestedDays: null }],
  } as unknown as LeaveReply;
  expect(leaveOf(reply).leaveRequests).toMatchObject([
    { leaveType: 'annual', endDate: '2026-03-02', days: 3, requestedDays: 3 },
    { days: 1, requestedDays: undefined },
  ]);
});

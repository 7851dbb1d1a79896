import { expect, test } from 'vitest';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { hire, HR } from '../testing/staff.ts';
import { clockIn, clockOut } from './attendance.ts';
import { leaveBalanceOf, requestLeave } from './leave.ts';

test('a night shift belongs to its East Africa day, and saving that day keeps its clock times', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { employeeId } = await hire(company);
  clockIn(context, employeeId, {}, new Date('2026-03-02T19:00:00Z'));
  expect(() => clockIn(context, employeeId, {}, new Date('2026-03-02T20:00:00Z'))).toThrow('Already clocked in');
  clockOut(context, employeeId, {}, new Date('2026-03-03T04:05:00Z'));
  expect(clockIn(context, employeeId, {}, new Date('2026-03-03T21:30:00Z')).date).toBe('2026-03-04');

  await api.post(`${HR}/attendance`, { date: '2026-03-02', records: [{ employeeId, status: 'half' }] });
  expect(await api.get(`${HR}/attendance?date=2026-03-02`)).toMatchObject({
    attendance: [{ status: 'half', checkInTs: '2026-03-02T19:00:00.000Z', workedMinutes: 545, overtimeMinutes: 65 }],
  });
});

test('leave keeps what was first asked, and cannot be granted twice or deleted once approved, and gives its days back', async () => {
  const company = await testCompany();
  const employee = await hire(company);
  const ask = () =>
    requestLeave(company.context, employee, { leaveType: 'annual', startDate: '2026-03-02', endDate: '2026-03-06' })
      .leaveRequestId;
  const decide = (id: string, decision: string, body = {}) =>
    company.api.post(`${HR}/leave-requests/${id}/${decision}`, body);
  const [first, repeated] = [ask(), ask()];

  await expect(decide(first, 'approve', { days: '6' })).rejects.toMatchObject({ error: 'days_exceed_dates' });
  await decide(first, 'update', { endDate: '2026-03-05' });
  expect(await decide(first, 'approve', { days: '3' })).toMatchObject({
    days: 3,
    requestedDays: 5,
    requestedEndDate: '2026-03-06',
  });
  await expect(decide(repeated, 'approve')).rejects.toMatchObject({ error: 'leave_overlap' });
  await expect(decide(first, 'delete')).rejects.toMatchObject({ error: 'leave_approved' });
  await decide(repeated, 'delete');

  const daysTaken = () => leaveBalanceOf(company.context, employee, '2026-03-31').usedAnnual;
  expect(daysTaken()).toBe(3);
  await decide(first, 'reject');
  expect(daysTaken()).toBe(0);
});

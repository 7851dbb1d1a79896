/*
 * Checks which leave and bookings become calendar entries, on which day, and where each one links.
 */
import { expect, test } from 'vitest';
import { collectHrBookings } from './calendar-entries.ts';

test('approved leave gives an entry a day, and a booking links to where it came from', () => {
  const leave = {
    leaveRequestId: 'a',
    employeeName: 'Asha',
    leaveType: 'annual',
    startDate: '2026-01-31',
    endDate: '2026-02-01',
    status: 'approved',
  } as const;
  // Late evening in UTC, but already 1 February in a zone two hours ahead, as the expected booking
  // days require.
  const startsAt = '2026-01-31T22:00:00Z';
  // The pending leave, the leave booking and the undated booking must yield nothing.
  const entries = collectHrBookings(
    [leave, { ...leave, status: 'pending' }],
    [
      { kind: 'leave', startsAt },
      { title: 'Undated' },
      { bookingId: 'b', matterId: 'm', startsAt },
      { sourceId: 'c', sourceModule: 'teamwork', startsAt },
    ],
  );
  expect(entries.map(({ id, day, href }) => [id, day, href])).toEqual([
    ['leave:a:2026-01-31', '2026-01-31', '/hr-payroll/'],
    ['leave:a:2026-02-01', '2026-02-01', '/hr-payroll/'],
    ['booking:b', '2026-02-01', '/attorneys/'],
    ['booking:c', '2026-02-01', '/teamwork/'],
  ]);
});

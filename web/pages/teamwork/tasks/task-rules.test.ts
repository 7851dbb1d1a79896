/*
 * Checks the pure rules behind the task pages: turning stored tasks into local ones, due filters,
 * weekly figures, timer rounding, fiscal task texts and delivery outcomes. The rules that depend
 * on the current day receive a fixed Monday instead of the clock, so the results do not change
 * with the date of the run. Stored tasks come from one small builder that each case overrides.
 */
import { expect, it } from 'vitest';
import type { ChannelReport } from '#contract/notifications/tracking-requests.ts';
import type { ListedTask } from '#contract/teamwork/task.ts';
import { amountOf, documentNumberOf, humanizeTaskNote, settledOutcome } from '../receipts/fiscal-task.ts';
import { completedPerWeek, trendSeries } from '../reports/task-figures.ts';
import { clockText, hoursFrom, hoursOn, weekOf } from '../time/time-rules.ts';
import { dueMatches, isAssignedTo, toLocalTask } from './local-task.ts';

/**
 * The day before it is a Sunday, which lets the cases below test both sides of yesterday, today
 * and the edge of a week.
 */
const MONDAY = '2026-03-02';

/**
 * Holds only a few basic fields; a case adds those its rule depends on.
 */
const stored = (fields: Partial<ListedTask>): ListedTask => ({
  taskId: 'a',
  title: 'Count',
  status: 'pending',
  ...fields,
});

it('keeps a detail only while the server agrees with it', () => {
  // Both marks are set throughout. They refine in_progress to review and high to urgent, but give
  // way once the server says completed and normal.
  const details = { inReview: true, isUrgent: true };
  expect(toLocalTask(stored({ status: 'in_progress', priority: 'high' }), details)).toMatchObject({
    status: 'review',
    priority: 'urgent',
  });
  expect(toLocalTask(stored({ status: 'completed', priority: 'normal' }), details)).toMatchObject({
    status: 'done',
    priority: 'medium',
  });
});

it('counts a task as a person’s under their employee id and their member id', () => {
  // The stored task knows only the member id. The third argument links it to an employee id, and
  // either one then matches.
  const task = toLocalTask(stored({ assignedToUserId: 'member' }), {}, { id: 'employee', name: 'Asha' });
  expect(['member', 'employee', 'other'].map((id) => isAssignedTo(task, id))).toEqual([true, true, false]);
});

it.each([
  ['week', '2026-03-09', 'todo', true],
  ['week', '2026-03-01', 'todo', false],
  ['week', '', 'todo', false],
  ['overdue', '2026-02-23', 'done', false],
  ['overdue', '2026-03-01', 'review', true],
  ['none', '', 'todo', true],
] as const)('the filter %s on a task due %s and %s: %s', (due, dueDate, status, passes) => {
  expect(dueMatches({ dueDate, status }, due, MONDAY)).toBe(passes);
});

it('counts a completion in its own week, however late the task was edited', () => {
  // 10 February falls in the second of the five weeks and counts there, despite the later edit.
  // The task without a completion time is placed by its update on 1 March, in the last week, which
  // starts on that Sunday.
  const old = toLocalTask(stored({ status: 'completed', completedAt: '2026-02-10T08:00:00Z', updatedAt: MONDAY }));
  const unstamped = toLocalTask(stored({ status: 'completed', updatedAt: '2026-03-01T08:00:00Z' }));
  expect(completedPerWeek([old, unstamped], MONDAY).map(({ count }) => count)).toEqual([0, 1, 0, 0, 1]);
  // The series is a running total: none by 28 February, one by 1 March, two by 2 March. The
  // January date lies before the series and 3 March after it, so neither counts.
  expect(trendSeries([MONDAY, '2026-03-01', '2026-01-01', '2026-03-03'], MONDAY).slice(-3)).toEqual([0, 1, 2]);
});

it('rounds the timer, and ends a week on Saturday', () => {
  // Hours are rounded to two decimals: 17 seconds is 0.0047 and gives 0, while 18 is exactly 0.005
  // and gives 0.01.
  expect([17, 18, 90, 3661].map(hoursFrom)).toEqual([0, 0.01, 0.03, 1.02]);
  // 360,061 seconds is 100 hours, 1 minute and 1 second. Hours run on past 24 instead of turning
  // into days.
  expect(clockText(360_061)).toBe('100:01:01');
  // 7 March is the Saturday of that week and counts; 8 March is the Sunday that begins the next
  // one.
  expect(
    hoursOn(
      [
        { date: '2026-03-07', hours: 2 },
        { date: '2026-03-08', hours: 5 },
      ],
      weekOf(MONDAY),
    ),
  ).toBe(2);
});

it('reads a fiscal task’s number, amount and machine note', () => {
  const description =
    'Sale (TZS 1,180,000). Auto EFD failed: tra_vfd_no_profile_configured\nManual receipt creation required.';
  // The number is found in the title in lower case and comes back in capitals.
  expect(documentNumberOf({ title: 'Fiscal receipt for inv-2025-00012', description })).toBe('INV-2025-00012');
  expect(amountOf({ description })).toBe('TZS 1,180,000');
  expect(humanizeTaskNote(description)).toMatch(
    /has no TRA VFD profile yet\. Issue the receipt in TRA and attach the PDF here\.$/u,
  );
  // A machine code without a text of its own is replaced by a general phrase, so the raw code does
  // not reach the reader.
  expect(humanizeTaskNote('Stopped by tra_vfd_expired')).toBe('Stopped by a TRA setup problem');
});

it('settles a delivery only when no channel can still follow', () => {
  // The same three results are combined into reports that differ only in which channels they name.
  const [sent, skipped, failed] = [{ status: 'sent' }, { status: 'skipped' }, { status: 'failed' }];
  const phoneless: ChannelReport = { email: sent, sms: skipped };
  expect(settledOutcome(phoneless, {})).toBeUndefined();
  expect(settledOutcome(phoneless, phoneless)).toBe('ok');
  // Both messages were sent, yet the outcome stays open because no WhatsApp result is present. The
  // next case has one, and its failure settles the matter even though the others were sent.
  expect(settledOutcome({ email: sent, sms: sent }, { email: sent, sms: sent })).toBeUndefined();
  expect(settledOutcome({ email: sent, sms: sent, whatsapp: failed }, {})).toBe('failed');
});

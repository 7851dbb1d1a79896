/*
 * Checks the wording of pay ranges and of the age of a posting, mostly at the edges.
 */
import { expect, test } from 'vitest';
import { fmtSalary, timeAgo } from './job-formats.ts';

// Covers a full range, a zero minimum, equal ends, an interval without a suffix of its own, and no
// pay.
test.each([
  [{ salaryMin: 800_000, salaryMax: 1_200_000, salaryInterval: 'month' }, 'TZS 800,000 – 1,200,000/mo'],
  [{ salaryMin: 0, salaryMax: 800_000, salaryInterval: 'month' }, 'TZS 800,000/mo'],
  [{ salaryMin: 900, salaryMax: 900, salaryCurrency: 'USD', salaryInterval: 'quarter' }, 'USD 900/quarter'],
  [{ salaryMin: null, salaryInterval: 'month' }, ''],
])('%j reads "%s"', (job, text) => {
  expect(fmtSalary(job)).toBe(text);
});

// The current time is passed in as posting time plus days, so the real clock plays no part.
test.each([
  [-1, 'Just now'],
  [0.5, 'Today'],
  [1, 'Yesterday'],
  [29, '29d ago'],
  [45, '1 mo ago'],
  [360, '1y ago'],
])('a job %d days old was posted "%s"', (days, text) => {
  const posted = '2026-01-01T00:00:00Z';
  expect(timeAgo(posted, Date.parse(posted) + days * 86_400_000)).toBe(text);
});

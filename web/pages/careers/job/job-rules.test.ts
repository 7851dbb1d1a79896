/*
 * Pins down how a slug is read from the different address forms and how similar jobs are ordered.
 */
import { expect, test } from 'vitest';
import { getSlug, similarJobs } from './job-rules.ts';

test.each([
  ['/jobs/cook?slug=driver', 'driver'],
  ['/careers/jobs/head%20cook', 'head cook'],
  ['/careers/job.html', ''],
  ['/cook/', 'cook'],
])('the slug of %s is "%s"', (address, slug) => {
  expect(getSlug(new URL(address, 'https://careers.example'))).toBe(slug);
});

// The input puts `unrelated` first, so the expected order can come only from ranking. `own`
// matches on both counts and must still be left out.
test('similar roles rank the department above the company', () => {
  const job = { publicSlug: 'own', department: 'Sales', tenantId: 'a' };
  const all = [
    job,
    { publicSlug: 'unrelated', tenantId: 'b' },
    { publicSlug: 'company', tenantId: 'a' },
    { publicSlug: 'department', department: 'Sales', tenantId: 'b' },
  ];
  expect(similarJobs(job, all).map(({ publicSlug }) => publicSlug)).toEqual(['department', 'company', 'unrelated']);
});

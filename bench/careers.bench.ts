/*
 * Times the filters of the public careers page on a board of 5,000 jobs. The jobs are generated
 * here and served in place of the API's answer, so the test stores no rows. The count on the page
 * must read 5,000 before the processor is slowed and the clicks begin.
 */
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { slowProcessor, timeSteps } from './measure.ts';

const DEPARTMENTS = ['Finance', 'Sales', 'Operations', 'Legal', 'Farming'];
const CITIES = ['Arusha', 'Dodoma', 'Mbeya', 'Mwanza'];

/**
 * Five departments and four cities share no factor, so each of the 20 pairs gets 250 jobs.
 */
const jobs = Array.from({ length: 5000 }, (_, index): PublicJob => ({
  publicSlug: `job-${index}`,
  title: `Officer ${index}`,
  tenantId: `tenant-${index % 401}`,
  tenantName: `Company ${index % 401}`,
  department: DEPARTMENTS[index % DEPARTMENTS.length],
  location: CITIES[index % CITIES.length],
  workplaceType: index % 7 === 0 ? 'remote' : 'on_site',
  employmentType: 'full-time',
  salaryMin: 400_000 + index * 100,
  salaryInterval: 'month',
  publishedAt: new Date(Date.now() - index * 600_000).toISOString(),
}));

test('filtering a board of 5,000 jobs', async ({ page }) => {
  await page.route('**/api/public/jobs', (route) => route.fulfill({ json: { jobs } }));
  await page.goto('/careers/');
  await page.getByRole('button', { name: 'Decline' }).click();
  await expect(page.locator('#resultsCount')).toContainText('5,000');
  await slowProcessor(page);

  // Each name comes twice, and its second click undoes the first: the filters pile up to four and
  // are taken off again.
  const changes = ['Finance', 'Arusha', 'Sales', 'Remote', 'Remote', 'Arusha', 'Sales', 'Finance'];
  await timeSteps(page, 'a change of filter', changes, (name) =>
    page.locator('#facets label', { hasText: name }).locator('input').click(),
  );
});

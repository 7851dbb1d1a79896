/*
 * Times typing and filtering in the attorneys workspace against large lists. The API requests for
 * those lists are intercepted in the browser and answered from arrays built here, so none of the
 * rows are stored on the server. Each test sets its routes before the first visit, waits until
 * rows show, slows the processor and only then times the keys. The last test covers the blog list
 * and the website studio.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { slowProcessor, timeSteps, timeTyping } from './measure.ts';

const STATUSES = ['open', 'intake', 'on_hold', 'closed'];

const many = <Row>(length: number, make: (index: number) => Row) => Array.from({ length }, (_, index) => make(index));

/**
 * The keys serve both as the last part of the API path and as the name of the field in the reply,
 * so renaming one changes both.
 */
const LISTS = {
  clients: many(5000, (index) => ({
    clientId: `client-${index}`,
    displayName: `Mteja ${index}`,
    clientKind: 'person',
    phone: String(255_712_000_000 + index),
  })),
  matters: many(5000, (index) => ({
    matterId: `matter-${index}`,
    matterNo: `CASE-${index}`,
    title: `Mteja ${index} v Mdaiwa ${index}`,
    clientId: `client-${index}`,
    status: STATUSES[index % STATUSES.length],
  })),
  parties: many(10_000, (index) => ({ partyId: `party-${index}`, name: `Mdaiwa wa Mteja ${index}`, kind: 'org' })),
};

for (const section of ['dashboard', 'matters', 'clients', 'parties']) {
  test(`${section} with 5,000 cases, 5,000 clients and 10,000 parties, on a slow processor`, async ({
    page,
    company: _company,
  }) => {
    for (const [name, rows] of Object.entries(LISTS)) {
      // Matches the list with or without a query, but not a longer path such as
      // /api/attorneys/matters/matter-1.
      await page.route(new RegExp(`/api/attorneys/${name}(\\?|$)`, 'u'), (route) => {
        // A missing limit gives Number(null), which is 0 and becomes undefined, so slice returns
        // the whole list; limit=50 returns the first 50 rows.
        const limit = Number(new URL(route.request().url()).searchParams.get('limit')) || undefined;
        return route.fulfill({ json: { [name]: rows.slice(0, limit) } });
      });
    }
    await page.goto(`/attorneys/?tab=${section}`);
    const main = page.getByRole('main');
    await main.getByRole('searchbox').fill('m');
    await expect(main.getByText('Mteja').first()).toBeVisible();
    await slowProcessor(page);

    // The field already holds 'm', so these keys complete 'mteja1'.
    await timeTyping(page, `Keystroke in the search (${section})`, 'teja1');
    if (section !== 'matters') return;
    // Clears the search, or the status filter would be timed on the rows that 'mteja1' left.
    await main.getByRole('searchbox').fill('');
    const filter = main.getByRole('combobox', { name: 'Status' });
    await timeSteps(page, 'Status filter', STATUSES, (status) => filter.selectOption(status));
  });
}

test('2,000 posts and a site of 30 pages, on a slow processor', async ({ page, company: _company }) => {
  const posts = many(2000, (index) => ({
    postId: `post-${index}`,
    title: `Makala ${index}`,
    slug: `makala-${index}`,
    status: 'published',
  }));
  const pages = many(30, (index) => ({ pageId: `page-${index}`, title: `Ukurasa ${index}` }));
  await page.route('**/api/attorneys/blog-posts', (route) => route.fulfill({ json: { posts } }));
  await page.route('**/api/attorneys/public-sites', (route) =>
    route.fulfill({ json: { site: { slug: 'x', website: { pages } } } }),
  );
  await page.route('**/api/attorneys/firm-site/**', (route) => route.fulfill({ contentType: 'text/html', body: '' }));

  await page.goto('/attorneys/?tab=blog');
  await expect(page.getByText('Makala 0')).toBeVisible();
  await page.getByRole('main').getByRole('searchbox').focus();
  await slowProcessor(page);
  await timeTyping(page, 'Keystroke in the search (blog)', 'makal');

  await page.goto('/attorneys/?tab=website');
  await page.locator('summary', { hasText: 'Identity' }).click();
  await page.locator('summary', { hasText: 'Pages' }).click();
  await page.getByLabel('Firm name').focus();
  await timeTyping(page, 'Keystroke in the website studio', 'makal');
});

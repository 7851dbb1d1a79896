import type { Page } from '@playwright/test';
import { press, topDialog } from '#e2e/harness/controls.ts';
import { MODULE_TOURS, visitSections } from '#e2e/harness/sections.ts';
import { expect, test } from '#e2e/harness/test.ts';

const isData = ({ pathname }: URL) => pathname.startsWith('/api/') && pathname !== '/api/auth/session';

const REASON = 'The server is down.';

const failEveryRead = (page: Page) =>
  page.route(isData, (route) => route.fulfill({ status: 500, json: { message: REASON } }));

/** Sections whose figures are worked out from what is typed, and need no read. */
const SELF_CONTAINED = new Set(['calculator', 'contract/trace']);

/** Whatever claims to know something, though nothing could be read. */
async function falseClaims(page: Page): Promise<string[]> {
  const main = page.locator('main');
  const claims = [
    main.locator('.empty-state:not(.load-failure *)').filter({ hasText: /^(No|Nothing)\b/ }),
    main.locator('.kpi-value').filter({ hasText: /\d/ }),
    main.getByText(/TSh 0\b/),
  ];
  return (await Promise.all(claims.map((claim) => claim.allInnerTexts()))).flat();
}

for (const tour of MODULE_TOURS) {
  test(`no section of ${tour.name} passes a failed read off as empty, zero or loading`, async ({
    page,
    company: _company,
  }) => {
    test.setTimeout(240_000);
    await failEveryRead(page);

    for await (const section of visitSections(page, tour)) {
      await expect.soft(page.locator('main').getByText(/^Loading/), section).toHaveCount(0);
      if (!SELF_CONTAINED.has(section)) expect.soft(await falseClaims(page), section).toEqual([]);
    }
  });
}

for (const [address, opener, picker] of [
  ['/accounting/?tab=invoices', 'New Invoice', 'Customer'],
  ['/accounting/?tab=journals', 'New Entry', 'Account'],
  ['/inventory/?tab=products', 'Add Item', 'Category'],
  ['/inventory/?tab=packages', 'New Package', 'Item'],
  ['/hr-payroll/?tab=employees', 'Add Employee', 'Department'],
] as const) {
  test(`the ${picker} picker of ${opener} tells why it has no choices`, async ({ page, company: _company }) => {
    await failEveryRead(page);
    await page.goto(address);
    await press(page.getByRole('main'), opener);
    await topDialog(page).getByRole('combobox', { name: picker }).first().click();
    await expect(page.locator('.option-menu')).toContainText(REASON);
  });
}

/*
 * Times the change of tabs in the customer portal, once in accounting mode and once in attorneys
 * mode. The client and the session are real records on the server, while the invoices, cases and
 * capabilities come from intercepted requests. The routes are set before the visit, so they
 * already hold for what the page asks as it loads.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { clients } from '#server/attorneys/firm-records.ts';
import { openSession } from '#server/customer-portal/visitors.ts';
import { slowProcessor, timeSteps } from './measure.ts';

/**
 * The amount paid runs through 0, 200,000 and 400,000 of 400,000: unpaid, half paid and paid in
 * full.
 */
const invoices = Array.from({ length: 2000 }, (_, index) => ({
  invoiceId: `invoice-${index}`,
  invoiceNumber: `INV-${index}`,
  totalAmount: 400_000,
  paidAmount: (index % 3) * 200_000,
  dueDate: '2026-03-05',
}));
const matters = Array.from({ length: 200 }, (_, index) => ({
  matterId: `matter-${index}`,
  title: `Kesi ${index}`,
  status: 'open',
}));
const REPLIES = {
  invoices: { invoices },
  matters: { matters },
  capabilities: { modes: [{ key: 'accounting' }, { key: 'attorneys' }] },
};

for (const mode of ['accounting', 'attorneys']) {
  test(`the portal's ${mode} tabs with 2,000 invoices and 200 cases, on a slow processor`, async ({
    page,
    company: { context },
  }) => {
    for (const [name, json] of Object.entries(REPLIES))
      await page.route(`**/api/portals/customer/${name}?*`, (route) => route.fulfill({ json }));
    const { clientId } = clients.insert(context, { displayName: 'Asha Juma' });
    await page.goto(
      `/portal/customer/?mode=${mode}&session=${openSession(context, { clientId }, 'magic_link').sessionId}`,
    );
    await expect(page.getByRole('tab').first()).toBeVisible();
    await slowProcessor(page);

    // all() returns the tabs present at that moment without waiting, so it relies on the earlier
    // check that one is visible.
    const tabs = (await page.getByRole('tab').all()).toReversed();
    await timeSteps(page, `Portal tab change (${mode})`, tabs, (tab) => tab.click());
  });
}

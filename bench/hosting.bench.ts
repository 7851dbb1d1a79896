/*
 * Times typing in the two searches of the hosting screens, with 5,000 clients and an invoice for
 * each. The records are made on the hosting side first, and only then is the company connected.
 * Each tab is loaded at full speed and slowed down just before the typing.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { connectToSandbox } from '#server/hosting-connector/sandbox-set-up.ts';
import { raiseInvoice } from '#server/outside/hosting/invoices.ts';
import { addHostingClient } from '#server/outside/hosting/provider.ts';
import { slowProcessor, timeTyping } from './measure.ts';

const CLIENTS = 5000;

test('5,000 hosting clients with an unpaid invoice each, on a slow processor', async ({ page, company }) => {
  test.setTimeout(300_000);
  const { context } = company;
  // Before connecting, so that none of these is mirrored into the books.
  context.db.transaction(() => {
    for (let index = 0; index < CLIENTS; index += 1) {
      const { clientId } = addHostingClient(context, { name: `Asha Mrisho${index}`, email: `asha${index}@duka.test` });
      raiseInvoice(context, { clientId, lines: [{ description: 'Starter Hosting', amount: 120_000 }] });
    }
  });
  await connectToSandbox(company);

  for (const tab of ['clients', 'invoices']) {
    await page.goto(`/whmcs-connector/?tab=${tab}`);
    await expect(page.getByText('Asha Mrisho').first()).toBeVisible({ timeout: 60_000 });
    await page.waitForLoadState('networkidle');
    await slowProcessor(page);
    await page.getByRole('main').getByRole('searchbox').focus();
    // The text fits 111 of the names: number 42, 420 to 429 and 4200 to 4299.
    await timeTyping(page, `a keystroke in the search of hosting ${tab}`, 'mrisho42');
  }
});

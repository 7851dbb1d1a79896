/*
 * Checks what happens when a person leaves the accounting page while a write is still running. The
 * tests hold a request back through a route, try to leave, and then let it finish, fail or go
 * unanswered. The stored documents show whether an order and its invoice ended up linked, and that
 * no invoice was made twice.
 */
import { addDocument, INVOICES, storedDocuments, storedInvoices } from '#e2e/accounting/books.ts';
import { agree, rowAction } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';

const ORDERS = '/accounting/?tab=sales-orders';

test('the page goes once a sales order and its invoice are linked, and the browser asks before a reload', async ({
  page,
  company,
}) => {
  for (const customerName of ['Asha', 'Baraka'])
    await addDocument(company, { documentType: 'sales_order', status: 'confirmed', customerName });
  await page.goto(ORDERS);
  const convert = async (customer: string) => {
    await rowAction(page.getByRole('row', { name: customer }), 'Convert to Invoice');
    await agree(page);
  };
  // The route below holds every request with INVOICES in its address, whatever the method, so the
  // rows have to be there first.
  await page.getByRole('row', { name: 'Asha' }).waitFor();
  const seen = Promise.withResolvers<void>();
  await page.route(`**${INVOICES}**`, (route) => seen.promise.then(() => route.continue()));

  await convert('Asha');
  await page.getByRole('link', { name: 'Vexla Business' }).click();
  await expect(page.getByRole('alertdialog', { name: 'Saving…' })).toBeVisible();
  seen.resolve();
  await expect(page).toHaveURL(/\/dashboard\//);
  const [invoice] = await storedInvoices(company);
  const orders = await storedDocuments(company, 'sales_order');
  expect(orders.find(({ customerName }) => customerName === 'Asha')).toMatchObject({
    status: 'invoiced',
    linkedDocumentId: invoice?.invoiceId,
  });

  // The question is passed over: the invoice stands by then, and its order does not know of it.
  await page.goto(ORDERS);
  // A handler that neither continues nor fulfills leaves the PUT hanging. The rest falls back to
  // the earlier route, whose promise is already resolved, and goes through.
  await page.route(`**${INVOICES}/*`, (route) => (route.request().method() === 'PUT' ? undefined : route.fallback()));
  const isStored = page.waitForResponse(
    (reply) => reply.request().method() === 'POST' && reply.url().includes(INVOICES),
  );
  await convert('Baraka');
  await isStored;
  const question = page.waitForEvent('dialog');
  // The reload cannot finish while the question is open, so it is awaited only after the dialog is
  // accepted.
  const reload = page.reload();
  const dialog = await question;
  expect(dialog.type()).toBe('beforeunload');
  await dialog.accept();
  await reload;
  await page.unrouteAll({ behavior: 'ignoreErrors' });

  // The second attempt must find the invoice left by the interrupted one: two orders give two
  // invoices, not three.
  await convert('Baraka');
  await expect(page.locator('.toast')).toContainText('had already been made from this sales order');
  await expect(page.getByRole('row', { name: 'Baraka' })).toContainText('Invoiced');
  expect(await storedInvoices(company)).toHaveLength(2);
});

test('a save that fails keeps the page, and one that takes long lets the person go', async ({ page, company }) => {
  await addDocument(company, { customerName: 'Asha' });
  // The clock is installed before the page loads, so that the page's timers can be run forward by
  // hand below.
  await page.clock.install();
  await page.goto('/accounting/?tab=invoices');
  // Each held DELETE leaves its resolver here. Popping it sends the 409 and empties the list, so
  // the second call of trash can wait for a length of 1 again.
  const waiting: (() => void)[] = [];
  await page.route(`**${INVOICES}/*`, async (route) => {
    if (route.request().method() !== 'DELETE') return route.fallback();
    await new Promise<void>((resolve) => waiting.push(resolve));
    return route.fulfill({ status: 409, json: { error: 'closed', message: 'The period is closed.' } });
  });
  const trash = async () => {
    await rowAction(page.getByRole('row', { name: 'Asha' }), 'Delete');
    await agree(page);
    await expect.poll(() => waiting.length).toBe(1);
    await page.getByRole('link', { name: 'Vexla Business' }).click();
  };

  await trash();
  const wait = page.getByRole('alertdialog', { name: 'Saving…' });
  await expect(wait).toBeVisible();
  waiting.pop()?.();
  await expect(page.locator('.toast')).toContainText('The period is closed.');
  await expect(wait).toBeHidden();
  await expect(page).toHaveURL(/\/accounting\//);

  await trash();
  // This DELETE is never answered. Ten seconds of page time pass at once, and the button to leave
  // anyway has to be there.
  await page.clock.runFor(10_000);
  await wait.getByRole('button', { name: 'Leave anyway' }).click();
  await expect(page).toHaveURL(/\/dashboard\//);
});

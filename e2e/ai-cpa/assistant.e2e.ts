/*
 * Asks the assistant page questions in a browser, first without and then with an AI provider set
 * up, and follows one conversation through reload, resume and deletion. It also registers a
 * document by upload. Failures are staged by intercepting a request in the page, so the server
 * itself keeps working.
 */
import { fileOf } from '#e2e/harness/fields.ts';
import { expect, test } from '#e2e/harness/test.ts';

// Playwright sets up a fixture only if it is named in the parameters, so company is taken here,
// though unused, to have the page signed in.
test.beforeEach(({ page, company: _signedIn }) => page.goto('/ai-cpa/?tab=ai'));

test('without a model it says so, and keeps the question', async ({ page }) => {
  const question = page.getByPlaceholder('Ask about financials');
  await question.fill('What do we owe TRA?');
  await question.press('Enter');
  await expect(page.getByRole('alert')).toContainText('not configured');
  await expect(question).toHaveValue('What do we owe TRA?');
});

test('a conversation survives a reload, and can be resumed and deleted', async ({ page, company }) => {
  await company.api.put('/api/ai-provider-auth/api-key', { provider: 'openrouter', apiKey: 'any' });
  // The due date is long past, which makes the invoice overdue. The customer's name is markup, and
  // the cell must show it letter for letter.
  await company.api.post('/api/accounting/invoices', {
    customerName: '<img src=x onerror=alert(1)>',
    status: 'sent',
    issueDate: '2024-01-10',
    dueDate: '2024-02-10',
    lines: [{ description: 'Rent', unitPrice: 500, taxRate: 0 }],
  });
  const chat = page.getByRole('log');
  await page.getByRole('button', { name: 'Show my top 5 overdue customers' }).click();
  await expect(chat).toContainText('Sandbox answer');
  await expect(chat.getByRole('cell')).toHaveText(['<img src=x onerror=alert(1)>', '500']);
  await expect(page.getByText(/Queries: 1 · Tokens: [1-9]/)).toBeVisible();

  await page.reload();
  // Only the first request for the session fails, so pressing Resume again must recover without
  // another reload.
  await page.route('**/api/ai-agent/sessions/*', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await page.getByRole('button', { name: 'Resume' }).click();
  await expect(page.getByRole('alert')).toContainText('Failed to resume session');
  await page.getByRole('button', { name: 'Resume' }).click();
  await expect(chat.getByRole('cell', { name: '500' })).toBeVisible();

  await page.getByRole('button', { name: 'Delete session' }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(page.getByText('Session History')).toBeHidden();
  await expect(chat).toContainText('AI CPA Assistant');
});

test('a document is registered by its name', async ({ page }) => {
  await page.getByRole('main').getByRole('button', { name: 'Upload Document' }).click();
  const dialog = page.getByRole('dialog');
  // The file is empty: the name alone has to be enough.
  await dialog.locator('input[type=file]').setInputFiles(fileOf('march.pdf', ''));
  await dialog.getByRole('button', { name: 'Upload', exact: true }).click();
  await expect(page.getByText('Document registered: march.pdf (invoice)')).toBeVisible();
});

import { expect, test } from '#e2e/harness/test.ts';
import { median, report, slowProcessor, timeToPaint } from './measure.ts';

const LIMIT_MS = 100;

test('20,000 contacts, on a slow processor', async ({ page, company: _company }) => {
  const contacts = Array.from({ length: 20_000 }, (_, index) => ({
    contactId: `contact-${index}`,
    fullName: `Mteja ${index}`,
    phoneNumber: String(255_712_000_000 + index),
  }));
  await page.route('**/api/crm/contacts?*', (route) => route.fulfill({ json: { contacts } }));
  await page.goto('/crm/?tab=contacts');
  await expect(page.getByText('All Contacts (20000)')).toBeVisible();
  await slowProcessor(page);

  async function measure(what: string, inputs: string[], act: (input: string) => Promise<unknown>) {
    const times = [];
    for (const input of inputs) times.push(await timeToPaint(page, () => act(input)));
    report(what, median(times), 'ms', LIMIT_MS);
  }

  const filter = page.locator('#crm-type-filter');
  await measure('Type filter', ['Contacts', 'All', 'Leads', 'Contacts', 'All'], (name) =>
    filter.getByText(name).click(),
  );
  await measure(
    'Select all',
    Array.from({ length: 5 }, () => 'Select all'),
    (name) => page.getByRole('checkbox', { name }).click(),
  );
  await page.locator('#tab-contacts').getByRole('searchbox').focus();
  await measure('Keystroke in the search', ['m', 't', 'e', 'j', 'a'], (key) => page.keyboard.press(key));
});

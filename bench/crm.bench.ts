/*
 * Times filtering, selecting and searching a CRM list of 20,000 contacts. The list is generated
 * here and returned whole for the intercepted request, and the count in the heading confirms that
 * all of it arrived before the processor is slowed.
 */
import { expect, test } from '#e2e/harness/test.ts';
import { slowProcessor, timeSteps, timeTyping } from './measure.ts';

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

  const filter = page.locator('#crm-type-filter');
  // Ends on 'All', so the click on 'Select all' that follows meets the unfiltered list.
  await timeSteps(page, 'Type filter', ['Contacts', 'Leads', 'All'], (name) => filter.getByText(name).click());
  await timeSteps(page, 'Select all', ['Select all'], (name) => page.getByRole('checkbox', { name }).click());
  await page.locator('#tab-contacts').getByRole('searchbox').focus();
  await timeTyping(page, 'Keystroke in the search', 'mteja');
});

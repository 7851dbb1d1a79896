/*
 * Times two large screens: a gate that looks up guests' cards offline, and a phonebook while it
 * scrolls. Both tests fill the company on the server first and slow the processor once the page is
 * ready. The gate test depends on its order, as the roster has to be in local storage before the
 * connection is cut.
 */
import { press } from '#e2e/harness/controls.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { importContacts } from '#server/solvane/bulk/phonebook.ts';
import { guests } from '#server/solvane/records.ts';
import { planWedding } from '#server/solvane/testing/wedding.ts';
import { reportTimes, slowProcessor, timeToPaint } from './measure.ts';

const people = (count: number) =>
  Array.from({ length: count }, (_, place) => ({ name: `Neema Mushi ${place}`, phone: `255754${100_000 + place}` }));

test.beforeEach(({ company, signInAs }) => signInAs(company, { 'bulksms.pageSize': 'all' }));

test('a gate with 5,000 cards', async ({ page, company }) => {
  const { context } = company;
  const eventId = (await planWedding(company)).event.id;
  context.db.transaction(() =>
    people(5000).map(({ name, phone }) => guests.insert(context, { eventId, fullName: name, phone })),
  );
  await page.goto('/solvane/?tab=invites');
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.includes('gate.roster')));
  await page.context().setOffline(true);
  await press(page, 'Open the gate');
  await slowProcessor(page);
  // 'neema mushi' fits all 5,000 guests, while '0754104321' is the local form of a single phone,
  // 255754104321, which belongs to place 4321.
  for (const [name, typed] of Object.entries({ 'a gate look-up': 'neema mushi', 'an offline verdict': '0754104321' })) {
    const times: number[] = [];
    for (let round = 0; round < 20; round += 1) {
      // The text is filled in before the clock starts; only Enter is measured.
      await page.getByLabel('Card number, name or phone').fill(typed);
      times.push(await timeToPaint(page, () => page.keyboard.press('Enter')));
    }
    reportTimes(name, times, 100);
  }
});

test('a phonebook of 20,000 contacts', async ({ page, company: { context } }) => {
  context.db.transaction(() =>
    importContacts(
      context,
      people(20_000).map(({ name, phone }) => ({ name, phones: [phone] })),
      [],
    ),
  );
  await page.goto('/solvane/sms/?tab=contacts');
  await expect(page.getByText('Neema Mushi 0')).toBeVisible();
  await slowProcessor(page);
  const steps: number[] = [];
  for (let round = 0; round < 20; round += 1) {
    const step = page.evaluate(async () => {
      const start = performance.now();
      scrollBy({ top: 400, behavior: 'instant' });
      // The timer set inside the frame callback runs after that frame, so its layout and painting
      // count.
      await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
      return performance.now() - start;
    });
    steps.push(await step);
  }
  // Twenty steps of 400 pixels must have moved the first contact out of sight, or nothing was
  // really scrolled.
  await expect(page.getByText('Neema Mushi 0')).toBeHidden();
  reportTimes('a scroll step', steps, 100);
});

import { expect, test } from '#e2e/harness/test.ts';
import { guests, payments } from '#server/solvane/records.ts';
import { planWedding } from '#server/solvane/testing/wedding.ts';
import { slowProcessor, timeSteps, timeTyping } from './measure.ts';

const NAMES = ['Asha', 'Juma', 'Neema', 'Baraka', 'Rehema'];

test('3,000 guests with 5,000 payments', async ({ page, company }) => {
  const { context } = company;
  const eventId = (await planWedding(company)).event.id;
  context.db.transaction(() => {
    for (let place = 0; place < 5000; place += 1) {
      const guestId = `guest-${place % 3000}`;
      const guest = {
        fullName: `${NAMES[place % NAMES.length]} Mushi ${place}`,
        phone: `255754${100_000 + place}`,
        pledgeAmountTzs: 100_000,
      };
      if (place < 3000) guests.insert(context, { ...guest, id: guestId, eventId });
      payments.insert(context, { eventId, guestId, amountTzs: 30_000, method: 'mpesa' });
    }
  });
  await page.goto('/solvane/?tab=guests');
  await expect(page.getByText('Mushi 2999')).toBeVisible();
  await slowProcessor(page);
  await timeSteps(page, 'select all', ['thead input'], (box) => page.locator(box).click());
  await page.locator('#guestSearch').focus();
  await timeTyping(page, 'a search keystroke', 'Neema Mushi 12');
});

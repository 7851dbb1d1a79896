/*
 * Times the status filter of the stays and the guest picker of a new reservation. A small hotel
 * supplies one real booking and its guest, which serve as patterns for the 5,000 guests and 10,000
 * reservations written straight into the records. The page is slowed down once the list has been
 * shown.
 */
import { addDays } from '#contract/calendar-day.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { guests, reservations } from '#server/hotel/records.ts';
import { smallHotel } from '#server/hotel/testing/small-hotel.ts';
import { slowProcessor, timeSteps, timeTyping } from './measure.ts';

const GUESTS = 5000;
const STATUSES = ['booked', 'checked-out', 'cancelled', 'no-show'] as const;

test('a hotel with 10,000 reservations and 5,000 guests', async ({ page, company }) => {
  const { context } = company;
  const { booking } = await smallHotel(company);
  const model = guests.get(context, booking.guestId);
  context.db.transaction(() => {
    for (let index = 0; index < GUESTS * 2; index += 1) {
      // Wraps round after 5,000, so guest-0 has reservations 0 and 5000. The guest is inserted on
      // the first pass only, before the reservation that names it.
      const guestId = `guest-${index % GUESTS}`;
      if (index < GUESTS) guests.insert(context, { ...model, guestId, lastName: `Mgeni ${index}` });
      const checkIn = addDays('2020-01-01', index % 2000);
      const dates = { checkIn, checkOut: addDays(checkIn, 2) };
      const status = STATUSES[index % STATUSES.length] ?? 'booked';
      // The booking is spread first, so the fields after it replace its own and the rest stay as
      // in the pattern.
      reservations.insert(context, {
        ...booking,
        ...dates,
        guestId,
        status,
        code: `RSV-${index}`,
        source: 'phone',
        adults: 1,
        kids: 0,
        deposits: [],
      });
    }
  });

  await page.goto('/hotel/?tab=stays');
  await expect(page.getByText('RSV-9999')).toBeVisible();
  await slowProcessor(page);
  const filter = page.getByLabel('Status', { exact: true });
  // Ends on the full list, from which the next round starts: five rounds of four make the 20
  // times.
  await timeSteps(page, 'status filter', ['Booked', 'Cancelled', 'No-show', 'All Status'], (label) =>
    filter.selectOption({ label }),
  );

  await page.locator('.screen-actions').getByRole('button', { name: 'New reservation' }).click();
  const picker = page.getByPlaceholder('Search guests...');
  await picker.click();
  await expect(page.getByRole('option', { name: 'Mgeni 4999' })).toBeVisible();
  await timeTyping(page, 'keystroke in the guest picker', '1234');
});

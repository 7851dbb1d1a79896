import { addDays, today } from '#contract/calendar-day.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { agreements } from '#server/fleet/sales/sale-position.ts';
import { reportTimes, slowProcessor, timeToPaint, timeTyping } from './measure.ts';

const NAMES = ['Asha', 'Juma', 'Neema', 'Baraka', 'Rehema'];

test('1,000 contracts of 365 instalments', async ({ page, company: { context } }) => {
  const schedule = Array.from({ length: 365 }, (_, day) => ({
    installmentNo: day + 1,
    dueDate: addDays(today(), day - 20),
    amount: 10_000,
  }));
  context.db.transaction(() => {
    for (let place = 0; place < 1000; place += 1) {
      const buyer = { agreementNumber: `VS-${place}`, customerName: `${NAMES[place % NAMES.length]} Mushi ${place}` };
      agreements.insert(context, {
        ...buyer,
        saleType: 'contract',
        salesVehicleId: `unit-${place}`,
        status: 'active',
        contractPrice: 3_650_000,
        schedule,
      });
    }
  });
  await page.goto('/tarvolt360/?mode=sales&tab=contracts');
  await expect(page.getByText('Mushi 999')).toBeVisible({ timeout: 60_000 });
  await slowProcessor(page);

  await page.getByPlaceholder('Search contract, buyer').focus();
  await timeTyping(page, 'a search keystroke', 'Neema Mushi 12');

  const section = (name: string) => page.getByRole('navigation').getByText(name, { exact: true }).first();
  const openings: number[] = [];
  for (let round = 0; round < 4; round += 1) {
    openings.push(await timeToPaint(page, () => section('Collections').click()));
    await expect(page.getByText('21 instalments').first()).toBeVisible();
    await section('Contracts').click();
  }
  reportTimes('opening Collections', openings, 500);
});

/*
 * Times two fleet screens on a slowed processor: searching 20,000 trips, and opening Collections
 * for a dealer with 1,000 contracts. Each test makes its first records through the API and then
 * inserts the bulk straight into the store in one transaction. For the contracts, the agreement
 * made through the API is the model whose fields the others copy.
 */
import { addDays, today } from '#contract/calendar-day.ts';
import { expect, test } from '#e2e/harness/test.ts';
import { recordsOf } from '#server/fleet/fleet-store.ts';
import { report, slowProcessor, timeTyping } from './measure.ts';

const TRIPS = 20_000;
const CONTRACTS = 1000;
const TOWNS = ['Morogoro', 'Dodoma', 'Arusha', 'Mbeya', 'Tanga'];

test('a fleet with 20,000 trips', async ({ page, company: { api, context } }) => {
  const { vehicleId } = await api.post<{ vehicleId: string }>('/api/tarvolt360/vehicles', { plateNumber: 'T 100 AAA' });
  context.db.transaction(() => {
    for (let number = 0; number < TRIPS; number += 1) {
      recordsOf('trip').insert(context, {
        vehicleId,
        tripNumber: `TRP-${number}`,
        customerName: `Mteja ${number % 400}`,
        origin: 'Dar es Salaam',
        destination: TOWNS[number % TOWNS.length],
        incomeAmount: 900_000,
        status: 'completed',
      });
    }
  });

  await page.goto('/tarvolt360/?mode=fleet&tab=trips');
  await expect(page.getByText(`TRP-${TRIPS - 1}`)).toBeVisible();
  await slowProcessor(page);
  await page.getByPlaceholder('Search trip, customer, route…').focus();
  // 'mbeya' is one town in five, so it fits 4,000 of the trips.
  await timeTyping(page, 'keystroke in the trip search', 'mbeya');
});

test('a dealer with 1,000 contracts of 365 instalments', async ({ page, company: { api, context } }) => {
  const { salesVehicleId } = await api.post<{ salesVehicleId: string }>('/api/tarvolt360/sales-vehicles', {
    category: 'motorcycle',
    make: 'Bajaj',
    model: 'Boxer',
    chassisNumber: 'CH-1',
    cashPrice: 3_650_000,
  });
  // 3,650,000 less the deposit of 730,000 leaves 2,920,000, or 8,000 a day over 365 instalments.
  // The handover lies ten days back, so that some of them are due by now.
  const { agreementId } = await api.post<{ agreementId: string }>('/api/tarvolt360/sales-agreements', {
    saleType: 'contract',
    salesVehicleId,
    customerName: 'Mnunuzi',
    customerPhone: '0754000111',
    guarantorName: 'Mdhamini',
    pricingMethod: 'none',
    depositAmount: 730_000,
    depositPaidNow: 730_000,
    frequency: 'daily',
    installmentCount: 365,
    handoverDate: addDays(today(), -10),
  });
  const contracts = recordsOf('sales_agreement');
  const model = contracts.get(context, agreementId);
  context.db.transaction(() => {
    // Starts at 1 because the model is the first contract: 999 copies make 1,000 in all.
    for (let number = 1; number < CONTRACTS; number += 1) {
      // The id is cleared after the spread, or each copy would carry the model's.
      contracts.insert(context, {
        ...model,
        agreementId: undefined,
        agreementNumber: `VS-${number}`,
        customerName: `Mnunuzi ${number}`,
      });
    }
  });

  await page.goto('/tarvolt360/?mode=sales&tab=contracts');
  await expect(page.getByText(`Mnunuzi ${CONTRACTS - 1}`).first()).toBeVisible({ timeout: 30_000 });
  await slowProcessor(page);
  const collections = page.getByRole('navigation').getByText('Collections', { exact: true }).first();
  // Moves the pointer there first, so whatever hovering sets off is not in the measured time.
  await collections.hover();
  const start = performance.now();
  await collections.click();
  await expect(page.getByRole('group', { name: 'Due today + late' })).toContainText('TSh');
  report('opening Collections', performance.now() - start, 'ms', 500);
});

/*
 * Fills a demo company with contract farming by sending actions of past days through applyAction,
 * the same function that the action route calls. Days are counted from today, so some contracts
 * are past their due date and others still run, whenever the demo is filled. The stock items are
 * created first, because input issues and intakes carry their ids. Farmers, contracts and inputs
 * follow, then the visits, and last the deliveries with their grades and decisions.
 */
import * as v from 'valibot';
import { addDays, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import type { ActionType, Details } from '#contract/farming/scheme.ts';
import { newItemInput } from '#contract/inventory/item.ts';
import { itemsDemo } from '#server/inventory/items-demo.ts';
import { createItem } from '#server/inventory/new-items.ts';
import { defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import { applyAction } from './apply-action.ts';

/**
 * dueIn counts days from today: -14 is a contract that was due two weeks ago, 41 one that has
 * almost six weeks to run. The order of the rows matters too, since fill picks the payment method
 * and the KYC status by position.
 */
const FARMERS: [
  name: string,
  phone: string,
  region: string,
  crop: string,
  plot: string,
  kilos: number,
  price: number,
  dueIn: number,
][] = [
  ['Rehema Mwakalinga', '+255754310221', 'Mbeya', 'Maize', 'Uyole, block 2', 1200, 600, -14],
  ['Daudi Chilongani', '+255713442018', 'Dodoma', 'Sunflower', 'Kongwa east', 900, 1100, -6],
  ['Asha Kimaro', '+255767205534', 'Morogoro', 'Maize', 'Kilosa riverside', 1500, 600, -3],
  ['Emmanuel Masanja', '+255784119076', 'Singida', 'Sunflower', 'Iramba ridge', 800, 1100, 2],
  ['Zainabu Lusinde', '+255655873310', 'Dodoma', 'Maize', 'Kibaigwa north', 3400, 600, 5],
  ['Baraka Ngowi', '+255746920145', 'Manyara', 'Beans', 'Babati, Magugu', 1100, 2200, 24],
  ['Halima Mbwana', '+255688341907', 'Morogoro', 'Maize', 'Mvomero, Dakawa', 2600, 600, 41],
];

/**
 * The farmer has to be spelt as in FARMERS, where fill looks up the plot. nextIn counts from
 * today, so 0 is a follow-up due today and -2 one that is two days late.
 */
const VISITS: [farmer: string, stage: string, nextIn: number, notes: string][] = [
  ['Rehema Mwakalinga', 'Harvest ready', 30, 'Cobs are dry. Shell and bag before the rains.'],
  ['Zainabu Lusinde', 'Maturity', 0, 'Good stand. Book the lorry for collection.'],
  ['Baraka Ngowi', 'Flowering', -2, 'Weed the lower rows this week.'],
  ['Halima Mbwana', 'Vegetative', 6, 'Top-dress with urea after the next rain.'],
];

function fill({ context }: DemoCompany): void {
  const day = (offset: number) => addDays(today(), offset);
  // Applies an action as of ten in the morning, at UTC+3, of a day in the past. The id it returns
  // is how later actions refer to the record: deliver passes an intake's id to its grade and its
  // decisions.
  const record = (daysAgo: number, type: ActionType, details: Details) =>
    asOf(new Date(`${day(-daysAgo)}T10:00:00+03:00`), () => applyAction(context, type, details).id);
  // v.parse throws when a field does not fit newItemInput, so a wrong demo item stops the fill
  // before createItem is called.
  const stock = (name: string, unitOfMeasure: string, standardCost: number, sellingPrice: number, quantity: number) =>
    createItem(
      context,
      v.parse(newItemInput, {
        name,
        unitOfMeasure,
        standardCost,
        sellingPrice,
        quantity,
        itemType: 'goods',
        category: 'Farming',
      }),
    ).itemId;
  const seed = stock('Certified seed 2 kg', 'bag', 14_000, 17_000, 60);
  // The keys must match the crop names that deliver is called with. Beans have no item here, and
  // no delivery below brings any.
  const harvests: Details = {
    Maize: stock('Maize', 'kg', 600, 850, 0),
    Sunflower: stock('Sunflower', 'kg', 1100, 1400, 0),
  };

  for (const [index, [Farmer, Phone, Region, Crop, Plot, kilos, price, dueIn]] of FARMERS.entries()) {
    // Positions 2 and 5 are paid by bank. Positions 5 and 6, the last two farmers, are still
    // pending.
    const profile = {
      'Payment method': index % 3 === 2 ? 'Bank' : 'Mobile money',
      'KYC status': index < 5 ? 'Complete' : 'Pending',
    };
    record(120, 'new-farmer', { 'Farmer name': Farmer, Phone, Region, 'Primary crop': Crop, ...profile });
    const terms = { 'Expected output': `${kilos}`, 'Price per unit': `${price}`, 'Due date': day(dueIn) };
    record(110, 'contract', {
      Farmer,
      Plot,
      Crop,
      ...terms,
      'Pricing rule': 'Flat rate',
      'Recovery rule': 'Recoverable inputs',
    });
    // One bag for each 400 kg begun: 1,200 kg takes 3 bags, 900 kg also 3, and 3,400 kg takes 9.
    // The seven farmers together take 31 of the 60 bags in stock, so none of the issues runs
    // short.
    const issue = {
      'Input type': 'Certified seed 2 kg',
      'Inventory item ID': seed,
      Quantity: `${Math.ceil(kilos / 400)}`,
    };
    record(100, 'inputs', { Farmer, ...issue, 'Recovery type': 'Recoverable', Acknowledgment: 'Signed' });
  }
  for (const [Farmer, stage, nextIn, notes] of VISITS) {
    const Plot = FARMERS.find(([name]) => name === Farmer)?.[4] ?? '';
    record(16, 'visit', { Farmer, Plot, 'Stage observed': stage, 'Next follow-up': day(nextIn), 'Visit notes': notes });
  }
  // This names a farmer and no visit, which is enough here because the loop above recorded a
  // single visit for that farmer.
  record(4, 'visit-update', {
    Farmer: 'Halima Mbwana',
    'Issue flag': 'Pest',
    'Next follow-up': day(3),
    'Updated notes': 'Fall armyworm on the eastern edge. Sprayed.',
  });

  // Without an accepted weight the harvest stays weighed but ungraded. Decisions are dated one day
  // after the delivery, so daysAgo must be at least 1 when there are any, or they would lie in the
  // future.
  function deliver(
    daysAgo: number,
    Farmer: string,
    Crop: string,
    gross: number,
    accepted?: number,
    decisions: string[] = [],
  ) {
    const weighed = { 'Gross weight': `${gross}`, 'Collection center': 'Kibaigwa market' };
    const intake = record(daysAgo, 'intake', { Farmer, Crop, 'Inventory item ID': harvests[Crop] ?? '', ...weighed });
    // More than 95% accepted makes an A: 1,200 of 1,240 kg is about 0.97, while 820 of 910 kg is
    // about 0.90 and gets a B.
    if (accepted)
      record(daysAgo, 'intake-grade', {
        'Intake reference': intake,
        Grade: accepted / gross > 0.95 ? 'A' : 'B',
        'Accepted weight': `${accepted}`,
      });
    // The settlement is named by the id of its intake. The order of the list counts, because a
    // settlement has to be approved before it can be paid.
    for (const Decision of decisions) record(daysAgo - 1, 'settlement', { Settlement: intake, Decision });
  }
  // The four deliveries stop at different points, so that the demo shows a harvest that is paid,
  // one in dispute, one that is graded and undecided, and one that is only weighed.
  deliver(12, 'Rehema Mwakalinga', 'Maize', 1240, 1200, ['Approve', 'Pay']);
  deliver(6, 'Daudi Chilongani', 'Sunflower', 910, 820, ['Dispute']);
  deliver(3, 'Asha Kimaro', 'Maize', 1520, 1450);
  deliver(1, 'Emmanuel Masanja', 'Sunflower', 460);
}

defineDemo({ name: 'farming-scheme', needs: [itemsDemo], fill });

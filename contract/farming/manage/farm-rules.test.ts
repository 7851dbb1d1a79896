/*
 * Checks the farm's figures, its trash, the renaming of units and the matching of workers. The
 * figures and the trash share one small `blob`, and `index` adds labour entries to it. The trash
 * functions return changed copies, so the tests do not disturb one another. The expected sums are
 * worked out from these records, so a new cost or sale here shifts several of them.
 */
import { describe, expect, it } from 'vitest';
import { flowOf } from './activity-flow.ts';
import { farmBlobFrom } from './farm-blob.ts';
import { indexFarms } from './farm-index.ts';
import { hasExpired, movedToTrash, purged, restored, trashOf } from './farm-trash.ts';
import { ledgerOf } from './roll-ups.ts';
import { unitStatistics } from './unit-quantities.ts';
import { unitChanges } from './unit-rename.ts';
import { followed, matchWorkers } from './worker-links.ts';

/**
 * "feed" names only its plot and must reach North through it. "by-id" has an outdated farm name
 * that its plot id overrules, "by-name" has no ids at all, and "dropped" lies in the trash without
 * a time of deletion.
 */
const blob = farmBlobFrom({
  farms: [
    { id: 'north', name: 'North' },
    { id: 'south', name: 'South' },
  ],
  plots: [{ id: 'a1', farmId: 'north', name: 'A1', sizeAcres: 2.5, plantId: 'maize' }],
  subPlots: [{ id: 'half', plotId: 'a1', name: 'Half', sizeAcres: 1 }],
  plants: [{ id: 'maize', name: 'Maize', yieldPerAcre: 1500, pricePerUnit: 600 }],
  activities: [
    { id: 'fence', farmId: 'north', day: 5, totalCost: 1000 },
    { id: 'feed', plotId: 'a1', day: -3, inputCost: 150, labourCost: 50, qty: 125, unitQty: 'kg', date: '2026-03-31' },
    { id: 'weed', plotId: 'a1', subPlotId: 'half', day: 5, totalCost: 30, paid: true },
    { id: 'dropped', plotId: 'a1', totalCost: 9999, deleted: true },
  ],
  revenues: [
    { id: 'by-id', plotId: 'a1', farmName: 'Old name', totalAmount: 5000 },
    { id: 'by-name', farmName: 'North', plotName: 'A1', subPlotName: 'Half', totalAmount: 700 },
  ],
  expenses: [{ id: 'fuel', farmId: 'north', amount: 4 }],
});

/**
 * "linked" takes its place from "feed". "moved" names a farm of its own, so it counts for North
 * but not for A1. "crossed" names South, yet its plot puts it in North. "nowhere" belongs to no
 * farm while there are two.
 */
const index = indexFarms(blob, {
  logs: [
    {
      logId: 'linked',
      linkedActivityId: 'feed',
      computedAmountTzs: 10_000,
      unitQty: 5,
      unit: 'KG',
      workDate: '2026-04-01',
    },
    { logId: 'moved', linkedActivityId: 'feed', farmId: 'north', plotId: '', computedAmountTzs: 500_000 },
    { logId: 'crossed', farmId: 'south', plotId: 'a1', computedAmountTzs: 20_000 },
    { logId: 'disputed', plotId: 'a1', computedAmountTzs: 7, status: 'disputed' },
    { logId: 'nowhere', computedAmountTzs: 300_000 },
  ],
});

describe('figures', () => {
  // A1 has 200 for "feed", 30 for "weed", 10,000 for "linked" and 20,000 for "crossed". North adds
  // 1000 for the fence, 4 for fuel and 500,000 for "moved". The expected income of A1 is 2.5 acres
  // × 1500 × 600; the half, with no plant of its own, takes the plot's.
  it.each([
    ['north', 531_234, 5700, 2_250_000],
    ['a1', 30_230, 5700, 2_250_000],
    ['half', 30, 700, 900_000],
    ['south', 0, 0, 0],
  ])('of %s', (placeId, invested, revenue, expected) => {
    expect(ledgerOf(index, placeId)).toEqual({ invested, revenue, expected, net: revenue - invested });
  });

  // With South gone, the 300,000 of "nowhere" comes on top of the 531,234.
  it('give work that names no place to the only farm', () => {
    const oneFarm = indexFarms({ ...blob, farms: blob.farms.slice(0, 1) }, index.labour);
    expect(ledgerOf(oneFarm, 'north').invested).toBe(831_234);
  });

  // "feed" is on day -3 and "weed" on day 5. The 125 kg of 31 March and the 5 KG of 1 April share
  // a week but not a month.
  it('list work by the crop calendar, and count a unit however it is spelt', () => {
    const keys = flowOf(index, { kind: 'plot', id: 'a1' }).map(({ key }) => key);
    expect(keys).toEqual(['feed', 'worklog:linked', 'worklog:crossed', 'weed']);
    expect(unitStatistics(index, '2026-04-01')).toMatchObject([
      { unit: 'kg', total: 130, week: 130, month: 5, today: 5 },
    ]);
  });
});

describe('the trash', () => {
  const trashed = { ...blob, ...movedToTrash(blob, 'north', '2026-01-01T00:00:00.000Z') };
  const idsIn = (lists: Partial<typeof blob>) => trashOf({ ...blob, ...lists }).map(({ record }) => record.id);

  // The ids come list by list, farms first. The sales and the fuel stay out of the trash, although
  // they belong to the farm.
  it('takes all of a farm, and gives back its land but not its activities', () => {
    expect(idsIn(trashed)).toEqual(['north', 'a1', 'half', 'fence', 'feed', 'weed', 'dropped']);
    expect(idsIn(restored(trashed, 'north'))).toEqual(['fence', 'feed', 'weed', 'dropped']);
  });

  it('keeps a record for 30 days, and one without a time for ever', () => {
    const left = (lists: typeof blob, day: string) =>
      idsIn(purged(lists, (record) => hasExpired(record, Date.parse(day))));
    // On 30 January the records have been there for 29 days, on 1 February for 31. "dropped" goes
    // too, because trashing its farm gave it a time; in the untouched blob it has none and stays.
    expect(left(trashed, '2026-01-30')).toHaveLength(7);
    expect(left(trashed, '2026-02-01')).toEqual([]);
    expect(left(blob, '2099-01-01')).toEqual(['dropped']);
  });
});

it.each([
  [' KG ', 'kilo'],
  ['25 kg', '25 kilo'],
  ['25kg', '25 kilo'],
  ['TSh/kg', 'TSh/kilo'],
  ['pkg', undefined],
  ['kgs', undefined],
])('renaming kg turns %j into %j', (unit, renamed) => {
  // The action is also "kg", but it is no unit, so the result must not contain it. An undefined
  // `renamed` means that nothing changes: "pkg" and "kgs" merely contain the letters.
  expect(unitChanges({ unit, action: 'kg' }, 'kg', 'kilo')).toEqual({ unit: renamed });
});

it('links workers by name, creates the new ones and imports the rest, but none from a trash', () => {
  const { links, toCreate, toImport } = matchWorkers(
    [
      { id: 'vib-1', name: ' ASHA ' },
      { id: 'vib-2', name: 'Juma' },
      { id: 'vib-3', name: 'Gone', backendWorkerId: 'w3', deleted: true },
      { id: 'vib-4', name: 'Neema', workerId: 'w5' },
      // Another Neema, who must not get the first one's record.
      { id: 'vib-5', name: 'Neema' },
    ],
    [
      { workerId: 'w1', fullName: 'Asha' },
      { workerId: 'w2', fullName: 'Juma', customFields: { _trashedAt: '2026-01-01' } },
      { workerId: 'w3', fullName: 'Gone' },
      { workerId: 'w4' },
      { workerId: 'w5', fullName: 'Neema' },
    ],
  );
  // Case and outer spaces do not matter for Asha. Neema is linked by the older `workerId` field.
  expect([...links]).toEqual([
    ['vib-1', 'w1'],
    ['vib-4', 'w5'],
  ]);
  // The only worker called Juma is in the trash, so Juma is created anew. "Gone" is in neither
  // list, since its own record is deleted, and that also keeps w3 from being imported.
  expect(toCreate).toMatchObject([{ id: 'vib-2' }, { id: 'vib-5' }]);
  expect(toImport).toMatchObject([{ id: 'w4', name: '—', dailyRate: 8000 }]);
});

// A field that the worker's record leaves out keeps the farm's value, whereas an empty phone is an
// answer and replaces it.
it('keeps the day rate that only the farm knows when the worker is edited, and forgets a cleared phone', () => {
  const known = { name: 'Asha', phone: '0712', dailyRate: 12_000 };
  expect(followed({ workerId: 'w1', fullName: 'Asha J' }, known)).toEqual({ ...known, name: 'Asha J' });
  expect(followed({ workerId: 'w1', phoneNumber: '', dailyRateTzs: 9000 }, known)).toEqual({
    name: 'Asha',
    phone: '',
    dailyRate: 9000,
  });
});

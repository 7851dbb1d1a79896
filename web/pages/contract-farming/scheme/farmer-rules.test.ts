/*
 * Checks the farmer rules on small made-up lists: who counts as a farmer, whose a record is, how
 * far off a due date lies and who is shown first. `NOW` is fixed and passed in, so no result
 * depends on the day the tests run.
 */
import { expect, test } from 'vitest';
import { HOUR_MS } from '#contract/durations.ts';
import { daysToDue, nearestHarvestFarmer, realFarmers, recordsByFarmer } from './farmer-rules.ts';

const NOW = Date.parse('2030-03-10T12:00:00Z');
const dueIn = (hours: number, farmerId = '') => ({ farmerId, dueDate: new Date(NOW + hours * HOUR_MS).toISOString() });

test('placeholders and copies of workers are left out until a record names them', () => {
  // 'worker' goes because both name and phone match a worker's, whatever the case of the letters;
  // 'namesake' has no phone and stays. 'half' stays because only its region is unspecified.
  const farmers = [
    { id: 'blank', name: 'UNNAMED farmer' },
    { id: 'named', name: 'Unnamed farmer' },
    { id: 'vague', name: 'Ali', region: 'Unspecified region', crop: 'unspecified crop' },
    { id: 'half', name: 'Eva', region: 'Unspecified region', crop: 'Maize' },
    { id: 'worker', name: 'juma ally', phone: '0754' },
    { id: 'namesake', name: 'Juma Ally' },
  ];
  const kept = realFarmers(
    farmers,
    [{ farmerId: 'named' }],
    [{ workerId: 'w', fullName: 'Juma Ally', phoneNumber: '0754' }],
  );
  expect(kept.map(({ id }) => id)).toEqual(['named', 'half', 'namesake']);
});

test('two farmers of one name do not share their records', () => {
  const recordsOf = recordsByFarmer([
    { id: 'own', farmerId: 'a', farmerName: 'Juma' },
    { id: 'other', farmerId: 'b', farmerName: 'Juma' },
    { id: 'by name', details: { Farmer: 'Juma' } },
  ]);
  expect(recordsOf({ id: 'a', name: 'Juma' }).map(({ id }) => id)).toEqual(['own', 'by name']);
});

// The first row also guards the sign of zero: -12 hours is -0.5 days, which rounds to -0, and
// `toBe` tells -0 from 0.
test.each([
  [[-12], 0],
  [[-13], -1],
  [[36], 2],
  [[-48, 120], -2],
  [[24, -72], 1],
  [[], undefined],
])('contracts due in %j hours are %s days away', (hours, days) => {
  expect(
    daysToDue(
      hours.map((hour) => dueIn(hour)),
      NOW,
    ),
  ).toBe(days);
});

test('the first farmer shown has the next harvest, else any contract', () => {
  // 'none' is listed first, so the second expectation fails if a farmer without contracts ranks
  // level with one whose contract is past.
  const farmers = ['none', 'past', 'later', 'soon'].map((id) => ({ id }));
  const past = dueIn(-168, 'past');
  expect(nearestHarvestFarmer(farmers, [past, dueIn(720, 'later'), dueIn(24, 'soon')], NOW)?.id).toBe('soon');
  expect(nearestHarvestFarmer(farmers, [past], NOW)?.id).toBe('past');
});

import { expect, test } from 'vitest';
import type { Fields } from '#contract/fields.ts';
import { changesBetween, combined, withChanges } from './joining.ts';

const plot = { id: 'plot-1', name: 'A1', acres: 2, crops: ['maize'], approvals: { accountant: null, owner: null } };
const trashed = { ...plot, deleted: true };

/** What a device that has seen `before` and left `after` makes of the server's list, with its change made at 50. */
function join(before: object[], after: object[], stored: object[], storedAt: number) {
  const { document, clashes } = withChanges(
    { plots: stored },
    changesBetween({ plots: before }, { plots: after }, 50),
    storedAt,
  );
  return { plots: document.plots, clashes };
}

const other = { id: 'plot-2', name: 'B' };
const withSteps = (...steps: object[]) => ({ ...plot, steps });
const [plough, sow, weed] = ['Plough', 'Sow', 'Weed'].map((action) => ({ action, day: 1, labour: 4 }));
const approved = (who: string) => ({ ...plot, approvals: { ...plot.approvals, [who]: { by: who } } });

test.each<[string, before: object[], after: object[], stored: object[], joined: object[]]>([
  ['records of both sides', [plot], [plot, other], [plot, { id: 'plot-3' }], [plot, { id: 'plot-3' }, other]],
  [
    'different fields',
    [plot],
    [{ ...plot, name: 'Mtoni' }],
    [{ ...plot, acres: 3 }],
    [{ ...plot, name: 'Mtoni', acres: 3 }],
  ],
  [
    'two approvals',
    [plot],
    [approved('accountant')],
    [approved('owner')],
    [{ ...plot, approvals: { accountant: { by: 'accountant' }, owner: { by: 'owner' } } }],
  ],
  [
    'entries of a plain list',
    [plot],
    [{ ...plot, crops: ['beans'] }],
    [{ ...plot, crops: ['maize', 'rice'] }],
    [{ ...plot, crops: ['rice', 'beans'] }],
  ],
  [
    'rows without ids',
    [withSteps({ ...plough }, { ...sow })],
    [withSteps({ ...plough, day: 9 }, { ...sow })],
    [withSteps({ ...plough, labour: 6 }, { ...sow }, { ...weed })],
    [withSteps({ ...plough, day: 9, labour: 6 }, { ...sow }, { ...weed })],
  ],
  [
    'deleted for good elsewhere',
    [trashed, other],
    [trashed, { ...other, name: 'C' }],
    [other],
    [{ ...other, name: 'C' }],
  ],
  ['deleted for good elsewhere, restored here', [trashed], [plot], [], [plot]],
  ['deleted for good here', [trashed], [], [trashed], []],
  ['deleted for good here, restored elsewhere', [trashed], [], [plot], [plot]],
  ['added here, and already there', [], [plot], [{ ...plot, note: 'Steep' }], [{ ...plot, note: 'Steep' }]],
])('%s', (_, before, after, stored, joined) => {
  expect(join(before, after, stored, 100)).toEqual({ plots: joined, clashes: [] });
});

test('of two values for one field the later one stands, and both are named', () => {
  const [mine, theirs] = [
    { ...plot, acres: 5 },
    { ...plot, acres: 7 },
  ];
  const clash = { member: 'plots', record: mine, field: 'acres', own: 5, theirs: 7 };
  expect(join([plot], [mine], [theirs], 40)).toEqual({ plots: [mine], clashes: [{ ...clash, hasReplaced: true }] });
  expect(join([plot], [mine], [theirs], 60)).toEqual({ plots: [theirs], clashes: [clash] });
  expect(join([plot], [mine], [], 60)).toMatchObject({ plots: [], clashes: [{ record: mine, field: '' }] });
});

test('each field keeps the time of its own last change', () => {
  const [first, second] = [
    { ...plot, acres: 5 },
    { ...plot, acres: 5, name: 'Mtoni' },
  ];
  const steps = (before: Fields, after: Fields, at: number) =>
    changesBetween({ plots: [before] }, { plots: [after] }, at);
  const changes = combined(steps(plot, first, 10), steps(first, second, 50));
  const { document } = withChanges({ plots: [{ ...plot, acres: 7, name: 'Juu' }] }, changes, 30);
  expect(document.plots).toEqual([{ ...plot, acres: 7, name: 'Mtoni' }]);
});

const acres = { ...plot, acres: 5 };
const beans = { ...plot, crops: ['maize', 'beans'] };
const renamed = { ...plot, name: 'Juu' };

test.each<[string, first: object[], second: object[], stored: object[], joined: object]>([
  [
    'what was taken in between is no change of its own',
    [plot, acres],
    [
      { ...acres, name: 'Juu' },
      { ...acres, name: 'Juu', crops: [] },
    ],
    [{ ...plot, name: 'Mtoni' }],
    { ...acres, name: 'Mtoni', crops: [] },
  ],
  [
    'nor is a crop that somebody else added',
    [plot, beans],
    [
      { ...plot, crops: ['maize', 'beans', 'rice'] },
      { ...plot, crops: ['beans', 'rice'] },
    ],
    [plot],
    { ...plot, crops: ['beans'] },
  ],
  ['one of what was taken in between counts', [plot, acres], [{ ...acres, name: 'Juu' }, acres], [renamed], acres],
  ['a new record stays new', [plot], [plot, acres], [], acres],
  [
    'a new record keeps what others made of it',
    [plot],
    [renamed, { ...renamed, note: 'Steep' }],
    [renamed],
    { ...renamed, note: 'Steep' },
  ],
  [
    'a tab that has not heard of the first change undoes none of it',
    [plot, { ...beans, acres: 5 }],
    [plot, { ...plot, name: 'Mtoni', crops: ['maize', 'rice'] }],
    [plot],
    { ...acres, name: 'Mtoni', crops: ['maize', 'beans', 'rice'] },
  ],
])('of two changes, %s', (_, first, second, plots, joined) => {
  const [earlier = {}, later = {}] = [first, second].map((states) => {
    const [now, was] = states.toReversed();
    return changesBetween({ plots: was ? [was] : [] }, { plots: [now] }, 50);
  });
  // Nobody disagrees, so that it does not count who was later.
  for (const storedAt of [0, 100]) {
    expect(withChanges({ plots }, combined(earlier, later), storedAt).document.plots).toEqual([joined]);
  }
});

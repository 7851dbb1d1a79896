/*
 * Runs settingsValues, joinChanges and changesOf together, as a save does when someone else has
 * stored newer settings meanwhile.
 */
import { expect, test } from 'vitest';
import { joinChanges } from '#core/saves/join.ts';
import { changesOf, settingsValues } from './settings-values.ts';

test("a rate that was changed leaves a colleague's newer rates as they are", () => {
  const before = settingsValues({ stageValuationRates: { cherry: 900, parchment: 4000, clean: 9000 } });
  // Cherry is missing because a cleared rate loses its key; parchment goes up from 4,000 to 4,500.
  const mine = { ...before, stageValuationRates: { parchment: 4500, clean: 9000 } };
  const theirs = settingsValues({
    stageValuationRates: { cherry: 900, parchment: 4000, clean: 9500, roasted: 15_000 },
  });
  // Both people's changes survive, and keys that are equal on both sides stay out of the patch.
  expect(changesOf(theirs, joinChanges({ before, mine, theirs }).values)).toEqual({
    stageValuationRates: { parchment: 4500, clean: 9500, roasted: 15_000 },
  });
});

/*
 * Runs ten calls of uneven length through runPaced, so that they finish out of order and the
 * default width of four is both reached and kept.
 */
import { expect, test } from 'vitest';
import { pause } from '#core/time/pause.ts';
import { runPaced } from './run-paced.ts';

test('keeps at most four calls open and answers in the order asked', async () => {
  const delays = [9, 1, 7, 3, 5, 0, 8, 2, 6, 4];
  let [open, mostOpen] = [0, 0];
  const outcomes = await runPaced(delays, async (delay) => {
    open += 1;
    mostOpen = Math.max(mostOpen, open);
    await pause(delay);
    open -= 1;
    return delay;
  });
  expect({ outcomes, mostOpen }).toEqual({ outcomes: delays, mostOpen: 4 });
});

import { together } from '#contract/portions.ts';
import { LongAnswer } from './route.ts';
import { letOthersIn } from './turns.ts';

/** So many rows take the server some 20 ms. */
const AT_ONCE = 20;
/**
 * Works through the rows of an import, which stand or fall alone, and lets others in between. `start` is the place of
 * the first of these few. `finish` is done once all of them are stored.
 */
export function fewAtATime<Row, Outcome extends object>(
  rows: readonly Row[],
  work: (few: Row[], start: number) => Outcome,
  finish?: () => void,
): Outcome | LongAnswer<Outcome> {
  if (rows.length <= AT_ONCE) {
    const outcome = work([...rows], 0);
    finish?.();
    return outcome;
  }
  return new LongAnswer(async (once) => {
    const next = (start: number) => once(String(start), () => work(rows.slice(start, start + AT_ONCE), start));
    let outcome = await next(0);
    for (let start = AT_ONCE; start < rows.length; start += AT_ONCE) {
      // oxlint-disable-next-line no-await-in-loop -- one step after the other
      await letOthersIn();
      // oxlint-disable-next-line no-await-in-loop -- the same
      outcome = together(outcome, await next(start));
    }
    await once('finish', () => {
      finish?.();
      return {};
    });
    return outcome;
  });
}

import { pause } from '../time/pause.ts';

let underway = 0;
let failures = 0;
const waiting: (() => void)[] = [];

/** Something that the person asked to be saved has not had its last reply. */
export const isSaving = () => underway > 0;

/** A result, a text that says why nothing was saved, or a form's attempt, which holds either. */
function hasFailed(outcome: unknown): boolean {
  if (typeof outcome !== 'object' || outcome === null) return typeof outcome === 'string';
  if ('outcome' in outcome) return hasFailed(outcome.outcome);
  return 'ok' in outcome && outcome.ok === false;
}

/**
 * Counts `work` as a save from the press to its last reply, reads included, so that the page does not go meanwhile. Forms,
 * `runRequest`, `saveOnce`, `writeInBulk` and single writes do it by themselves.
 */
export async function whileSaving<Outcome>(work: () => Outcome | Promise<Outcome>): Promise<Outcome> {
  underway += 1;
  try {
    const outcome = await work();
    if (hasFailed(outcome)) failures += 1;
    return outcome;
  } catch (error) {
    failures += 1;
    throw error;
  } finally {
    underway -= 1;
    for (const resume of underway === 0 ? waiting.splice(0) : []) resume();
  }
}

/** Resolves when nothing is being saved any more, with whether all of it has succeeded. */
export async function savesEnd(): Promise<boolean> {
  const before = failures;
  while (isSaving()) {
    await new Promise<void>((resolve) => waiting.push(resolve));
    // A save in several steps goes straight on to the next.
    await pause(0);
  }
  return failures === before;
}

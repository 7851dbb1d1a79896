import { setImmediate } from 'node:timers/promises';

const TURN_MS = 50;
/** A small request needs a few turns until it is answered. */
const TURNS_OF_A_REQUEST = 5;

/** Between two steps of long work: whoever waits is answered first. */
export async function letOthersIn(): Promise<void> {
  // oxlint-disable-next-line no-await-in-loop -- one turn after the other
  for (let turn = 0; turn < TURNS_OF_A_REQUEST; turn += 1) await setImmediate();
}

/** For long work, which awaits this after each small step: others get their turn in between. */
export function takingTurns(): () => Promise<void> | undefined {
  let started = performance.now();
  return () => {
    if (performance.now() - started < TURN_MS) return undefined;
    return letOthersIn().then(() => void (started = performance.now()));
  };
}

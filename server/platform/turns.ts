import { setImmediate } from 'node:timers/promises';

const TURN_MS = 50;

/** For long work, which awaits this after each small step: others get their turn in between. */
export function takingTurns(): () => Promise<void> | undefined {
  let started = performance.now();
  return () => {
    if (performance.now() - started < TURN_MS) return undefined;
    return setImmediate().then(() => void (started = performance.now()));
  };
}

import { useSignal } from '@preact/signals';

/** Runs one piece of work at a time: a call made while the last is unfinished does nothing. */
export function useSingleRun() {
  const running = useSignal(false);

  async function run(work: () => unknown): Promise<unknown> {
    if (running.peek()) return undefined;
    const outcome = work();
    if (!(outcome instanceof Promise)) return outcome;
    running.value = true;
    try {
      return await outcome;
    } finally {
      running.value = false;
    }
  }

  return { running: running.value, run };
}

import { tenantId } from '../session/session-store.ts';
import type { CopyPrefix } from '../storage/company-copies.ts';
import { companyCopy } from '../storage/tenant-storage.ts';

interface Question<Answer> {
  /** Begins the answer's place in the device's storage. */
  key: CopyPrefix;
  lifetimeMs: number;
  /** What a visitor gets. */
  none: Answer;
  ask: () => Promise<Answer>;
  onAnswer?: (answer: Answer) => void;
}

/** An answer about the signed-in company that other modules want often. It is asked once in its lifetime. */
export function createRememberedAnswer<Answer extends object>(question: Question<Answer>) {
  type Remembered = Answer & { tenantId: string; at: number };
  const device = companyCopy<Remembered>(question.key);
  let memory: Remembered | undefined;
  let inFlight: Promise<Answer> | undefined;

  const known = (): Answer | undefined =>
    [memory, device.read()].find(
      (kept) => kept?.tenantId === tenantId() && Date.now() - kept.at < question.lifetimeMs,
    ) ?? undefined;

  async function resolve(force = false): Promise<Answer> {
    if (!tenantId()) return question.none;
    const current = force ? undefined : (known() ?? inFlight);
    if (current) return current;
    const asked = (inFlight = question.ask());
    const answer = await asked;
    // An answer that was asked for before `forget` is not remembered over it.
    if (inFlight === asked) {
      inFlight = undefined;
      memory = { ...answer, tenantId: tenantId(), at: Date.now() };
      device.write(memory);
      question.onAnswer?.(answer);
    }
    return answer;
  }

  function forget(): void {
    memory = inFlight = undefined;
    device.write(null);
  }

  return { known, resolve, forget };
}

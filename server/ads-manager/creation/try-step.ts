import type { TenantContext } from '#server/platform/context.ts';
import { Refusal } from '#server/platform/refuse.ts';

/** One of several independent steps: its refusal is handed back, and undoes that step alone. */
export function tryStep<Outcome>({ db }: TenantContext, step: () => Outcome): Outcome | Refusal {
  try {
    return db.transaction(step);
  } catch (error) {
    if (error instanceof Refusal) return error;
    throw error;
  }
}

import { MINUTE_MS } from '#contract/durations.ts';
import { isUsable, type Process } from '#contract/manufacturing/crushing/settings.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { createRememberedAnswer } from '#core/requests/remembered-answer.ts';

interface Usage {
  /** Every failure counts as no. */
  active: boolean;
  processes: Process[];
}

const NOT_ACTIVE: Usage = { active: false, processes: [] };

const requests = createModuleData();

async function ask(): Promise<Usage> {
  const usage = await requests.call('GET /manufacturing/crushing/usage');
  if (!usage.ok || usage.data.active !== true) return NOT_ACTIVE;
  const read = await requests.call('GET /manufacturing/crushing/settings');
  const listed = read.ok && read.data.settings?.processes;
  return { active: true, processes: Array.isArray(listed) ? listed.filter(isUsable) : [] };
}

const { resolve, forget: invalidate } = createRememberedAnswer({
  key: 'vexla-crushing-usage:',
  lifetimeMs: 10 * MINUTE_MS,
  none: NOT_ACTIVE,
  ask,
});

/** Tells other modules whether the company runs a quarry, and which processes a cost may be booked to. */
export const VexlaCrushing = { resolve, invalidate };

Object.assign(globalThis, { VexlaCrushing });

import { MINUTE_MS } from '#contract/durations.ts';
import { isUsable, type Process } from '#contract/manufacturing/crushing/settings.ts';
import { createModuleData } from '#core/module-data.ts';
import { tenantId } from '#core/session/session-store.ts';
import { tenantJson } from '#core/tenant-storage.ts';

const CACHE_TTL_MS = 10 * MINUTE_MS;

interface Usage {
  /** Every failure counts as no. */
  active: boolean;
  processes: Process[];
}

type Remembered = Usage & { tenantId: string; at: number };

const NOT_ACTIVE: Usage = { active: false, processes: [] };

const requests = createModuleData();
const device = tenantJson<Remembered>('vexla-crushing-usage:');
let memory: Remembered | undefined;
let inFlight: Promise<Usage> | undefined;

async function ask(): Promise<Usage> {
  const usage = await requests.call('GET /manufacturing/crushing/usage');
  if (!usage.ok || usage.data.active !== true) return NOT_ACTIVE;
  const read = await requests.call('GET /manufacturing/crushing/settings');
  const listed = read.ok && read.data.settings?.processes;
  return { active: true, processes: Array.isArray(listed) ? listed.filter(isUsable) : [] };
}

const isCurrent = (kept: Remembered | null | undefined) =>
  kept?.tenantId === tenantId() && Date.now() - kept.at < CACHE_TTL_MS;

async function resolve(force = false): Promise<Usage> {
  if (!tenantId()) return NOT_ACTIVE;
  const known = !force && ([memory, device.read()].find(isCurrent) ?? inFlight);
  if (known) return known;
  const asked = (inFlight = ask().catch(() => NOT_ACTIVE));
  const usage = await asked;
  if (inFlight === asked) {
    inFlight = undefined;
    device.write((memory = { ...usage, tenantId: tenantId(), at: Date.now() }));
  }
  return usage;
}

function invalidate(): void {
  memory = inFlight = undefined;
  device.write(null);
}

/** Tells other modules whether the company runs a quarry, and which processes a cost may be booked to. */
export const VexlaCrushing = { resolve, invalidate };

Object.assign(globalThis, { VexlaCrushing });

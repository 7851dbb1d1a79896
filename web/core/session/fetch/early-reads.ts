import { addDays, addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import { isSaving } from '#core/saves/underway.ts';
import { storedLanguage } from '#core/storage/language-storage.ts';
import { readChoice, readStoredJson } from '#core/storage/storage.ts';
import { locationInForce } from '../location-scope.ts';
import {
  ACTIVE_BRANCH_PREFIX,
  ACTIVE_WAREHOUSE_PREFIX,
  ACTOR_KEY,
  storedTenantId,
  WAREHOUSES_PREFIX,
} from '../session-keys.ts';
import { describeRequest, readKey } from './describe-request.ts';

declare global {
  /** Replies that the head script asked for and no screen has taken yet, by `readKey`. */
  var __vexlaEarlyReads: Map<string, Promise<Response | null>> | undefined;
}

/** A reply that nothing took by then is too old for whatever asks later. */
const KEPT_MS = 15_000;

function dataIn(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/**
 * Takes in the whole reply as it comes, and lets any number of readers have its text at once. A section whose code comes
 * later is then drawn with its data, not with a placeholder first. Nothing of it serves before the session is confirmed.
 */
async function readAhead(
  address: string,
  headers: Headers,
  session: Promise<Response | null>,
): Promise<Response | null> {
  try {
    const response = await fetch(address, { headers });
    const text = await response.text();
    // The processor has time now, and none to spare once the code is here.
    let parsed = dataIn(text);
    if (!response.ok || !(await session)?.ok) return null;
    return Object.assign(response, {
      clone: () => response,
      text: async () => text,
      // Each reader may change what it gets.
      async json() {
        const data = parsed ?? JSON.parse(text);
        parsed = undefined;
        return data;
      },
    });
  } catch {
    return null;
  }
}

async function firstListed(reply: Promise<Response | null> | undefined): Promise<string | undefined> {
  const listed = Object.values((await (await reply)?.json()) ?? {}).find(Array.isArray);
  return listed?.[0]?.id;
}

/**
 * Sends a section's first reads as the page itself would, together with the session's check. `:chosen` is the record that
 * the page showed last. Where none is remembered, it is the first that the last of the other reads lists.
 */
export function sendEarlyReads(paths: string[], chosen: string | null = null): void {
  const session = globalThis.__vexlaSessionPrefetch;
  if (!session) return;

  const headers = new Headers({ Authorization: `Bearer ${session.token}`, 'Accept-Language': storedLanguage() });
  const tenantId = storedTenantId();
  const choice = (prefix: string) => (readChoice(prefix + tenantId) ?? '').replace(/^all$/, '');
  const { branchId, warehouseId } = locationInForce({
    branchId: choice(ACTIVE_BRANCH_PREFIX),
    warehouseId: choice(ACTIVE_WAREHOUSE_PREFIX),
    shops: readStoredJson(WAREHOUSES_PREFIX + tenantId),
    member: readStoredJson(ACTOR_KEY),
  });
  if (branchId) headers.set('X-Active-Branch', branchId);
  if (warehouseId) headers.set('X-Active-Warehouse', warehouseId);

  const year = new Date().getFullYear();
  const values: Record<string, string | number> = {
    tenant: tenantId,
    ...(chosen && { chosen }),
    branch: branchId,
    today: today(),
    weekAgo: addDays(today(), -7),
    monthAgo: addDays(today(), -30),
    halfYearAgo: addMonths(startOfMonth(today()), -5),
    year,
    lastYear: year - 1,
  };
  const filled = (mark: string, name: string) => encodeURIComponent(values[name] ?? mark);

  const replies = new Map<string, Promise<Response | null>>();
  const send = (path: string) => {
    const address = `/api${path.replaceAll(/:(tenant|chosen|branch|today|weekAgo|monthAgo|halfYearAgo|year|lastYear)/g, filled).replaceAll(/&\w+=(?=&|$)/g, '')}`;
    replies.set(readKey(address, headers), readAhead(address, headers, session.promise));
  };
  const awaited = chosen ? [] : paths.filter((path) => path.includes(':chosen'));
  for (const path of paths) if (!awaited.includes(path)) send(path);
  if (awaited.length > 0) {
    void firstListed([...replies.values()].at(-1)).then((id) => {
      if (id) values.chosen = id;
      if (id) awaited.forEach(send);
    });
  }
  globalThis.__vexlaEarlyReads = replies;
  setTimeout(() => replies.clear(), KEPT_MS);
}

/**
 * Hands each early reply to the first read that asks the very same. Once something is being saved
 * none of them serves: what it is worked out from must be what is stored now.
 */
export function answerFromEarlyReads(send: typeof fetch): typeof fetch {
  return async (input, init) => {
    const replies = globalThis.__vexlaEarlyReads;
    if (!replies?.size) return send(input, init);

    const { address, method, headers } = describeRequest(input, init);
    if (method !== 'GET' || isSaving()) replies.clear();
    const key = readKey(address, headers);
    const early = replies.get(key);
    replies.delete(key);
    return (early && (await early)) ?? send(input, init);
  };
}

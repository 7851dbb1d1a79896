import { FAILED_SAVES_KEY } from '../storage/company-copies.ts';
import { readForTab, writeForTab } from '../storage/storage.ts';
import { type FailedSave, isAnother } from './failed-saves.ts';
import { isStored, KEY_HEADER, SAME_SAVE_FOR_MS, type Write } from './write.ts';

/** What a form has added without an answer. Its draft outlasts a reload, and is still the same save then. */
interface KeptWrite {
  address: string;
  key: string;
  prints: string[];
  at: number;
}

/** By the pages before this one. */
let left: KeptWrite[] = JSON.parse(readForTab(FAILED_SAVES_KEY) ?? '[]');
let turns = 0;

/** Salted with the key: the content may hold a password, which nobody must find out from this. */
function printsOf({ content, timeless }: Write, key: string): Promise<string[]> {
  const print = async (text: string) =>
    new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(key + text))).join();
  return Promise.all([content, timeless].map(print));
}

export async function keep(saves: FailedSave[], made: Write[]): Promise<void> {
  const turn = (turns += 1);
  left = left.filter(({ address }) => !made.some((later) => isStored(later) && isAnother(address, later)));
  const kept = saves.flatMap(({ writes, at }) =>
    writes.map(async (write): Promise<KeptWrite[]> => {
      const { address, init, adds, fate } = write;
      const key = init.headers[KEY_HEADER] ?? '';
      return adds && fate !== 'refused' ? [{ address, key, prints: await printsOf(write, key), at }] : [];
    }),
  );
  const all = [...left, ...(await Promise.all(kept)).flat()];
  if (turn === turns) writeForTab(FAILED_SAVES_KEY, all.length > 0 ? JSON.stringify(all) : null);
}

/** The earlier try of `fresh`, with its key. */
export async function recall(fresh: Write): Promise<Write[]> {
  for (const one of left.filter(({ at }) => Date.now() - at < SAME_SAVE_FOR_MS)) {
    const prints = await printsOf(fresh, one.key);
    if (!left.includes(one) || !prints.some((print) => one.prints.includes(print))) continue;
    left = left.filter((other) => other !== one);
    const headers = { ...fresh.init.headers, [KEY_HEADER]: one.key };
    return [{ ...fresh, init: { ...fresh.init, headers }, hasLeft: true }];
  }
  return [];
}

import { FAILED_SAVES_KEY } from '../storage/company-copies.ts';
import { readForTab, writeForTab } from '../storage/storage.ts';
import { type FailedSave, isAnother, type Running } from './failed-saves.ts';
import { isInDoubt, isStored, KEY_HEADER, SAME_SAVE_FOR_MS, type Write } from './write.ts';

/** What a form has added without an answer. Its draft outlasts a reload, and is still the same save then. */
interface KeptWrite {
  address: string;
  key: string;
  prints: string[];
  at: number;
}

/** By the pages before this one. */
let left: KeptWrite[] = JSON.parse(readForTab(FAILED_SAVES_KEY) ?? '[]');
const printed = new WeakMap<Write, string[]>();

/** Salted with the key, so that equal contents leave different prints. */
function printsOf({ content, timeless }: Write, key: string): Promise<string[]> {
  const print = async (text: string) =>
    new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(key + text))).join();
  return Promise.all([content, timeless].map(print));
}

const keyOf = ({ init }: Write) => init.headers[KEY_HEADER] ?? '';

/** Even the print of a short secret would give it away to whoever tries them all. */
const HOLDS_SECRET = /(?:password|pin|secret)\\*":/i;

/** Before `keep` can keep it. A page without encryption keeps nothing. */
export async function prepare(write: Write): Promise<void> {
  if (!HOLDS_SECRET.test(write.content)) printed.set(write, await printsOf(write, keyOf(write)).catch(() => []));
}

/** At once, since the page may go as soon as a save has ended. */
export function keep(failed: FailedSave[], running: Running[], made: Write[]): void {
  left = left.filter(({ address }) => !made.some((later) => isStored(later) && isAnother(address, later)));
  const cutOff = running.filter((press) => press.made.some(isInDoubt));
  const saves = [...failed, ...cutOff.map((press) => ({ writes: press.made, at: Date.now() }))];
  const writes = saves.flatMap((save) => save.writes.map((write) => ({ write, at: save.at })));
  const kept = writes.flatMap(({ write, at }): KeptWrite[] => {
    const prints = printed.get(write) ?? [];
    return prints.length > 0 && write.fate !== 'refused'
      ? [{ address: write.address, key: keyOf(write), prints, at }]
      : [];
  });
  const all = [...left, ...kept].filter(({ at }) => Date.now() - at < SAME_SAVE_FOR_MS);
  writeForTab(FAILED_SAVES_KEY, all.length > 0 ? JSON.stringify(all) : null);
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

import { draftAuthor } from '../drafts/draft-store.ts';
import { lockPage, thisPage } from '../drafts/page-lock.ts';
import { FORMER_MESSAGES_KEY, FORMER_SENDS_KEY, UNANSWERED_KEY } from '../storage/company-copies.ts';
import { readForTab, writeForTab } from '../storage/storage.ts';
import { printsOf, readKept, takeOver, writeKept } from './kept-list.ts';
import { SAME_SAVE_FOR_MS } from './write.ts';

/**
 * What may have gone out without an answer, by its content: whoever closes the form or the page, and sends the same again,
 * means the same. The key is the id of what was stored for it, or what the server knows a repeat by.
 */
const unanswered = new Map<string, { key: string; at: number }>();

function keyHere(content: string): string | undefined {
  const own = unanswered.get(content);
  return own && Date.now() - own.at < SAME_SAVE_FOR_MS ? own.key : undefined;
}

export function forgetUnanswered(key: string): void {
  for (const [content, own] of unanswered) if (own.key === key) unanswered.delete(content);
  const others = readKept(UNANSWERED_KEY).filter((one) => one.key !== key);
  writeKept(UNANSWERED_KEY, others);
}

/** Before it is sent, since the page may go at any time. A page without encryption keeps it to itself. */
export async function keepUnanswered(content: string, key: string, at = Date.now()): Promise<void> {
  forgetUnanswered(key);
  unanswered.set(content, { key, at });
  lockPage();
  const prints = await printsOf([content], key).catch(() => []);
  const kept = { key, prints, at, author: draftAuthor(), page: thisPage };
  writeKept(UNANSWERED_KEY, [...readKept(UNANSWERED_KEY).filter((one) => one.key !== key), kept]);
}

/** An older release kept them in the tab, as they were. */
async function takeFormer(): Promise<void> {
  const [messages, sends] = [FORMER_MESSAGES_KEY, FORMER_SENDS_KEY].map((name) => JSON.parse(readForTab(name) ?? '[]'));
  for (const name of [FORMER_MESSAGES_KEY, FORMER_SENDS_KEY]) writeForTab(name, null);
  for (const { print, stored, at } of messages)
    await keepUnanswered(print, stored.campaignId ?? stored.postId ?? stored.invoiceId, at);
  for (const [content, { sendKey, at }] of sends) await keepUnanswered(content, sendKey, at);
}

/** The key of an earlier try. */
export async function findUnanswered(content: string): Promise<string | undefined> {
  await takeFormer();
  return keyHere(content) ?? (await takeOver(UNANSWERED_KEY, [content]).catch(() => undefined))?.key;
}

/** Keeps it under the key of its earlier try, or else the `fresh` one. Two presses at once get the same. */
export async function claimUnanswered(content: string, fresh: string): Promise<string> {
  const earlier = await findUnanswered(content);
  const key = keyHere(content) ?? earlier ?? fresh;
  await keepUnanswered(content, key);
  return key;
}

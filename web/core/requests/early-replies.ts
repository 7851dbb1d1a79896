/** What has arrived before is read well within so many steps. */
const STEPS = 40;

let others: Promise<void> | undefined;

async function readOthers(): Promise<void> {
  for (let step = 0; step < STEPS; step += 1) await Promise.resolve();
  others = undefined;
}

/**
 * Lets replies that the head script had asked for before the page's code came be shown together. One after the other, each
 * would draw the whole view anew. None waits for one that is still on its way.
 */
export async function withOtherReplies<Reply>(read: Promise<Reply>): Promise<Reply> {
  const reply = await read;
  if (globalThis.__vexlaEarlyReads) await (others ??= readOthers());
  return reply;
}

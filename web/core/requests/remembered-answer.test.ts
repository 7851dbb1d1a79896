/*
 * Checks how a remembered answer is shared, and how `forget` overrides one still on its way.
 */
import { expect, test, vi } from 'vitest';
import { createRememberedAnswer } from './remembered-answer.ts';

// Without a tenant, `resolve` would return `none` and never ask.
vi.mock('../session/session-store.ts', () => ({ tenantId: () => 'tenant-1', actor: { value: null } }));

test('an answer is asked for once, and one from before a change is not kept over it', async () => {
  const answers = ['old', 'new', 'newer'];
  const ask = vi.fn(async () => ({ text: answers.shift() }));
  const remembered = createRememberedAnswer({
    key: 'vexla-projects:',
    lifetimeMs: 1000,
    none: { text: undefined },
    ask,
  });

  const early = remembered.resolve();
  remembered.forget();
  expect(await early).toEqual({ text: 'old' });
  expect(remembered.known()).toBeUndefined();

  // The second call joins the first one's request, and the third finds the answer in memory.
  await Promise.all([remembered.resolve(), remembered.resolve()]);
  expect(await remembered.resolve()).toMatchObject({ text: 'new' });
  expect(ask).toHaveBeenCalledTimes(2);
});

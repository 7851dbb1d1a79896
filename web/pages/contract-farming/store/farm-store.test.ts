/*
 * Checks that a change made just before sign-out is kept as unsent, so that the same user finds it
 * after signing in again.
 */
import { expect, test, vi } from 'vitest';
import { clearAuth, saveAuth } from '#core/session/session-store.ts';
import { openFakePage } from '#core/session/testing/fake-page.ts';
import { unsentChanges } from '#core/storage/unsent-changes.ts';
import { addRecords, farmStore } from './farm-store.ts';

test('what was changed just before the session ends waits on the device for its author', async () => {
  const sent = openFakePage();
  const signIn = () => saveAuth({ token: 'token', actor: { tenantId: 't-1', userId: 'user-1', roles: ['owner'] } });
  signIn();
  void farmStore.load();
  void farmStore.reload();
  await vi.advanceTimersByTimeAsync(0);
  await sent[0]?.answer({ data: null, updatedAt: null });
  addRecords('farms', { id: 'farm-1', name: 'Kuu' });
  // The pause that normally leads to `store` has not run out, so here it is beforeSessionEnds that
  // has to run it.
  clearAuth();
  signIn();
  expect(unsentChanges('fm-blob').all()).toMatchObject({ 'farms/farm-1': { now: { name: 'Kuu' } } });
});

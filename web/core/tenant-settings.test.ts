/*
 * Plays a failed read, a refused save and a change against a fake page, whose `sent` list holds
 * the requests in order.
 */
import { expect, test, vi } from 'vitest';
import { openFakePage } from './session/testing/fake-page.ts';
import { changeTenantSettings, saveTenantSettings, tenantSettings } from './tenant-settings.ts';

test('nothing is saved over a read that failed, and a change starts from a fresh one', async () => {
  const sent = openFakePage();
  void tenantSettings.load();
  await sent[0]?.answer({ error: 'server_error' }, 500);
  // The refused save starts a new read, which is `sent[1]`.
  expect(await saveTenantSettings({ tin: '' })).toMatchObject({ ok: false, status: 500 });
  await sent[1]?.answer({ settings: { quoteValidityDays: 30 } });

  const saving = changeTenantSettings(({ quoteValidityDays = 0 }) => ({ quoteValidityDays: quoteValidityDays + 1 }));
  // The change waits its turn in a promise chain, so its read goes out only after this.
  await vi.advanceTimersByTimeAsync(0);
  await sent[2]?.answer({ settings: { tin: '123-456-789', quoteValidityDays: 14 } });
  await sent[3]?.answer({});
  await saving;

  // The change was computed from the fresh 14, not the earlier 30.
  expect(sent.flatMap(({ body }) => body ?? [])).toEqual([{ quoteValidityDays: 15 }]);
  expect(tenantSettings.data).toEqual({ tin: '123-456-789', quoteValidityDays: 15 });
});

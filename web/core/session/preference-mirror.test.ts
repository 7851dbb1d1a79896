/*
 * Runs the mirror on a fake page signed in to `t-1`: writes go through the patched `setItem`, and
 * the requests it sends are answered by hand.
 */
import { expect, test, vi } from 'vitest';
import { tenantSettings } from '#core/tenant-settings.ts';
import { mirrorPreferences } from './preference-mirror.ts';
import { openFakePage } from './testing/fake-page.ts';

test("a company's own preferences are mirrored, and an unsent one outlasts the server's copy", async () => {
  const sent = openFakePage();
  mirrorPreferences();
  localStorage.setItem('vexla-mfg-default-mode:t-12', 'restaurant');
  localStorage.setItem('vexla-mfg-default-mode:t-1', 'factory');
  await vi.advanceTimersByTimeAsync(1000);
  // Restarts the two-second wait after one second, so `factory` is never sent. The key is still
  // marked unsent, which is why `older` is passed over below.
  localStorage.setItem('vexla-mfg-default-mode:t-1', 'coffee');

  await sent[0]?.answer({ 'pref:vexla-mfg-default-mode:t-1': 'older', 'pref:vexla-hotel-roles:t-1': '{}' });
  expect(tenantSettings.data).toBeDefined();
  expect(localStorage.getItem('vexla-hotel-roles:t-1')).toBe('{}');

  await vi.advanceTimersByTimeAsync(2000);
  expect(sent.slice(1).map(({ body }) => body)).toEqual([{ 'pref:vexla-mfg-default-mode:t-1': 'coffee' }]);
});

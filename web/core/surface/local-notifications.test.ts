/*
 * Runs the notification wrapper without a shell and then against a stubbed one whose plugin can
 * only schedule and cancel. It checks what reaches the plugin and what the wrapper answers for the
 * calls that the plugin lacks.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { notificationsLocal } from './local-notifications.ts';
import type { PhonePlugins } from './phone-plugins.ts';

afterEach(() => void vi.unstubAllGlobals());

it('hands the phone whole notifications, each with an id of its own', async () => {
  expect(notificationsLocal()).toBeNull();

  const schedule = vi.fn<NonNullable<PhonePlugins['LocalNotifications']>['schedule']>();
  const plugins: PhonePlugins = { LocalNotifications: { schedule, cancel: async () => {} } };
  vi.stubGlobal('VexlaShellRuntime', { getPlatform: () => 'android', plugins });
  const at = new Date();
  await notificationsLocal()?.schedule([{ body: 'Rent is due', schedule: { at } }, { id: 7, title: 'Stock' }, {}]);

  // The fallbacks let a missing call fail in the comparison below.
  const { notifications = [] } = schedule.mock.lastCall?.[0] ?? {};
  expect(notifications).toMatchObject([
    { title: 'Vexla', body: 'Rent is due', schedule: { at }, extra: null },
    { id: 7, title: 'Stock', body: '' },
    { title: 'Vexla' },
  ]);
  // The middle notification brings its own id 7 yet still takes up a number, so the outer two
  // differ by 2.
  expect(Number(notifications[2]?.id) - Number(notifications[0]?.id)).toBe(2);
  expect(await notificationsLocal()?.requestPermission()).toEqual({ display: 'granted' });
  expect(await notificationsLocal()?.getPending()).toEqual({ notifications: [] });
});

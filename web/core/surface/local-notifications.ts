import type { LocalNotification } from './phone-plugins.ts';
import { phonePlugins } from './surface.ts';

/** The phone's own notifications, or null where there are none. */
export function notificationsLocal() {
  const plugin = phonePlugins().LocalNotifications;
  if (!plugin) return null;

  return {
    // A shell without this call counts as having permission.
    requestPermission: async () => plugin.requestPermissions?.() ?? { display: 'granted' },
    schedule(items: Partial<LocalNotification>[]) {
      const now = Date.now();
      // An empty title gives way to the default, but an empty body is kept as it is.
      const notifications = items.map(({ id, title, body, schedule, extra }, index) => ({
        id: id ?? now + index,
        title: title || 'Vexla',
        body: body ?? '',
        schedule,
        extra: extra ?? null,
      }));
      return plugin.schedule({ notifications });
    },
    cancel: (ids: number[]) => plugin.cancel({ notifications: ids.map((id) => ({ id })) }),
    getPending: async () => plugin.getPending?.() ?? { notifications: [] },
  };
}

import type { NotificationSettings } from '#contract/notifications/senders.ts';
import { createResource } from '#core/resource.ts';
import { tenantApi } from '#core/session/tenant-api.ts';

/** The company's own SMS and e-mail senders. */
export const notificationSettings = createResource(() => tenantApi.get<NotificationSettings>('/notification-settings'));

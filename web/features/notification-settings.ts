import type { NotificationSettings } from '#contract/notifications/senders.ts';
import { createApi } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantId } from '#core/session/session-store.ts';

export const senderRequests = createApi({ query: () => ({ tenantId: tenantId() }) });

/** The company's own SMS and e-mail senders. */
export const notificationSettings = createResource(() =>
  senderRequests.get<NotificationSettings>('/notification-settings'),
);

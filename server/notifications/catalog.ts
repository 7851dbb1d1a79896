import {
  effectiveWording,
  PLACEHOLDER,
  type NotificationTemplate,
  type Wording,
  type WordingField,
} from '#contract/notifications/catalog.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export interface Notification extends Omit<NotificationTemplate, 'copy'> {
  module: string;
}

export const catalog = new Map<string, Notification>();

export const ownWordings = defineCollection<{ key: string; copy: Wording }, 'key'>({
  name: 'notification-wordings',
  noun: 'wording',
  idField: 'key',
});

/** Puts a module's notification into the catalogue, where each company can reword it. */
export function defineNotification(notification: Notification): Notification {
  catalog.set(notification.key, notification);
  return notification;
}

export function withOwnWording(context: TenantContext, notification: Notification): NotificationTemplate {
  return { ...notification, copy: ownWordings.find(context, notification.key)?.copy ?? {} };
}

/**
 * The text to send: the company's wording, else the default, with its placeholders filled.
 * @public
 */
export function notificationText(
  context: TenantContext,
  notification: Notification,
  field: WordingField,
  values: Record<string, string>,
): string {
  const wording = effectiveWording(withOwnWording(context, notification), field);
  return wording.replace(PLACEHOLDER, (_placeholder, name: string) => values[name] ?? '');
}

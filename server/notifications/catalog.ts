import type { ModuleKey } from '#contract/company/module-keys.ts';
import {
  effectiveWording,
  PLACEHOLDER,
  placeholdersIn,
  WORDING_FIELDS,
  type NotificationTemplate,
  type Wording,
  type WordingField,
} from '#contract/notifications/catalog.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const LONGEST_WORDING = 4000;

export interface Notification extends Omit<NotificationTemplate, 'copy'> {
  module: ModuleKey;
}

export const catalog = new Map<string, Notification>();

const ownWordings = defineCollection<{ key: string; copy: Wording }, 'key'>({
  name: 'notification-wordings',
  module: 'tenant',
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

export function dropWording(context: TenantContext, key: string): void {
  if (ownWordings.find(context, key)) ownWordings.remove(context, key);
}

/** Replaces the company's own wording of a notification. */
export function saveWording(context: TenantContext, notification: Notification, wording: Wording): void {
  const { key, defaults = {} } = notification;
  if (WORDING_FIELDS.some((field) => (wording[field]?.length ?? 0) > LONGEST_WORDING)) {
    refuse(400, 'copy_too_long', ['The message is too long.', 'Ujumbe ni mrefu mno.']);
  }
  const unknown = placeholdersIn(wording).find((name) => !placeholdersIn(defaults).includes(name));
  if (unknown)
    refuse(400, 'unknown_placeholder', [
      `This message cannot fill in {{${unknown}}}.`,
      `Ujumbe huu hauwezi kujaza {{${unknown}}}.`,
    ]);

  // A text left at its default is not stored, so it follows later changes of the default.
  const changed = WORDING_FIELDS.filter((field) => wording[field] && wording[field] !== defaults[field]);
  dropWording(context, key);
  ownWordings.insert(context, { key, copy: Object.fromEntries(changed.map((field) => [field, wording[field]])) });
}

/** The text to send: the company's wording, else the default, with its placeholders filled. */
export function notificationText(
  context: TenantContext,
  notification: Notification,
  field: WordingField,
  values: Record<string, string>,
): string {
  const wording = effectiveWording(withOwnWording(context, notification), field);
  return wording.replace(PLACEHOLDER, (_placeholder, name: string) => values[name] ?? '');
}

/*
 * Holds the shared list of notification templates, the rule for a template's key, and the step
 * that stores the built-in templates when the list has none.
 */
import type { NotificationTemplate } from '#contract/messaging/notification-requests.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { messagingData } from '#features/messaging-data.ts';

export const notificationTemplates = messagingData.list('GET /notifications/templates', 'templates', { bare: true });

/**
 * Falls back to the id for a template without a key; an empty key is kept, since ?? replaces only
 * null and undefined.
 */
export const templateKey = ({ key, id }: NotificationTemplate) => key ?? id;

/** Only after a read that was truly empty: posting the defaults after a failed one could overwrite edited texts. */
export async function ensureDefaultTemplates(): Promise<void> {
  const stored = await notificationTemplates.load();
  if (!stored.ok || stored.data.length > 0) return;
  // Imported after the check, so the default texts are loaded only when they are about to be
  // stored.
  const { DEFAULT_TEMPLATES } = await import('#contract/messaging/templates.ts');
  // The posts run side by side, and lang stores each name and text in the one language in use now.
  await writeInBulk(() =>
    Promise.all(
      DEFAULT_TEMPLATES.map(({ key, name, swahiliName, bodyTemplate, swahiliBody, channels }) =>
        messagingData.call('POST /notifications/templates', {
          body: { key, name: lang(name, swahiliName), bodyTemplate: lang(bodyTemplate, swahiliBody), channels },
        }),
      ),
    ),
  );
}

/*
 * Serves a company's announcements and lets its members read, replace and reset the wording of
 * notifications. Any member reaches these routes, so the catalogue ones check access to the
 * notification's module themselves.
 */
import * as v from 'valibot';
import { MODULE_KEYS } from '#contract/company/module-keys.ts';
import { trimmedText } from '#contract/field-shapes.ts';
import type { Announcement } from '#contract/notifications/activity.ts';
import { WORDING_FIELDS } from '#contract/notifications/catalog.ts';
import { defineArea } from '#server/platform/area.ts';
import { requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { catalog, dropWording, saveWording, withOwnWording } from './catalog.ts';
import './messaging-notifications.ts';

/** What the platform has announced to this company. */
export const announcements = defineCollection<Announcement, 'notificationId'>({
  name: 'announcements',
  module: 'tenant',
  noun: 'announcement',
  idField: 'notificationId',
});

/**
 * A field left out counts as not reworded: saving replaces the company's whole wording, so that
 * field returns to its default.
 */
const wordingBody = v.object(v.entriesFromList(WORDING_FIELDS, v.optional(trimmedText)));

function notificationFor(context: MemberContext, key: string) {
  const notification = catalog.get(key) ?? refuseAsMissing('template');
  // The module is known only once the notification is found, so an unknown key is refused before
  // access is checked.
  requireModule(context, [notification.module]);
  return notification;
}

export const notificationsArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /notifications/announcements', (context) => ({ announcements: announcements.latest(context, 10) })),

    serve('GET /notifications/catalog', (context) => {
      const { module } = context.query;
      requireModule(
        context,
        MODULE_KEYS.filter((key) => key === module),
      );
      const notifications = [...catalog.values()].filter((notification) => notification.module === module);
      return { templates: notifications.map((notification) => withOwnWording(context, notification)) };
    }),

    serve('PUT /notifications/catalog/:key', { body: wordingBody }, (context) => {
      const notification = notificationFor(context, context.params.key);
      saveWording(context, notification, context.body);
      return { template: withOwnWording(context, notification) };
    }),

    serve('DELETE /notifications/catalog/:key', (context) => {
      // The access check runs first, as the argument. With no wording stored dropWording does
      // nothing, so repeating the request still succeeds.
      dropWording(context, notificationFor(context, context.params.key).key);
      return { ok: true };
    }),
  ],
});

import * as v from 'valibot';
import type { Announcement } from '#contract/notifications/activity.ts';
import { placeholdersIn, WORDING_FIELDS } from '#contract/notifications/catalog.ts';
import { defineArea } from '#server/platform/area.ts';
import { requireModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { route } from '#server/platform/route.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { catalog, ownWordings, withOwnWording } from './catalog.ts';
import './messaging-notifications.ts';

const LONGEST_WORDING = 4000;

/** What the platform has announced to this company. */
export const announcements = defineCollection<Announcement, 'notificationId'>({
  name: 'announcements',
  noun: 'announcement',
  idField: 'notificationId',
});

const wordingBody = v.object(v.entriesFromList(WORDING_FIELDS, v.optional(v.pipe(v.string(), v.trim()))));

function notificationFor(context: MemberContext, key: string) {
  const notification = catalog.get(key) ?? refuseAsMissing('template');
  requireModule(context.member, [notification.module]);
  return notification;
}

function dropWording(context: MemberContext, key: string): void {
  if (ownWordings.find(context, key)) ownWordings.remove(context, key);
}

export const notificationsArea = defineArea({
  prefix: '/api/notifications',
  routes: [
    route('GET /announcements', (context) => ({ announcements: announcements.latest(context, 10) })),

    route('GET /catalog', (context) => {
      const module = context.query.module ?? '';
      requireModule(context.member, [module]);
      const notifications = [...catalog.values()].filter((notification) => notification.module === module);
      return { templates: notifications.map((notification) => withOwnWording(context, notification)) };
    }),

    route('PUT /catalog/:key', { body: wordingBody }, (context) => {
      const notification = notificationFor(context, context.params.key);
      const { key, defaults = {} } = notification;
      const { body } = context;
      if (WORDING_FIELDS.some((field) => (body[field]?.length ?? 0) > LONGEST_WORDING)) {
        refuse(400, 'copy_too_long', 'The message is too long.');
      }
      const unknown = placeholdersIn(body).find((name) => !placeholdersIn(defaults).includes(name));
      if (unknown) refuse(400, 'unknown_placeholder', `This message has no value for {{${unknown}}}.`);

      // A text left at its default is not stored, so it follows later changes of the default.
      const changed = WORDING_FIELDS.filter((field) => body[field] && body[field] !== defaults[field]);
      dropWording(context, key);
      ownWordings.insert(context, { key, copy: Object.fromEntries(changed.map((field) => [field, body[field]])) });
      return { template: withOwnWording(context, notification) };
    }),

    route('DELETE /catalog/:key', (context) => {
      dropWording(context, notificationFor(context, context.params.key).key);
      return { ok: true };
    }),
  ],
});

import * as v from 'valibot';
import { collectionRoutes } from '#server/platform/collection-routes.ts';
import { refuse } from '#server/platform/refuse.ts';
import { route } from '#server/platform/route.ts';
import { contactGroups, contacts } from './contacts.ts';

export const groupRoutes = [
  route('GET /contact-groups', (context) => {
    const memberships = contacts.list(context).flatMap((contact) => contact.groupIds);
    const members = Map.groupBy(memberships, (groupId) => groupId);
    const groups = contactGroups.list(context);
    return { groups: groups.map((group) => ({ ...group, memberCount: members.get(group.groupId)?.length ?? 0 })) };
  }),

  ...collectionRoutes(contactGroups, {
    path: '/contact-groups',
    listKey: 'groups',
    omit: ['list'],
    body: v.object({ groupName: v.pipe(v.string(), v.trim(), v.nonEmpty('A group needs a name.'), v.maxLength(120)) }),
    prepare(context, { groupName }, previous) {
      const twin = contactGroups
        .list(context)
        .find((group) => group.groupName.toLowerCase() === groupName.toLowerCase());
      if (twin && twin.groupId !== previous?.groupId)
        refuse(409, 'duplicate_group', 'A group of this name already exists.');
      return { groupName };
    },
  }),
];

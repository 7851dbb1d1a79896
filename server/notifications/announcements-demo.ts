import { defineDemo } from '#server/platform/demo.ts';
import { announcements } from './notifications-area.ts';

export const announcementsDemo = defineDemo({
  name: 'announcements',
  stage: 'closing',
  fill({ context }) {
    announcements.insert(context, {
      level: 'info',
      title: 'Karibu Vexla Business',
      body: 'This is a demo company. Try anything: its messages go to the local outbox, not to real people.',
    });
  },
});

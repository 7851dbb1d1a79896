/*
 * Gives a demo company one welcome announcement in both languages. It is inserted into the
 * collection that the announcements route reads, so it appears there like any other.
 */
import { inBoth } from '#contract/both-languages.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { announcements } from './notifications-area.ts';

export const announcementsDemo = defineDemo({
  name: 'announcements',
  stage: 'closing',
  fill({ context }) {
    announcements.insert(context, {
      level: 'info',
      title: inBoth(['Welcome to Vexla Business', 'Karibu Vexla Business']),
      body: inBoth([
        'This is a demo company. Try anything: its messages go to the local outbox, not to real people.',
        'Hii ni kampuni ya majaribio. Jaribu chochote: jumbe zake hubaki hapa, haziwafikii watu halisi.',
      ]),
    });
  },
});

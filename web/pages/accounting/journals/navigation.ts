/*
 * Registers the journals section and its New Journal action with the shell. Both the list and the
 * dialog are imported when first needed, so their code stays out of the initial load.
 */
import { BookOpen } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'journals',
      label: () => lang('Manual Journals', 'Majarida'),
      icon: BookOpen,
      // The path stays a literal inside import() so that a bundler can split it off.
      view: () => import('./journal-list.tsx'),
      firstReads: [
        '/accounting/journal-entries?tenantId=:tenant&periodStart=:weekAgoT00:00:00.000Z&periodEnd=2199-12-31T23:59:59.999Z&limit=500',
      ],
      createAction: 'openNewJournalEntryModal',
    },
  ],
  actions: {
    openNewJournalEntryModal: {
      label: () => lang('New Journal', 'Jarida Jipya'),
      icon: BookOpen,
      run: async () => (await import('./journal-dialog.tsx')).openNewJournalEntryModal(),
      linkable: true,
    },
  },
};

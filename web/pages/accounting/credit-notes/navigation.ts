/*
 * Registers the credit notes section and the action that opens a new credit note. The list and the
 * editor are loaded through dynamic imports when view or run is called.
 */
import { FileMinus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'credit-notes',
      // A function, so the text is chosen when the label is asked for, not at import.
      label: () => lang('Credit Notes', 'Hati za Krediti'),
      icon: FileMinus,
      view: () => import('./credit-note-list.tsx'),
      firstReads: ['/accounting/invoices?tenantId=:tenant&includeLines=0&limit=500&documentType=credit_note'],
      createAction: 'openNewCreditNoteModal',
    },
  ],
  actions: {
    openNewCreditNoteModal: {
      label: () => lang('New Credit Note', 'Hati Mpya ya Krediti'),
      icon: FileMinus,
      run: async () => (await import('./credit-note-editor.tsx')).openNewCreditNoteModal(),
      linkable: true,
    },
  },
};

/*
 * Declares the section for quotations and the action that starts a new one. The section's
 * `createAction` must match a key under `actions`, and the list and the editor are imported only
 * when they are called for.
 */
import { FilePenLine } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'quotes',
      // A function, so that the language is looked up at each call and not once at load.
      label: () => lang('Quotes', 'Nukuu'),
      icon: FilePenLine,
      view: () => import('./quotation-list.tsx'),
      firstReads: [
        '/accounting/invoices?tenantId=:tenant&includeLines=0&limit=500&documentType=estimate',
        '/accounting/invoices?tenantId=:tenant&includeLines=0&limit=500&documentType=quotation',
      ],
      createAction: 'openNewQuoteModal',
    },
  ],
  actions: {
    openNewQuoteModal: {
      label: () => lang('New Quote', 'Nukuu Mpya'),
      icon: FilePenLine,
      run: async () => (await import('./quotation-editor.tsx')).openNewQuoteModal(),
      linkable: true,
    },
  },
};

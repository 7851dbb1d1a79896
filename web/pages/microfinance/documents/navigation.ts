/*
 * Registers the documents section and the upload action, importing the list and the forms only
 * when they are opened. The section's `createAction` refers to the action by its key, so the two
 * names must match.
 */
import { FolderOpen } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'documents',
      label: () => lang('Documents', 'Nyaraka'),
      icon: FolderOpen,
      view: () => import('./document-list.tsx'),
      createAction: 'uploadDocument',
    },
  ],
  actions: {
    uploadDocument: {
      label: () => lang('Upload document', 'Pakia hati'),
      icon: FolderOpen,
      run: async () => (await import('./document-forms.tsx')).uploadDocument(),
      // The same test as `mayFile` in the list.
      visible: () => mfCan('manage_clients') || mfCan('appraise_loan'),
      linkable: true,
    },
  },
};

/*
 * Registers the collections section and its new case action, importing the list and the form only
 * when used. The section's createAction must equal a key under actions, and that action is visible
 * only with the follow_arrears permission.
 */
import { PhoneCall } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'collections',
      label: () => lang('Collections', 'Ukusanyaji'),
      icon: PhoneCall,
      view: () => import('./case-list.tsx'),
      createAction: 'newCollectionCase',
    },
  ],
  actions: {
    newCollectionCase: {
      label: () => lang('New case', 'Kesi mpya'),
      icon: PhoneCall,
      run: async () => (await import('./case-dialogs.tsx')).openNewCase(),
      visible: () => mfCan('follow_arrears'),
      linkable: true,
    },
  },
};

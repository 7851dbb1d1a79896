/*
 * Declares the parties section and the action that adds a party, and loads the code of either only
 * when it is opened.
 */
import { Handshake, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

/**
 * The page collects this export by its name, and createAction has to match the key of the action
 * below.
 */
export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'parties',
      label: () => lang('Parties', 'Wahusika'),
      icon: Handshake,
      createAction: 'party',
      view: () => import('./party-list.tsx'),
    },
  ],
  actions: {
    party: {
      label: () => lang('Add party', 'Ongeza mhusika'),
      icon: Users,
      linkable: true,
      run: async () => void (await import('./party-dialog.tsx')).openPartyDialog(),
    },
  },
};

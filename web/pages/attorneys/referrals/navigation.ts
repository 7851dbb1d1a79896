/*
 * Registers the referrals section and its two create actions for the shell. `createAction` names a
 * key under `actions`, so the two must change together. Screen and dialogs are imported on use.
 */
import { ArrowLeftRight, Handshake } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'referrals',
      // A function, so that the words follow the language at the time of display.
      label: () => lang('Referrals', 'Uelekezaji'),
      icon: ArrowLeftRight,
      createAction: 'referral',
      view: () => import('./referral-screen.tsx'),
    },
  ],
  actions: {
    referral: {
      label: () => lang('New referral', 'Uelekezaji mpya'),
      icon: ArrowLeftRight,
      linkable: true,
      // Without a referral the dialog opens blank, to create one.
      run: async () => void (await import('./referral-dialogs.tsx')).openReferralDialog(),
    },
    partner: {
      label: () => lang('Add partner firm', 'Ongeza kampuni mshirika'),
      icon: Handshake,
      linkable: true,
      run: async () => void (await import('./referral-dialogs.tsx')).openPartnerDialog(),
    },
  },
};

/*
 * Declares the transaction locking section, whose screen is imported only when the section is
 * opened.
 */
import { Lock } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'transaction-locking',
      label: () => lang('Transaction Locking', 'Kufunga Miamala'),
      icon: Lock,
      view: () => import('./transaction-lock.tsx'),
    },
  ],
};

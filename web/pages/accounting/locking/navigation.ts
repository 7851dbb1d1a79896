import { Lock } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { AccountingNavigation } from '../frame/join-navigation.ts';

export const navigation: AccountingNavigation = {
  sections: [
    {
      id: 'transaction-locking',
      label: () => lang('Transaction Locking', 'Kufunga Miamala'),
      icon: Lock,
      view: () => import('./transaction-lock.tsx'),
    },
  ],
};

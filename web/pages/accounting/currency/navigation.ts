import { ArrowLeftRight } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { AccountingNavigation } from '../frame/join-navigation.ts';

export const navigation: AccountingNavigation = {
  sections: [
    {
      id: 'currency-adjustments',
      label: () => lang('Currency & Exchanges', 'Sarafu na Ubadilishaji'),
      icon: ArrowLeftRight,
      view: () => import('./currency.tsx'),
    },
  ],
};

/*
 * Registers the currency section with its search words, its screen and the reads it needs first.
 * The keywords let people find it by what they want to do, such as banking cash.
 */
import { ArrowLeftRight } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'currency-adjustments',
      label: () => lang('Currency & Exchanges', 'Sarafu na Ubadilishaji'),
      icon: ArrowLeftRight,
      keywords: ['transfer', 'deposit', 'banking', 'kupeleka benki'],
      view: () => import('./currency.tsx'),
      firstReads: [
        '/accounting/exchange-rates/current',
        '/tenants/blob/accounting-lookups',
        '/accounting/accounts?tenantId=:tenant',
      ],
    },
  ],
};

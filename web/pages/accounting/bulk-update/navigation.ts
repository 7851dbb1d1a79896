import { ListChecks } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { AccountingNavigation } from '../frame/join-navigation.ts';

export const navigation: AccountingNavigation = {
  sections: [
    {
      id: 'bulk-update',
      label: () => lang('Bulk Update', 'Sasisha kwa Wingi'),
      icon: ListChecks,
      view: () => import('./bulk-update.tsx'),
    },
  ],
};

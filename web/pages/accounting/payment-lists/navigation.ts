/*
 * Declares the sections for payments received and payments made. Labels are functions, so `lang`
 * runs when they are called, and each page is imported when its `view` is called.
 */
import { BanknoteArrowDown, BanknoteArrowUp } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'payments-received',
      label: () => lang('Payments Received', 'Malipo Yaliyopokelewa'),
      icon: BanknoteArrowDown,
      view: () => import('./payments-received.tsx'),
    },
    {
      id: 'payments-made',
      label: () => lang('Payments Made', 'Malipo Yaliyofanywa'),
      icon: BanknoteArrowUp,
      view: () => import('./payments-made.tsx'),
    },
  ],
};

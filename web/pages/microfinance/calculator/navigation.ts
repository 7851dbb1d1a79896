/*
 * Declares the calculator as a navigation section, with its page imported only once view is
 * called.
 */
import { Calculator } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'calculator',
      // A function, so the label is looked up when it is needed and not fixed at load.
      label: () => lang('Calculator', 'Kikokotoo'),
      icon: Calculator,
      view: () => import('./calculator.tsx'),
    },
  ],
};

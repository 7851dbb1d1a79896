/*
 * Declares the credit reports section and the action that creates a report, importing the screen
 * and the dialogs when they are opened.
 */
import { Gauge } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { mfCan } from '../access.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'credit-reports',
      label: () => lang('Credit Reports', 'Ripoti za Mkopo'),
      icon: Gauge,
      view: () => import('./credit-report-list.tsx'),
      createAction: 'generateCreditReport',
    },
  ],
  actions: {
    generateCreditReport: {
      label: () => lang('New credit report', 'Ripoti mpya ya mkopo'),
      icon: Gauge,
      run: async () => (await import('./credit-report-dialogs.tsx')).generateCreditReport(),
      // The same permission that shows the Generate button on the screen, so both ways in appear
      // together.
      visible: () => mfCan('credit_report'),
      linkable: true,
    },
  },
};

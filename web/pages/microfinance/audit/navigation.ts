/*
 * Registers the audit trail section; firstReads names the staff and log requests that its screen
 * starts with, and the screen is imported on demand.
 */
import { History } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'audit',
      label: () => lang('Audit Trail', 'Kumbukumbu za Ukaguzi'),
      icon: History,
      view: () => import('./audit-trail.tsx'),
      firstReads: ['/mf/settings/staff?tenantId=:tenant', '/mf/audit-logs?tenantId=:tenant'],
    },
  ],
};

/*
 * Declares settings sections as plain data: an id, a label, an icon, extra search words, and
 * either a view or an action. Labels are functions, so the language is looked up when they are
 * shown and not when the module loads. Views are dynamic imports, which leaves each page's code
 * unloaded until it is asked for.
 */
import { MapPin, Rocket, ShieldCheck, Stamp, UserCog, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';
import { setupWizardSlot } from '#shell/slots.ts';

/** What a company needs in place before it works: these stand among the general sections. */
export const WORKSPACE_SECTIONS: Section[] = [
  {
    id: 'branches',
    label: () => lang('Branches & Shops', 'Matawi na Maduka'),
    icon: MapPin,
    keywords: ['warehouse', 'location', 'ghala'],
    view: () => import('./locations/locations.tsx'),
  },
  {
    id: 'seal',
    label: () => lang('Company Seal', 'Muhuri wa Kampuni'),
    icon: Stamp,
    keywords: ['stamp'],
    view: () => import('./seal/seal.tsx'),
  },
  {
    id: 'quick-setup',
    label: () => lang('Quick Setup', 'Usanidi wa Haraka'),
    icon: Rocket,
    // Until then the sidebar's own pill, with its percentage, stands in for this row.
    visible: () => setupWizardSlot.value?.completionPct.value === 100,
    // Has an action in place of a view: choosing the row opens the wizard held in the slot. With
    // an empty slot the test above compares undefined with 100, so the row stays hidden.
    onSelect: () => setupWizardSlot.value?.open(),
  },
];

export const ACCESS_SECTIONS: Section[] = [
  {
    id: 'team',
    label: () => lang('Team', 'Timu'),
    icon: Users,
    keywords: ['users', 'members', 'invite', 'signature'],
    view: () => import('./team/team.tsx'),
  },
  {
    id: 'roles',
    label: () => lang('Roles & Permissions', 'Majukumu na Ruhusa'),
    icon: UserCog,
    view: () => import('./team/roles/role-permissions.tsx'),
  },
  {
    id: 'security',
    label: () => lang('Security', 'Usalama'),
    icon: ShieldCheck,
    keywords: ['password', '2fa', 'api key', 'sessions'],
    visible: () => true,
    view: () => import('./security/security.tsx'),
  },
];

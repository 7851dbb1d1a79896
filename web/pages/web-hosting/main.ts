/*
 * Declares the sections of the web hosting page and starts it. Each view is a dynamic import
 * inside a function, so its code is loaded when that section is asked for. Labels are functions as
 * well, so the words are chosen at the time of the call and not when this module loads.
 */
import { Globe, KeyRound, LayoutDashboard, Mail, ReceiptText, Server, ShieldCheck, ShoppingCart } from 'lucide-preact';
import { isAdministrator } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import type { Section } from '#shell/page-declaration.ts';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { isClosedToMember } from './hosting-access.ts';

const sections: Section[] = [
  {
    id: 'hosting',
    label: () => lang('Hosting', 'Hosting'),
    icon: Server,
    view: () => import('./service-list.tsx'),
  },
  { id: 'domains', label: () => lang('Domains', 'Vikoa'), icon: Globe, view: () => import('./domain-list.tsx') },
  { id: 'email', label: WORDS.email, icon: Mail, view: () => import('./email-list.tsx') },
  {
    id: 'credentials',
    label: () => lang('Credentials', 'Taarifa za kuingia'),
    icon: KeyRound,
    view: () => import('./credentials.tsx'),
  },
  {
    id: 'billing',
    label: () => lang('Billing', 'Malipo'),
    icon: ReceiptText,
    view: () => import('./invoice-list.tsx'),
  },
  { id: 'buy', label: () => lang('Buy', 'Nunua'), icon: ShoppingCart, view: () => import('./package-list.tsx') },
  {
    id: 'access',
    label: () => lang('Access', 'Ruhusa'),
    icon: ShieldCheck,
    visible: () => isAdministrator(actor.value),
    view: () => import('./grant-list.tsx'),
  },
];

// The default `visible` comes before the spread, so a section's own rule replaces it. The access
// section therefore goes by the administrator check alone, while the others disappear once the
// member has been refused. The overview is listed apart without such a rule, because it has to
// stay to explain the refusal.
startModulePage({
  module: 'web-hosting',
  sections: [
    { id: 'overview', label: WORDS.overview, icon: LayoutDashboard, view: () => import('./overview.tsx') },
    ...sections.map((section) => ({ visible: () => !isClosedToMember.value, ...section })),
  ],
  published: () => import('./published.ts'),
  reloadData: () => undefined,
});

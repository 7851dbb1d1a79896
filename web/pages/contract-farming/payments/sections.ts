/*
 * Declares the payment sections as plain data. Texts are functions, so the language is read when a
 * label is asked for, and each view is a dynamic import, so its module is fetched only when
 * called.
 */
import { ShieldCheck, Users, Wallet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';

export const PAYMENT_SECTIONS: Section[] = [
  {
    id: 'pending-payments',
    label: () => lang('Pending Payments', 'Malipo Yanayosubiri'),
    icon: Wallet,
    view: () => import('./pending-payments.tsx'),
  },
  {
    id: 'approvals',
    label: () => lang('Approvals', 'Idhini'),
    icon: ShieldCheck,
    view: () => import('./approval-queue.tsx'),
  },
  {
    id: 'vibarua',
    group: () => lang('Labor & Projects', 'Wafanyakazi na Miradi'),
    label: () => 'Vibarua',
    icon: Users,
    createAction: 'fm-vibarua',
    view: () => import('../vibarua/vibarua-list.tsx'),
  },
];

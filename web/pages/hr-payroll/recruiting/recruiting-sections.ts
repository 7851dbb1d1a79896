/*
 * Declares the recruiting sections and their page action as data for the shell. Views are dynamic
 * imports, so a section's screen loads when its view is called, and labels are functions, so their
 * text follows the current language. A section names its create action by its key in
 * RECRUITING_ACTIONS, so the two must be renamed together.
 */
import { Briefcase, CalendarDays, ClipboardList, FileCheck, Magnet, Plane, UserSearch, Video } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { PageAction, Section } from '#shell/page-declaration.ts';

/** The sections of the page's Jobs mode. */
export const RECRUITING_SECTIONS: Section[] = [
  {
    id: 'rec-home',
    aliases: ['recruiting'],
    // Set on the first section of a group; the ones after it carry none until `rec-connections`
    // names the next.
    group: () => lang('Hiring', 'Kuajiri'),
    label: () => lang('Recruiting', 'Uajiri'),
    icon: Magnet,
    view: () => import('./home/recruiting-home.tsx'),
  },
  {
    id: 'rec-jobs',
    label: () => lang('Jobs', 'Kazi'),
    icon: Briefcase,
    createAction: 'openCreateJobWizard',
    view: () => import('./jobs/job-list.tsx'),
  },
  {
    id: 'rec-candidates',
    label: () => lang('Candidates', 'Waombaji'),
    icon: UserSearch,
    view: () => import('./candidates/candidate-list.tsx'),
  },
  {
    id: 'rec-interviews',
    label: () => lang('Interviews', 'Usaili'),
    icon: CalendarDays,
    view: () => import('./interviews/interview-list.tsx'),
  },
  {
    id: 'rec-offers',
    label: () => lang('Offers', 'Ofa za kazi'),
    icon: FileCheck,
    view: () => import('./offers/offer-list.tsx'),
  },
  { id: 'rec-visa', label: () => lang('Visa', 'Viza'), icon: Plane, view: () => import('./visas/visa-list.tsx') },
  {
    id: 'rec-forms',
    label: () => lang('Forms', 'Fomu'),
    icon: ClipboardList,
    view: () => import('./library/library.tsx'),
  },
  {
    id: 'rec-connections',
    group: () => lang('Setup', 'Usanidi'),
    label: () => lang('Zoom & Meet', 'Zoom na Meet'),
    icon: Video,
    view: () => import('./interviews/connections.tsx'),
  },
];

export const RECRUITING_ACTIONS: Record<string, PageAction> = {
  openCreateJobWizard: {
    label: () => lang('New Job', 'Kazi Mpya'),
    icon: Briefcase,
    linkable: true,
    // Passes no job, so the wizard starts a new one, and its code loads when the action runs.
    run: async () => (await import('./wizard/job-wizard.tsx')).openCreateJobWizard(),
  },
};

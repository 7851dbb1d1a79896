import { FilePenLine, History, Wrench } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';
import { loadEveryMode } from './every-mode.ts';

export const maintenanceSection: Section = {
  id: 'maintenance',
  label: () => lang('Maintenance', 'Matengenezo'),
  icon: Wrench,
  view: () => import('../maintenance/maintenance-list.tsx'),
};

export const actionsSection: Section = {
  id: 'actions',
  label: () => lang('Actions', 'Matukio'),
  icon: History,
  keywords: ['history', 'log', 'historia'],
  view: async () => {
    const [list] = await Promise.all([import('../history/action-list.tsx'), loadEveryMode()]);
    return list;
  },
};

export const amendmentsSection: Section = {
  id: 'amendments',
  label: () => lang('Corrections', 'Marekebisho'),
  icon: FilePenLine,
  keywords: ['amendments', 'approvals'],
  view: async () => {
    const [cards] = await Promise.all([import('../corrections/amendment-cards.tsx'), loadEveryMode()]);
    return cards;
  },
};

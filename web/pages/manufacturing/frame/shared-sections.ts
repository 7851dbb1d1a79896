import { FilePenLine, History, Wrench } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { runSafely } from '#shell/links/page-actions.ts';
import type { Section } from '#shell/page-declaration.ts';
import { loadEveryMode } from './every-mode.ts';

/** Records of all modes are listed here. The modes, which name their types, come together with the records. */
const nameEveryType = () => runSafely(loadEveryMode);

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
  view: () => {
    nameEveryType();
    return import('../history/action-list.tsx');
  },
};

export const amendmentsSection: Section = {
  id: 'amendments',
  label: () => lang('Corrections', 'Marekebisho'),
  icon: FilePenLine,
  keywords: ['amendments', 'approvals'],
  view: () => {
    nameEveryType();
    return import('../corrections/amendment-cards.tsx');
  },
};

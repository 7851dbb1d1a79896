/*
 * Declares the navigation of the project pages as data: one entry per section, with an id, a
 * label, an icon and either a view to load or an action to run. Labels and group headings are
 * functions, so the language is asked for when they are called and not once at module load. The
 * titles stand apart from the entries so that a page can show the same words as its menu label, as
 * the portfolio does.
 */
import {
  ChartGantt,
  ClipboardList,
  Diff,
  FileCheck,
  FolderKanban,
  FolderOpen,
  HardHat,
  ListTodo,
  ListTree,
  NotebookPen,
  ShieldCheck,
  Wallet,
  Wrench,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';
import { chooseMode } from '#shell/sections/section-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

/**
 * Pass an entry uncalled where a label function is wanted, as the sections below do, and call it
 * where text is wanted, as in `TITLES.portfolio()`.
 */
export const TITLES = {
  portfolio: () => lang('All Projects', 'Miradi Yote'),
  wbs: () => lang('Work Breakdown', 'Mchanganuo wa Kazi'),
  gantt: () => lang('Timeline', 'Ratiba'),
  boq: () => lang('Priced Work List', 'Orodha ya Kazi na Bei'),
  budget: () => lang('Budget & Profit', 'Bajeti na Faida'),
  claims: () => lang('Payment Claims', 'Madai ya Malipo'),
  variations: () => lang('Changes', 'Mabadiliko'),
  resources: () => lang('People & Equipment', 'Watu na Vifaa'),
  diary: () => lang('Daily Log', 'Kumbukumbu za Siku'),
  snags: () => lang('Issues to Fix', 'Kasoro za Kurekebisha'),
  roles: () => lang('Roles & Access', 'Majukumu na Ruhusa'),
};

/**
 * Shared by the entries that set `firstReads`; 'roles' and 'back' set none. `:tenant` is still a
 * placeholder in these strings, and nothing here fills it in.
 */
const PROJECT_READS = ['/teamwork/projects?tenantId=:tenant&limit=500', '/teamwork/projects/settings?tenantId=:tenant'];

/**
 * The ids are repeated as plain strings in other pages: the overview's cards call `showSection`
 * with 'gantt', 'wbs' and 'snags', and a portfolio row opens 'overview'. Renaming one means
 * changing those calls too. 'back' has no view; its `onSelect` switches the mode to tasks.
 */
export const PROJECT_SECTIONS: Section[] = [
  {
    id: 'portfolio',
    group: () => lang('Projects', 'Miradi'),
    label: TITLES.portfolio,
    icon: FolderKanban,
    // The import sits inside a function, so the page's module is fetched when `view` is called,
    // not together with this list.
    view: () => import('./record/portfolio.tsx'),
    firstReads: PROJECT_READS,
  },
  {
    id: 'overview',
    label: WORDS.overview,
    icon: FolderOpen,
    firstReads: PROJECT_READS,
    view: () => import('./record/overview.tsx'),
  },
  {
    id: 'wbs',
    group: () => lang('Plan', 'Mpango'),
    label: TITLES.wbs,
    icon: ListTree,
    view: () => import('./plan/work-breakdown.tsx'),
    firstReads: PROJECT_READS,
  },
  {
    id: 'gantt',
    label: TITLES.gantt,
    icon: ChartGantt,
    view: () => import('./plan/plan-timeline.tsx'),
    firstReads: PROJECT_READS,
    keywords: ['baseline'],
  },
  {
    id: 'boq',
    group: TITLES.budget,
    label: TITLES.boq,
    icon: ClipboardList,
    view: () => import('./money/priced-work.tsx'),
    firstReads: PROJECT_READS,
    keywords: ['bill of quantities'],
  },
  {
    id: 'budget',
    label: TITLES.budget,
    icon: Wallet,
    firstReads: PROJECT_READS,
    view: () => import('./money/budget.tsx'),
  },
  {
    id: 'claims',
    label: TITLES.claims,
    icon: FileCheck,
    view: () => import('./claims/claim-list.tsx'),
    firstReads: PROJECT_READS,
    keywords: ['certificate'],
  },
  {
    id: 'variations',
    label: TITLES.variations,
    icon: Diff,
    firstReads: PROJECT_READS,
    view: () => import('./claims/variations.tsx'),
  },
  {
    id: 'resources',
    group: () => lang('On Site', 'Eneo la Kazi'),
    label: TITLES.resources,
    icon: HardHat,
    view: () => import('./site/resources.tsx'),
    firstReads: PROJECT_READS,
  },
  {
    id: 'diary',
    label: TITLES.diary,
    icon: NotebookPen,
    firstReads: PROJECT_READS,
    view: () => import('./site/diary.tsx'),
  },
  { id: 'snags', label: TITLES.snags, icon: Wrench, firstReads: PROJECT_READS, view: () => import('./site/snags.tsx') },
  {
    id: 'roles',
    group: () => lang('Setup', 'Usanidi'),
    label: TITLES.roles,
    icon: ShieldCheck,
    view: () => import('./roles/roles.tsx'),
  },
  { id: 'back', label: () => lang('Tasks', 'Kazi'), icon: ListTodo, onSelect: () => chooseMode('tasks') },
];

/*
 * Declares the labour actions and sections of the page: their labels, icons, visibility and the
 * way to load the code behind them. Forms and views are reached through dynamic imports, so
 * declaring them here does not load them. Each section names its create action by a key of
 * LABOUR_FORMS, which ties the two tables together.
 */
import {
  Briefcase,
  CalendarCheck,
  ClipboardPen,
  HandCoins,
  HardHat,
  ListChecks,
  type LucideIcon,
  Tags,
} from 'lucide-preact';
import type { PageAction, Section } from '#shell/page-declaration.ts';
import { word } from '#ui/common-words.ts';
import { may, mayKeepRecords, mayPay } from '../oversight/rights.ts';

/**
 * Used purely as a type: it lets the callbacks below see the exports of open.ts without loading
 * that module at run time.
 */
type Forms = typeof import('./open.ts');

/**
 * Visibility is passed as a function, so rights can be checked when the action is to be shown and
 * not when this module loads. An action that names no check of its own uses mayKeepRecords.
 */
function form(
  english: string,
  swahili: string,
  icon: LucideIcon,
  open: (forms: Forms) => unknown,
  visible: () => boolean = mayKeepRecords,
): PageAction {
  // The module is imported when the action runs, and later runs get the same loaded module. If the
  // import fails, the promise returned by run is rejected.
  const run = async () => open(await import('./open.ts'));
  return { label: word(english, swahili), icon, linkable: true, visible, run };
}

/**
 * Sections refer to these keys as strings, so renaming one means changing its createAction below.
 * The check may needs the name of a right and is therefore wrapped in an arrow function, while
 * mayPay is passed as it is.
 */
export const LABOUR_FORMS = {
  cfExtOpenNewWorker: form('Worker', 'Mfanyakazi', HardHat, (open) => open.openWorkerForm({ workerType: 'permanent' })),
  cfExtOpenNewPieceRate: form('Piece-rate Job', 'Kazi ya Kipande', Tags, (open) => open.openNewJob()),
  cfExtOpenLogWork: form(
    'Log Work',
    'Rekodi Kazi',
    ClipboardPen,
    (open) => open.openLogWork(),
    () => may('worklog.create'),
  ),
  cfExtOpenNewAdvance: form('Advance', 'Mkopo wa Awali', HandCoins, (open) => open.openAdvanceForm(), mayPay),
  cfExtOpenWeeklyRun: form(
    'Weekly Run',
    'Hesabu ya Wiki',
    CalendarCheck,
    (open) => open.openWeeklyRun(),
    () => may('worklog.approve'),
  ),
  cfExtOpenNewProject: form('Project', 'Mradi', Briefcase, (open) => open.openNewProject()),
  cfExtOpenNewExpenseGroup: form('Expense Group', 'Kundi la Matumizi', ListChecks, (open) =>
    open.openNewExpenseGroup(),
  ),
};

/**
 * Each view is a function around its import, so the screen's code is requested when the view is
 * called for.
 */
export const LABOUR_SECTIONS: Section[] = [
  {
    id: 'workers',
    label: word('Workers', 'Wafanyakazi'),
    icon: HardHat,
    createAction: 'cfExtOpenNewWorker',
    view: () => import('./workers/worker-list.tsx'),
  },
  {
    id: 'piece-rate-jobs',
    label: word('Piece-Rate Jobs', 'Kazi za Vipande'),
    icon: Tags,
    createAction: 'cfExtOpenNewPieceRate',
    view: () => import('./work-log/job-list.tsx'),
  },
  {
    id: 'work-log',
    label: word('Work Log', 'Kumbukumbu za Kazi'),
    icon: ClipboardPen,
    createAction: 'cfExtOpenLogWork',
    view: () => import('./work-log/work-log-screen.tsx'),
  },
  {
    id: 'advances',
    label: word('Advances', 'Mikopo ya Awali'),
    icon: HandCoins,
    createAction: 'cfExtOpenNewAdvance',
    view: () => import('./pay/advance-list.tsx'),
  },
  {
    id: 'weekly-settlements',
    label: word('Weekly Settlements', 'Malipo ya Wiki'),
    icon: CalendarCheck,
    createAction: 'cfExtOpenWeeklyRun',
    view: () => import('./pay/settlement-list.tsx'),
  },
  {
    id: 'expense-groups',
    label: word('Itemized Expenses', 'Matumizi Yenye Vipande'),
    icon: ListChecks,
    createAction: 'cfExtOpenNewExpenseGroup',
    view: () => import('./expenses/expense-group-list.tsx'),
  },
  {
    id: 'projects',
    label: word('Projects', 'Miradi'),
    icon: Briefcase,
    createAction: 'cfExtOpenNewProject',
    // The 200 in the path under firstReads is the figure that labour-data gives wholeList for
    // projects, so the two should change together.
    view: () => import('./projects/project-list.tsx'),
    firstReads: ['/contract-farming/projects?limit=200'],
  },
];

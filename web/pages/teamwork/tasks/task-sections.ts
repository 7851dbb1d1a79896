/*
 * Declares the sections of the teamwork page in order, each with its label, icon, view and first
 * reads. The sections written out here share one list of reads, because their views draw on the
 * same tasks, details, groups and people. Views are imported on demand, so a section's code is
 * loaded when it is opened. Labels are functions, so they follow the language in use.
 */
import {
  CalendarDays,
  ChartColumn,
  ChartGantt,
  CircleCheck,
  Kanban,
  LayoutDashboard,
  List,
  ReceiptText,
  Table2,
  Timer,
} from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';
import { WORDS } from '#ui/common-words.ts';
import { chatSection } from '../chat/navigation.ts';

/** What every view of the tasks is drawn from. */
const TASK_READS = [
  '/teamwork/tasks?tenantId=:tenant',
  '/tenants/blob/teamwork-taskdetails',
  '/tenants/blob/teamwork-projects',
  '/hr-payroll/employees?tenantId=:tenant&limit=200',
  '/auth/team/members?tenantId=:tenant',
  '/teamwork/projects?tenantId=:tenant&limit=500',
];

/**
 * Of the entries written out here, only dashboard, board and time name a group, each placed ahead
 * of entries that name none. Keep this in mind when moving one, since the order decides which
 * heading precedes it.
 */
export const TASK_SECTIONS: Section[] = [
  {
    id: 'dashboard',
    // A function rather than a text, because lang would otherwise run once, when the module loads,
    // and fix the language.
    group: () => lang('Teamwork', 'Kazi za Timu'),
    label: WORDS.dashboard,
    icon: LayoutDashboard,
    // The import stays inside the function; at the top of the module it would load every view
    // along with this list.
    view: () => import('../reports/dashboard.tsx'),
    firstReads: TASK_READS,
  },
  {
    id: 'mytasks',
    label: () => lang('My Tasks', 'Kazi Zangu'),
    icon: CircleCheck,
    // The createAction below is a name, not a function. It matches the member openTaskModal of TW,
    // so renaming that member means changing this text too.
    view: () => import('../views/my-tasks.tsx'),
    firstReads: TASK_READS,
    createAction: 'openTaskModal',
  },
  {
    id: 'board',
    group: () => lang('Views', 'Mionekano'),
    label: () => lang('Board', 'Ubao'),
    icon: Kanban,
    view: () => import('../views/task-board.tsx'),
    firstReads: TASK_READS,
  },
  {
    id: 'list',
    label: () => lang('List', 'Orodha'),
    icon: List,
    // The isMainList mark below is set on this section alone among those written out here.
    view: () => import('../views/all-tasks.tsx'),
    isMainList: true,
    firstReads: TASK_READS,
  },
  {
    id: 'table',
    label: () => lang('Table', 'Jedwali'),
    icon: Table2,
    // This module also holds removeColumn and removeDep, which TW loads from it on demand, so the
    // view and those operations share one module.
    view: () => import('../table/task-table.tsx'),
    firstReads: TASK_READS,
  },
  {
    id: 'calendar',
    label: () => lang('Calendar', 'Kalenda'),
    icon: CalendarDays,
    // The keywords below are in both languages, as the labels are, and give words that the label
    // itself does not contain.
    view: () => import('../views/task-calendar.tsx'),
    firstReads: TASK_READS,
    keywords: ['bookings', 'miadi'],
  },
  {
    id: 'timeline',
    label: () => lang('Timeline', 'Ratiba'),
    icon: ChartGantt,
    view: () => import('../views/task-timeline.tsx'),
    firstReads: TASK_READS,
  },
  {
    id: 'time',
    group: () => lang('Work', 'Kazi'),
    label: () => lang('Time', 'Muda'),
    icon: Timer,
    // TW also loads this module, for logging time by hand and for deleting an entry, even when the
    // section is not open.
    view: () => import('../time/time-screen.tsx'),
    firstReads: TASK_READS,
    keywords: ['timer', 'timesheet'],
  },
  {
    id: 'travfd',
    label: () => lang('TRA Receipts', 'Risiti za TRA'),
    icon: ReceiptText,
    // Receipts are tasks too, so this view needs no reads beyond the shared ones.
    view: () => import('../receipts/receipt-tasks.tsx'),
    firstReads: TASK_READS,
  },
  chatSection,
  {
    id: 'reports',
    label: WORDS.reports,
    icon: ChartColumn,
    view: () => import('../reports/task-reports.tsx'),
    firstReads: TASK_READS,
  },
];

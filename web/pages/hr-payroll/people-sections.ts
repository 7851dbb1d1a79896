/*
 * Declares the sections of the HR and payroll pages as plain data, each with an id, a label, an
 * icon and a view that is imported when called for. Groups and labels are functions, so the
 * language is looked up at the time of use. The order of the entries carries meaning: a group is
 * named on the first section of a cluster and the sections after it name none, so one that is
 * moved can end up in another cluster.
 */
import { Banknote, Building2, CalendarCheck, ChartColumn, Clock, HeartPulse, LayoutDashboard, LifeBuoy, Palmtree, Receipt, Settings, Target, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { Section } from '#shell/page-declaration.ts';

/**
 * A createAction has to equal a key of PEOPLE_ACTIONS, whose keys are plain strings, so that
 * table's type does not catch a misspelt one. The ids are used elsewhere too: the payroll tab
 * calls showSection with 'settings', a section that is marked unlisted here. Keywords add terms
 * that the label does not contain, such as 'nssf' for Payroll.
 */
export const PEOPLE_SECTIONS: Section[] = [
  { id: 'dashboard', group: () => lang('HR & Payroll', 'HR na Mishahara'), label: () => lang('Dashboard', 'Dashibodi'), icon: LayoutDashboard, view: () => import('./dashboard/dashboard.tsx') },
  { id: 'employees', group: () => lang('People', 'Watu'), label: () => lang('Employees', 'Wafanyakazi'), icon: Users, createAction: 'openNewEmployeeModal', view: () => import('./employees/employee-list.tsx') },
  { id: 'departments', label: () => lang('Departments', 'Idara'), icon: Building2, keywords: ['job titles', 'vyeo'], view: () => import('./departments/departments.tsx') },
  { id: 'payroll', group: () => lang('Pay & Time', 'Malipo na Muda'), label: () => lang('Payroll', 'Mishahara'), icon: Banknote, createAction: 'run-payroll', keywords: ['payslips', 'paye', 'nssf'], view: () => import('./payroll/run-list.tsx') },
  { id: 'attendance', label: () => lang('Attendance', 'Mahudhurio'), icon: CalendarCheck, view: () => import('./attendance/attendance.tsx') },
  { id: 'timesheets', label: () => lang('Timesheets', 'Saa za Kazi'), icon: Clock, view: () => import('./timesheets/timesheet-list.tsx') },
  { id: 'leave', label: () => lang('Leave', 'Likizo'), icon: Palmtree, view: () => import('./leave/leave.tsx') },
  { id: 'expenses', label: () => lang('Expenses', 'Matumizi'), icon: Receipt, keywords: ['claims', 'madai'], view: () => import('./claims/claim-list.tsx') },
  { id: 'performance', group: () => lang('Develop', 'Maendeleo'), label: () => lang('Performance', 'Utendaji'), icon: Target, keywords: ['goals', 'malengo'], view: () => import('./goals/goal-list.tsx') },
  { id: 'benefits', label: () => lang('Benefits', 'Mafao'), icon: HeartPulse, view: () => import('./benefits/benefits.tsx') },
  { id: 'helpdesk', label: () => lang('Helpdesk', 'Dawati la Msaada'), icon: LifeBuoy, view: () => import('./helpdesk/case-list.tsx') },
  { id: 'reports', group: () => lang('Insights', 'Uchambuzi'), label: () => lang('Reports', 'Ripoti'), icon: ChartColumn, keywords: ['org chart', 'remittance', 'surveys'], view: () => import('./reports/reports.tsx') },
  { id: 'settings', label: () => lang('Settings', 'Mipangilio'), icon: Settings, unlisted: true, aliases: ['messages'], view: () => import('./settings/settings.tsx') },
];

/*
 * Maps the ids of the people actions to a label, an icon and a handler. Each handler imports its
 * module when it runs, so a dialog's code is not loaded with this table. Labels are functions, so
 * the language is looked up when a label is needed and not once at import. The sections list
 * refers to some of these keys by name as createAction.
 */
import { Banknote, Building2, Clock, LifeBuoy, Receipt, Target, UserPlus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { PageAction } from '#shell/page-declaration.ts';

export const PEOPLE_ACTIONS: Record<string, PageAction> = {
  openNewEmployeeModal: {
    label: () => lang('Add Employee', 'Ongeza Mfanyakazi'),
    icon: UserPlus,
    linkable: true,
    run: async () => (await import('./employees/employee-editor.tsx')).openEmployeeEditor(),
  },
  'run-payroll': {
    label: () => lang('Run Payroll', 'Andaa Mishahara'),
    icon: Banknote,
    linkable: true,
    // The returned promise covers both loading the module and reading the payroll data, since the
    // opener resolves once its dialog is open.
    run: async () => (await import('./payroll/run-payroll-dialog.tsx')).openRunPayrollModal(),
  },
  openNewDepartment: {
    label: () => lang('New Department', 'Idara Mpya'),
    icon: Building2,
    linkable: true,
    run: async () => (await import('./departments/catalogue-actions.tsx')).openDepartmentEditor(),
  },
  'log-time': {
    label: () => lang('Log Time', 'Rekodi Muda'),
    icon: Clock,
    linkable: true,
    run: async () => (await import('./timesheets/timesheet-list.tsx')).openTimesheetDialog(),
  },
  'new-claim': {
    label: () => lang('New Claim', 'Dai Jipya'),
    icon: Receipt,
    linkable: true,
    run: async () => (await import('./claims/claim-dialog.tsx')).openClaimDialog(),
  },
  'new-goal': {
    label: () => lang('New Goal', 'Lengo Jipya'),
    icon: Target,
    linkable: true,
    run: async () => (await import('./goals/goal-actions.tsx')).openGoalDialog(),
  },
  'new-case': {
    label: () => lang('New Case', 'Suala Jipya'),
    icon: LifeBuoy,
    linkable: true,
    run: async () => (await import('./helpdesk/case-list.tsx')).openCaseDialog(),
  },
};

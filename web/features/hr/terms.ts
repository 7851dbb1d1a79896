/*
 * Puts the codes held in HR and payroll records into English and Swahili words. The tables map a
 * code to a tuple of English, Swahili and an optional tone such as 'success' or 'danger', and hand
 * it to `vocabulary`. Where a contract type is named, the codes come from that type; the other
 * tables rest on the keys written here. They share no state. `salaryHint` stands apart: it gives
 * '' for no frequency, false for 'monthly' and the sentence for another one, such as 'weekly'.
 */
import type { AttendanceStatus } from '#contract/hr-payroll/attendance.ts';
import type { ExpenseClaim } from '#contract/hr-payroll/expense-claim.ts';
import type { Goal } from '#contract/hr-payroll/goal.ts';
import type { CaseInput, CaseStatus } from '#contract/hr-payroll/helpdesk-case.ts';
import type { LeaveRequest, LeaveType } from '#contract/hr-payroll/leave.ts';
import type { PayrollRun } from '#contract/hr-payroll/payroll-run.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/**
 * No contract type is named, so nothing here ties these keys to the codes in the records.
 */
export const employeeStatuses = vocabulary({
  active: ['Active', 'Yupo kazini', 'success'],
  inactive: ['Inactive', 'Hayupo kazini'],
  suspended: ['Suspended', 'Amesimamishwa'],
  terminated: ['Terminated', 'Ameacha kazi', 'danger'],
});

/** Payroll runs once a month, whatever the pay frequency says. */
export const salaryHint = (frequency = '') =>
  frequency &&
  frequency !== 'monthly' &&
  lang('For one month, however often it is paid.', 'Wa mwezi mmoja, hata ukilipwa mara nyingi zaidi.');

export const employmentTypes = vocabulary({
  permanent: ['Permanent', 'Ya kudumu'],
  contract: ['Fixed-term contract', 'Mkataba wa muda'],
  probation: ['Probation', 'Majaribio'],
  part_time: ['Part-time', 'Muda mfupi'],
  casual: ['Casual', 'Kibarua'],
  intern: ['Intern', 'Mafunzo kazini'],
});

/**
 * 'paid' and 'completed' read the same, so a label can't be turned back into its code. 'processed'
 * tells the reader that the money is still to come.
 */
export const runStatuses = vocabulary<PayrollRun['status']>({
  draft: ['Draft', 'Rasimu', 'warning'],
  processed: ['Pending payment', 'Inasubiri malipo', 'info'],
  paid: ['Paid', 'Imelipwa', 'success'],
  completed: ['Paid', 'Imelipwa', 'success'],
  cancelled: ['Cancelled', 'Imeghairiwa', 'danger'],
});

/**
 * The tone is the same throughout, so the words alone tell the types apart.
 */
export const leaveTypes = vocabulary<LeaveType>({
  annual: ['Annual', 'Ya mwaka', 'info'],
  sick: ['Sick', 'Ugonjwa', 'info'],
  maternity: ['Maternity', 'Uzazi (mama)', 'info'],
  paternity: ['Paternity', 'Uzazi (baba)', 'info'],
  compassionate: ['Compassionate', 'Msiba au dharura', 'info'],
  unpaid: ['Unpaid', 'Bila malipo', 'info'],
});

/**
 * 'cancelled' has no tone here, whereas a cancelled payroll run is marked 'danger'.
 */
export const leaveStatuses = vocabulary<LeaveRequest['status']>({
  pending: ['Pending', 'Inasubiri', 'warning'],
  approved: ['Approved', 'Imeidhinishwa', 'success'],
  rejected: ['Rejected', 'Imekataliwa', 'danger'],
  cancelled: ['Cancelled', 'Imeghairiwa'],
});

export const claimCategories = vocabulary({
  travel: ['Travel', 'Safari'],
  meals: ['Meals', 'Chakula'],
  accommodation: ['Accommodation', 'Malazi'],
  communication: ['Airtime and data', 'Vocha na data'],
  supplies: ['Supplies', 'Vifaa'],
  medical: ['Medical', 'Matibabu'],
  other: ['Other', 'Mengineyo'],
});

/**
 * 'success' is kept for 'reimbursed', and 'approved' is 'info', unlike an approved leave request.
 * The Swahili verbs also agree with another noun (Limeidhinishwa, not Imeidhinishwa), so entries
 * can't be copied between the tables.
 */
export const claimStatuses = vocabulary<ExpenseClaim['status']>({
  submitted: ['Submitted', 'Limewasilishwa', 'warning'],
  approved: ['Approved', 'Limeidhinishwa', 'info'],
  rejected: ['Rejected', 'Limekataliwa', 'danger'],
  reimbursed: ['Reimbursed', 'Limelipwa', 'success'],
});

export const caseStatuses = vocabulary<CaseStatus>({
  open: ['Open', 'Wazi', 'warning'],
  'in-progress': ['In progress', 'Linashughulikiwa', 'info'],
  resolved: ['Resolved', 'Limetatuliwa', 'success'],
  closed: ['Closed', 'Limefungwa'],
});

export const priorities = vocabulary<CaseInput['priority']>({
  low: ['Low', 'Chini'],
  medium: ['Medium', 'Wastani', 'info'],
  high: ['High', 'Juu', 'warning'],
  urgent: ['Urgent', 'Dharura', 'danger'],
});

export const goalCategories = vocabulary({
  performance: ['Performance', 'Utendaji'],
  sales: ['Sales', 'Mauzo'],
  development: ['Development', 'Kujiendeleza'],
  project: ['Project', 'Mradi'],
  team: ['Team', 'Timu'],
});

/**
 * 'on-track' and 'completed' share a tone, so colour alone doesn't show that a goal is finished.
 */
export const goalStatuses = vocabulary<Goal['status']>({
  'not-started': ['Not started', 'Halijaanza', 'neutral'],
  'in-progress': ['In progress', 'Linaendelea', 'info'],
  'on-track': ['On track', 'Linakwenda vizuri', 'success'],
  'at-risk': ['At risk', 'Liko hatarini', 'warning'],
  completed: ['Completed', 'Limekamilika', 'success'],
  cancelled: ['Cancelled', 'Limeghairiwa', 'neutral'],
});

export const attendanceStatuses = vocabulary<AttendanceStatus>({
  present: ['Present', 'Yupo', 'success'],
  absent: ['Absent', 'Hayupo', 'danger'],
  half: ['Half Day', 'Nusu Siku', 'warning'],
});

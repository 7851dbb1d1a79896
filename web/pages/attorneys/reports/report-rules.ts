/*
 * Lists the reports with the kinds of work they draw on and whether they show money, which
 * reportAllowed weighs against a role. The order here is also the display order, because the
 * screen and role builder filter or map this list.
 */
import type { ReportDefinition } from '../roles/role-view.ts';

/** Which work each report shows, and so who may run it. */
export const REPORT_RULES = [
  { key: 'hearings-week', sources: ['hearing'] },
  { key: 'wip', sources: ['billing'], money: true },
  { key: 'utilization', sources: ['time'], money: true },
  { key: 'trust', sources: ['trust'], money: true },
  { key: 'referral-roi', sources: ['referral'], money: true },
  { key: 'calendar-period', sources: ['appointment', 'hearing'] },
  { key: 'matter-register', sources: [] },
  { key: 'client-roster', sources: ['client'] },
  { key: 'party-register', sources: ['party'] },
  { key: 'conflict-log', sources: ['conflict'] },
  { key: 'time-register', sources: ['time'] },
  { key: 'expense-register', sources: ['billing'], money: true },
  { key: 'unpaid-invoices', sources: ['billing', 'trust'], money: true },
  { key: 'referral-pipeline', sources: ['referral'] },
  { key: 'diy-jobs', sources: ['diy-job'] },
  { key: 'compliance-renewals', sources: [] },
] as const satisfies readonly ReportDefinition[];

/**
 * Derived from the literal keys, which as const preserves, so a new rule widens this type by
 * itself.
 */
export type ReportKey = (typeof REPORT_RULES)[number]['key'];

import { ADMIN_ROLES } from '../company/role-modules.ts';

export const REPORT_KEYS = [
  'profit-loss',
  'balance-sheet',
  'cash-flow',
  'vat-report',
  'sales-summary',
  'payroll-report',
  'executive-dashboard',
] as const;

export type ReportKey = (typeof REPORT_KEYS)[number];

/** The file itself, or the id of one that the server prepares later. */
export interface ExportReply {
  content?: string;
  contentType?: string;
  filename?: string;
  exportId?: string;
}

/** Who may open and export the financial reports. */
export const FINANCE_ROLES = [...ADMIN_ROLES, 'cpa', 'finance_manager', 'cfo', 'executive', 'accountant'];

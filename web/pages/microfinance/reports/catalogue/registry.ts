/*
 * Joins the report lists of the seven subject modules into one registry, giving each report the
 * category it belongs to. The order of the lists here, and of the reports within them, is the
 * order of the registry.
 */
import type { Category } from '../report-access.ts';
import type { ReportDescriptor } from './builders.ts';
import { businessReports } from './business.ts';
import { clientReports } from './clients.ts';
import { complianceReports } from './compliance.ts';
import { financialReports } from './financial.ts';
import { loanReports } from './loans.ts';
import { repaymentReports } from './repayments.ts';
import { riskReports } from './risk.ts';

export interface RegisteredReport extends ReportDescriptor {
  category: Category;
}

function under(category: Category, reports: ReportDescriptor[]): RegisteredReport[] {
  // Copies each report instead of adding the category to it, so the lists in the subject modules
  // stay as they were.
  return reports.map((report) => ({ ...report, category }));
}

export const REPORT_REGISTRY = [
  ...under('business', businessReports),
  ...under('customers', clientReports),
  ...under('loans', loanReports),
  ...under('repayments', repaymentReports),
  ...under('risk', riskReports),
  ...under('financial', financialReports),
  ...under('compliance', complianceReports),
];

import { isAdminRole } from '#contract/company/role-modules.ts';
import { ACCOUNT } from '#contract/ledger/account-codes.ts';
import type { LoanApplication } from '../applications/application.ts';
import type { ParBucket } from '../loans/loan.ts';

export type Lens = 'institution' | 'branch' | 'officer';

/** From the most senior down. */
const LENS_ROLES: [Lens, roles: string[]][] = [
  ['institution', ['credit_committee', 'accountant', 'internal_auditor', 'auditor']],
  ['branch', ['branch_manager', 'loan_manager', 'cashier']],
  ['officer', ['loan_officer', 'credit_officer']],
];

/** How much of the business a member's dashboard is about. */
export function lensOf(roles: readonly string[]): Lens {
  if (roles.some(isAdminRole)) return 'institution';
  return LENS_ROLES.find(([, holders]) => holders.some((role) => roles.includes(role)))?.[0] ?? 'branch';
}

export interface PortfolioRisk {
  /** In percent of the portfolio: the principal of the loans that are more than 30, and 90, days late. */
  par30Ratio: number;
  par90Ratio: number;
  requiredProvision: number;
}

export interface Portfolio extends PortfolioRisk {
  /** The principal still owed on live loans. */
  grossLoanPortfolio: number;
  activeLoans: number;
  activeBorrowers: number;
  buckets: Record<ParBucket, number>;
}

export interface DashboardFigures {
  approvedAwaitingAmount: number;
  approvedAwaitingCount: number;
  pendingApplicationsAmount: number;
  pendingApplicationsCount: number;
  disbursedMonthAmount: number;
  disbursedMonthCount: number;
  collectedMonthAmount: number;
  collectedTodayAmount: number;
  dueTodayAmount: number;
  dueTodayCount: number;
  loansInArrears: number;
  arrearsAmount: number;
  /** The interest and fees still to come from live loans. */
  expectedProfitActive: number;
  /** What this year has earned, and what falls due before it ends. */
  expectedProfitYear: number;
}

export interface BranchRow extends Portfolio, Pick<DashboardFigures, 'disbursedMonthAmount' | 'collectedMonthAmount'> {
  branchId: string;
}

export interface Dashboard {
  figures: DashboardFigures;
  portfolio: Portfolio;
  /** The portfolio at the end of each of the last six months, oldest first. */
  trend: { month: string; amount: number }[];
  /** Each of the member's branches that has anything, whichever of them the figures are about. */
  branches: BranchRow[];
  approved: LoanApplication[];
  pending: LoanApplication[];
}

export const CAPITAL_ACCOUNTS = [ACCOUNT.bank, ACCOUNT.mobileMoney, ACCOUNT.cash] as const;
export type CapitalAccount = (typeof CAPITAL_ACCOUNTS)[number];

export interface CapitalStatus {
  needsCapital: boolean;
  capitalRecorded: number;
  totalShortfall: number;
  accounts?: { accountCode: string; balance: number; shortfall: number }[];
  suggestedDate?: string;
}

import type { Branch } from '#contract/company/location.ts';
import type { Collateral, LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import { type Client, clientDisplayName } from '#contract/microfinance/clients/client.ts';
import type { Loan, Payment } from '#contract/microfinance/loans/loan.ts';
import type { TeamMember } from '#contract/team/team-member.ts';
import { formerStaff } from '../names.ts';

// The reports also read fields that only some servers keep.

export interface ReportLoan extends Loan {
  loanOfficerId?: string;
  assignedOfficerId?: string;
  assignedRecoveryOfficerId?: string;
  loanCycle?: number;
  loanPurpose?: string;
  restructuredAt?: string;
  approvalLimit?: number;
  collaterals?: Collateral[];
}

export interface ReportPayment extends Payment {
  isAdjustment?: boolean;
  createdBy?: string;
  reconciledAt?: string;
  reconciliationRef?: string;
  externalRef?: string;
}

export interface ReportClient extends Client {
  street?: string;
  businessSector?: string;
}

export interface ReportComplaint {
  clientId?: string | null;
  createdAt?: string;
  category?: string;
  description?: string;
  status?: string;
  resolvedAt?: string | null;
}

export interface RecordLists {
  clients: ReportClient[];
  loans: ReportLoan[];
  payments: ReportPayment[];
  products: LoanProduct[];
  applications: LoanApplication[];
  branches: Branch[];
  users: TeamMember[];
}

function lookUp<Row>(rows: Row[], idOf: (row: Row) => string) {
  const byId = new Map(rows.map((row) => [idOf(row), row]));
  return (id: string | null | undefined) => byId.get(id ?? '');
}

/**
 * The lists, with ways to find one record or its name. A name that is not known is empty, but for who has left. Of the
 * `known` clients some may be of another branch than their loan.
 */
export function reportData(lists: RecordLists, known = lists.clients) {
  const client = lookUp(known, ({ clientId }) => clientId);
  const user = lookUp(lists.users, ({ userId }) => userId);
  const branch = lookUp(lists.branches, ({ branchId }) => branchId);
  const product = lookUp(lists.products, ({ productId }) => productId);
  return {
    ...lists,
    client,
    loan: lookUp(lists.loans, ({ loanId }) => loanId),
    clientName: (id: string | null | undefined) => clientDisplayName(client(id)),
    userName(id: string | undefined) {
      const hasLeft = id && id !== 'system' && lists.users.length > 0 && !user(id);
      return hasLeft ? formerStaff() : user(id)?.fullName || user(id)?.email || '';
    },
    branchName: (id: string | undefined) => branch(id)?.name ?? '',
    productName: (id: string | undefined) => product(id)?.name ?? '',
  };
}

export type ReportData = ReturnType<typeof reportData>;

export function officerOf(loan: Partial<ReportLoan> | undefined): string | undefined {
  return loan?.loanOfficerId || loan?.loanOfficerUserId || loan?.assignedOfficerId;
}

/** A reversed repayment keeps its row in a list, and counts in no sum. */
export function standing(payments: readonly ReportPayment[]): ReportPayment[] {
  return payments.filter(({ status }) => status !== 'reversed');
}

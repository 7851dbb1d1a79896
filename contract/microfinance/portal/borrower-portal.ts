import type { ClientInput } from '../clients/client-requests.ts';
import type { Client } from '../clients/client.ts';

export const PORTAL_ADDRESS = '/microfinance/portal/';
/** The portal under a lender's own name, such as `/microfinance/portal/tumaini-credit`. */
export const PORTAL_ALIAS_PATH = /^\/microfinance\/portal\/([^/.]+)\/?$/;
export const SHORTEST_PORTAL_PASSWORD = 4;

export function aliasInPath(path: string): string {
  const segment = PORTAL_ALIAS_PATH.exec(path)?.[1] ?? '';
  const decoded = new URLSearchParams(`alias=${segment}`).get('alias') ?? '';
  return decoded.toLowerCase().replaceAll(/[^a-z0-9_-]/g, '');
}

/** What borrowers tell about themselves. A new photo comes as a data URL. */
export type KycInput = Omit<ClientInput, 'branchId' | 'loanOfficerUserId' | 'employmentContractUrl'>;

/** A client, as they see themselves. */
export interface Borrower
  extends KycInput, Pick<Client, 'clientId' | 'clientNumber' | 'status' | 'onboardedAt' | 'crbConsentGiven'> {
  tenantId: string;
  institutionName?: string;
  group?: { groupName: string; groupNumber: string };
}

/** A lender at which the borrower is a client. */
export interface PortalProvider {
  tenantId: string;
  institutionName?: string;
  clientName?: string;
  status?: string;
}

/** With `requiresProviderSelection` it opens no session, and has neither `token` nor `client`. */
export interface PortalLoginResult {
  token?: string;
  client?: Borrower;
  providers?: PortalProvider[];
  switchToken?: string;
  requiresProviderSelection?: boolean;
}

export interface BorrowerTotals {
  totalBorrowed: number;
  totalRepaid: number;
  outstandingBalance: number;
}

export interface BorrowerDashboard extends BorrowerTotals {
  activeLoans: number;
  completedLoans: number;
  /** In percent. */
  onTimeRate: number | null;
  nextPaymentAmount?: number;
  nextPaymentDate?: string;
  creditScore: number | null;
}

export interface LoanSummary {
  loanNumber: string;
  productName?: string;
  status: string;
  principalAmount: number;
  totalRepayable: number;
  totalPaid: number;
  outstandingBalance: number;
  nextDueDate?: string;
  nextDueAmount?: number;
  daysInArrears?: number;
  overdueInstallments?: number;
  disbursedAt?: string;
  maturityDate?: string;
}

export type BorrowerLoan = Partial<LoanSummary> & { loanId: string; loanNumber: string };

export interface BorrowerInstallment {
  installmentNumber: number;
  dueDate: string;
  principalDue: number;
  interestDue: number;
  feesDue?: number;
  totalDue: number;
  totalPaid: number;
  status: string;
  daysOverdue?: number;
}

/** Four of its facts go by two names. */
export type InstallmentReply = Partial<BorrowerInstallment> & {
  number?: number;
  principal?: number;
  interest?: number;
  amount?: number;
};

/** Most of its facts go by two names. */
export interface BorrowerPayment {
  loanId?: string;
  loanNumber?: string;
  paymentDate?: string;
  paidAt?: string;
  createdAt?: string;
  totalAmount?: number;
  amount?: number;
  method?: string;
  paymentMethod?: string;
  reference?: string;
  referenceNumber?: string;
}

export interface BorrowerApplication {
  applicationNumber: string;
  requestedAmount: number;
  purpose?: string;
  status: string;
  submittedAt?: string;
  createdAt?: string;
}

export interface ReportsOverview {
  summary: BorrowerTotals & { arrearsBalance: number };
  client: Partial<Pick<Client, 'firstName' | 'lastName' | 'clientNumber'>> & { displayName?: string };
  loans?: LoanSummary[];
  applications?: BorrowerApplication[];
}

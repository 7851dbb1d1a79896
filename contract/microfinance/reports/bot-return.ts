import type { OfTenant } from '#contract/requests.ts';
import type { Presentation } from './generated-report.ts';

/** A portfolio is healthy while no more than this percentage of it is over 30 days late. */
export const HEALTHY_PAR_30 = 5;

/** A microfinance service provider's return to the Bank of Tanzania. */
export interface BotReturn {
  returnId: string;
  reportingPeriod: string;
  status: string;
  closingGrossLoanPortfolio: number;
  activeLoansCount: number;
  /** In per cent. */
  par30Ratio: number;
  activeBorrowers: number;
  generatedAt: string;
}

/** What the records do not hold. */
export interface ReturnParticulars {
  /** A month, as 2026-03. */
  period: string;
  institutionName: string;
  licenseNumber: string;
  physicalAddress: string;
  branchCount: number;
  totalStaffCount: number;
  loanOfficerCount: number;
  openingGrossLoanPortfolio: number;
  personnelCosts: number;
  otherOperatingExpenses: number;
  loanLossProvisionExpense: number;
  /** Borrowers without a recorded location are counted here. */
  hqRegion: string;
  hqDistrict: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /mf/bot-returns': { query: OfTenant; reply: { returns?: BotReturn[] } };
    /**
     * Production: the opening portfolio, with what was disbursed, less the principal repaid and what was written off, makes
     * the closing one. Without a figure of its own, an opening portfolio is that of the records. What comes in on a loan
     * after its write-off is income, under a name of its own.
     */
    'POST /mf/bot-returns/generate': {
      body: OfTenant & ReturnParticulars & { generatedByUserId: string };
      reply: Pick<BotReturn, 'reportingPeriod'>;
    };
    'GET /mf/bot-returns/:returnId': { reply: BotReturn & { presentation: Presentation }; own: true };
    'GET /mf/bot-returns/:returnId/excel': { reply: Blob };
    'POST /mf/bot-returns/:returnId/submit': { body: { submittedByUserId: string } };
  }
}

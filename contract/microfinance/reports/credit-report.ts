/** What a score is made of, in English and Swahili. */
export const SCORE_FACTORS = {
  start: ['Every borrower starts from', 'Kila mkopaji huanza na'],
  punctuality: ['Instalments paid on time (up to 300 either way)', 'Marejesho kwa wakati (hadi 300 juu au chini)'],
  completed: ['Loans repaid in full (50 each, up to 200)', 'Mikopo iliyolipwa yote (50 kila mmoja, hadi 200)'],
  arrears: ['Days in arrears now (5 each, up to 300)', 'Siku za kuchelewa sasa (5 kila siku, hadi 300)'],
  written_off: ['A loan that stands written off (400)', 'Mkopo uliofutwa na haujalipwa (400)'],
} as const;

/**
 * `factor` is limited to the keys of `SCORE_FACTORS`, so a new factor needs its English and
 * Swahili wording there before it can be used.
 */
export interface ScoreFactor {
  factor: keyof typeof SCORE_FACTORS;
  points: number;
}

export interface CreditStanding {
  /** From 0 to 1000. */
  creditScore?: number | null;
  riskGrade?: string;
  activeLoansCount?: number;
  /** In percent. Null until an instalment has fallen due. */
  onTimePaymentRate?: number | null;
  recommendedCreditLimit?: number;
  reportNumber?: string;
  generatedAt?: string;
  factors?: ScoreFactor[];
}

/**
 * Makes `reportNumber` required, which a bare `CreditStanding` may lack. The score and the grade
 * stay optional even in a stored report.
 */
export interface CreditReport extends CreditStanding {
  reportId: string;
  reportNumber: string;
  clientId: string;
  clientName?: string;
  branchId?: string;
  completedLoansCount?: number;
  totalBorrowed?: number;
  outstandingBalance?: number;
  generatedByUserId?: string;
}

/**
 * A missing score counts as 0 and so gets `danger`, the same tone as a bad one. A page that wants
 * to show "no score yet" has to check for that itself.
 */
export function scoreTone(score: number | null | undefined): 'success' | 'warning' | 'danger' {
  // Both limits belong to the better band: 700 is `success`, 699.5 and 400 are `warning`, and 399
  // is `danger`.
  if ((score ?? 0) >= 700) return 'success';
  return (score ?? 0) >= 400 ? 'warning' : 'danger';
}

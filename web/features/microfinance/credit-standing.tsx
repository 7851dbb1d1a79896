/*
 * Shows a client's credit standing as two lists of facts: the headline figures, and the factors
 * behind the score. Both draw on the same report and share the wording kept here.
 */
import { type CreditStanding, SCORE_FACTORS, scoreTone } from '#contract/microfinance/reports/credit-report.ts';
import { lang, language } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { Facts } from '#ui/display/facts.tsx';

/**
 * Functions and not strings, so that each label follows the language in force when it is drawn.
 */
export const CREDIT_WORDS = {
  score: () => lang('Credit Score', 'Alama ya Mkopo'),
  grade: () => lang('Grade', 'Daraja'),
  onTimeRate: () => lang('On-time rate', 'Kulipa kwa wakati'),
  activeLoans: () => lang('Active loans', 'Mikopo hai'),
  limit: () => lang('Recommended limit', 'Kikomo'),
  generated: () => lang('Generated', 'Imetolewa'),
  madeUp: () => lang('How the score is made up', 'Jinsi alama zinavyopatikana'),
};

/**
 * The grade takes its colour from the score, so the two stand in the same tone. A missing on-time
 * rate shows a dash, because 0% would say that nothing was paid on time.
 */
export function CreditFacts(report: CreditStanding) {
  const { creditScore, onTimePaymentRate } = report;
  return (
    <Facts
      facts={[
        { label: CREDIT_WORDS.score(), value: creditScore ?? 0, strong: true, tone: scoreTone(creditScore) },
        { label: CREDIT_WORDS.grade(), value: report.riskGrade, strong: true, tone: scoreTone(creditScore) },
        { label: CREDIT_WORDS.limit(), value: formatMoney(report.recommendedCreditLimit) },
        { label: CREDIT_WORDS.onTimeRate(), value: onTimePaymentRate == null ? '—' : `${onTimePaymentRate}%` },
        { label: CREDIT_WORDS.activeLoans(), value: report.activeLoansCount ?? 0 },
      ]}
    />
  );
}

/**
 * The last row shows the score as reported, not a sum of the points above it.
 */
export function ScoreFactors({ factors = [], creditScore }: CreditStanding) {
  const lines = factors.map(({ factor, points }) => {
    // Each factor must have an entry in SCORE_FACTORS, or this unpacking throws.
    const [english, swahili] = SCORE_FACTORS[factor];
    return { label: lang(english, swahili), value: points, tone: points < 0 ? ('danger' as const) : undefined };
  });
  return (
    <Facts
      layout="rows"
      facts={[...lines, { label: CREDIT_WORDS.score(), value: `${creditScore ?? 0} / 1000`, strong: true }]}
    />
  );
}

/** For a request that writes the report in the page's language. */
export const languageChoice = () => (language.value === 'sw' ? ({ lang: 'sw' } as const) : {});

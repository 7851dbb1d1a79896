/*
 * Turns a loan into labelled facts for display: balanceFacts covers the money still owed and
 * repaid, termFacts what was agreed and what has since happened to the loan. Both build an array
 * in a fixed order and pass it through present, so an entry whose condition fails leaves no row.
 * Money, dates and names are already formatted text by then.
 */
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { frequencies, interestMethods, paymentMethods, purposes } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fact } from '#ui/display/facts.tsx';
import { present } from '#ui/present.ts';
import { branchName, productName, staffName } from '../names.ts';
import { LOAN_WORDS } from './loan-words.ts';

export function balanceFacts(loan: Loan): Fact[] {
  // The penalty row exists only above zero, so a loan without one shows three facts.
  return present<Fact>([
    { label: lang('Amount lent', 'Kiasi cha mkopo'), value: formatMoney(loan.principalAmount) },
    { label: LOAN_WORDS.outstanding(), value: formatMoney(loan.outstandingPrincipal), strong: true },
    { label: lang('Repaid', 'Kilichorejeshwa'), value: formatMoney(loan.totalRepaid) },
    loan.accruedPenalty > 0 && { label: LOAN_WORDS.penalty(), value: formatMoney(loan.accruedPenalty), tone: 'danger' },
  ]);
}

export function termFacts(loan: Loan): Fact[] {
  // The yearly rate is simply divided by twelve, without compounding: 30 a year becomes 2.5 a
  // month.
  const rate = `${formatNumber(loan.interestRatePerAnnum / 12, 2)}%${lang('/mo', '/mwezi')}`;
  // The conditions below differ on purpose: netDisbursed is compared with undefined, so a payout
  // of 0 still gets its row, while the two dates are tested for truthiness, so an empty one drops
  // its row.
  const { interestMethod, disbursementMethod, netDisbursed, rescheduledAt, writtenOffAt } = loan;
  return present<Fact>([
    { label: WORDS.product(), value: productName(loan) },
    { label: LOAN_WORDS.interest(), value: dotted(rate, interestMethod && interestMethods.label(interestMethod)) },
    {
      label: lang('Repayment', 'Rejesho'),
      value: dotted(formatMoney(loan.installmentAmount), frequencies.label(loan.installmentFrequency)),
    },
    { label: lang('Paid out', 'Umetolewa'), value: formatCalendarDate(loan.disbursedAt) },
    netDisbursed !== undefined && {
      label: lang('Client received', 'Mteja alipokea'),
      value: dotted(formatMoney(netDisbursed), disbursementMethod && paymentMethods.label(disbursementMethod)),
    },
    { label: lang('Last instalment', 'Awamu ya mwisho'), value: formatCalendarDate(loan.maturityDate) },
    { label: lang('Purpose', 'Lengo'), value: purposes.label(loan.purpose) },
    { label: lang('Loan officer', 'Afisa mikopo'), value: staffName(loan.loanOfficerUserId) },
    { label: WORDS.branch(), value: branchName(loan.branchId) },
    Boolean(rescheduledAt) && {
      label: lang('Rescheduled', 'Imepangwa upya'),
      value: formatCalendarDate(rescheduledAt),
    },
    Boolean(writtenOffAt) && {
      label: lang('Written off', 'Imefutwa'),
      value: dotted(formatMoney(loan.writtenOffAmount), formatCalendarDate(writtenOffAt)),
      tone: 'danger',
    },
  ]);
}

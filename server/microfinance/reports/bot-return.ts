/*
 * Builds the tables of the bot return from a period book, the particulars typed in by the
 * institution and the tenant's settings. `returnTables` asks for the money splits once and hands
 * the same list to the portfolio and income tables. Those two divide the principal between them:
 * ordinary repayments reduce the portfolio, recoveries count as income. The borrower table reuses
 * the helpers of the demographic report.
 */
import { addDays } from '#contract/calendar-day.ts';
import { inPeriod } from '#contract/ledger/report-period.ts';
import { policyNumber } from '#contract/microfinance/lending-policy.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import type { ReturnParticulars } from '#contract/microfinance/reports/bot-return.ts';
import type { PresentedTable } from '#contract/microfinance/reports/generated-report.ts';
import { roundMoney, sumBy } from '#contract/money.ts';
import type { TenantSettings } from '#contract/tenants/settings.ts';
import type { Split } from '../loans/loan-book.ts';
import { loanClassOf, LOAN_CLASSES } from '../loans/loan-position.ts';
import { portfolioOf } from '../portfolio/figures.ts';
import { activeBorrowers, ofGender, OWED } from './analyses.ts';
import type { PeriodBook } from './period-book.ts';
import { counted, figuresTable, grouped, named, OUTSTANDING, summed, tableOf } from './presenting.ts';

/**
 * Declared as text because names and counts share one column.
 */
function particularsTable(given: ReturnParticulars): PresentedTable {
  return figuresTable('Institution', 'text', {
    Name: given.institutionName,
    'Licence number': given.licenseNumber,
    Address: given.physicalAddress,
    'Head office': `${given.hqDistrict}, ${given.hqRegion}`,
    Branches: given.branchCount,
    Staff: given.totalStaffCount,
    'Loan officers': given.loanOfficerCount,
  });
}

/**
 * Called with opposite halves of the splits, so no principal is counted both as repaid and as
 * recovered.
 */
const principalOf = (splits: readonly Split[]) => roundMoney(sumBy(splits, ({ parts }) => parts.principal));

/** Recoveries repay loans that have left the portfolio, so they are income. */
function portfolioTable(
  { loans, paidOut, period, loansOn }: PeriodBook,
  splits: readonly Split[],
  given: ReturnParticulars,
): PresentedTable {
  // Takes loans by the day they were written off, so a loan paid out long before the period
  // belongs here too.
  const writtenOff = loans.filter(({ writtenOffAt }) => writtenOffAt && inPeriod(writtenOffAt, period));
  // The opening balance is the book on the evening before the period: for March 2024 that is
  // 2024-02-29. It is used when the given opening figure is 0, and any other given figure takes
  // precedence.
  const opening = portfolioOf(loansOn(addDays(period.start, -1))).grossLoanPortfolio;
  // The closing figure is measured on the loans as they stood at the end and is not worked out
  // from the rows above it.
  return figuresTable('Portfolio', 'currency', {
    'Opening portfolio': given.openingGrossLoanPortfolio || opening,
    Disbursed: sumBy(paidOut, (loan) => loan.principalAmount),
    'Principal repaid': principalOf(splits.filter(({ isRecovery }) => !isRecovery)),
    'Written off': roundMoney(sumBy(writtenOff, (loan) => loan.writtenOffAmount)),
    'Closing portfolio': portfolioOf(loans).grossLoanPortfolio,
  });
}

function classesTable({ live }: PeriodBook, settings: TenantSettings): PresentedTable {
  // Each class keeps its row even when empty. The test compares identity, so `loanClassOf` has to
  // return the very objects held in `LOAN_CLASSES`; an equal copy would match nothing.
  const classes = LOAN_CLASSES.map((loanClass) => ({
    ...loanClass,
    rows: live.filter(({ daysInArrears }) => loanClassOf(daysInArrears) === loanClass),
  }));
  // The rate shown comes from the settings, while the provision is summed loan by loan from the
  // rate each loan carries.
  return tableOf('Loans by class', classes, [
    named('Class'),
    counted('Loans'),
    OUTSTANDING,
    ['Rate', 'percent', ({ provisionKey }) => policyNumber(settings, provisionKey)],
    summed<Loan>('Provision', (loan) => loan.outstandingPrincipal * loan.provisionRate),
  ]);
}

/** Fees are those received with repayments and those withheld from the period's payouts. */
function incomeTable({ paidOut }: PeriodBook, splits: readonly Split[], given: ReturnParticulars): PresentedTable {
  // A loan without a net amount defaults to its full principal and so adds nothing. A loan of
  // 1,000,000 that paid out 970,000 adds 30,000 to the fees.
  const withheld = sumBy(
    paidOut,
    ({ principalAmount, netDisbursed = principalAmount }) => principalAmount - netDisbursed,
  );
  // Interest, fees and penalties are taken from all splits, recoveries included; only the
  // principal needs the distinction. The sums stay unrounded until they are shown, so rounding
  // does not build up in the totals.
  const interest = sumBy(splits, ({ parts }) => parts.interest);
  const fees = withheld + sumBy(splits, ({ parts }) => parts.fees);
  const penalties = sumBy(splits, ({ parts }) => parts.penalty);
  const recoveries = principalOf(splits.filter(({ isRecovery }) => isRecovery));
  const income = interest + fees + penalties + recoveries;
  // Expenses come wholly from the particulars, since the loan book does not hold them. Income of
  // 5,000,000 against costs of 1,200,000, 800,000 and 500,000 leaves 2,500,000.
  const expenses = given.personnelCosts + given.otherOperatingExpenses + given.loanLossProvisionExpense;
  return figuresTable('Income and expenses', 'currency', {
    Interest: roundMoney(interest),
    Fees: roundMoney(fees),
    Penalties: roundMoney(penalties),
    'Recoveries of loans written off': recoveries,
    'Total income': roundMoney(income),
    'Personnel costs': given.personnelCosts,
    'Other operating expenses': given.otherOperatingExpenses,
    'Loan loss provision expense': given.loanLossProvisionExpense,
    'Net income': roundMoney(income - expenses),
  });
}

function borrowersTable(book: PeriodBook, { hqRegion }: ReturnParticulars): PresentedTable {
  // Borrowers with no region on record are counted under the head office's region, so the table
  // has no unnamed row.
  const regions = grouped(activeBorrowers(book), ({ client }) => client?.region || hqRegion);
  return tableOf('Borrowers by region', regions, [
    named('Region'),
    counted('Borrowers'),
    ofGender('Women', 'female'),
    ofGender('Men', 'male'),
    OWED,
  ]);
}

export function returnTables(book: PeriodBook, given: ReturnParticulars, settings: TenantSettings): PresentedTable[] {
  // `splits` replays the stored loans on each call, so it is called once and the result is shared.
  const splits = book.splits();
  return [
    particularsTable(given),
    portfolioTable(book, splits, given),
    classesTable(book, settings),
    incomeTable(book, splits, given),
    borrowersTable(book, given),
  ];
}

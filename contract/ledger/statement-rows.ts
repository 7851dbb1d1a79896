/*
 * Turns the finished reports into rows of labels and amounts in the chosen language. Each report
 * has its own builder, which takes the amounts as they are and adds up little itself;
 * `statementCells` then flattens any of the results for a CSV file. Order matters throughout,
 * since a line belongs to the heading above it only by its place.
 */
import type { CsvCell } from '../files/csv.ts';
import { roundMoney, sumBy } from '../money.ts';
import { swahiliAccountName } from './standard-accounts.ts';
import type {
  BalanceSheet,
  CashActivity,
  CashFlow,
  ProfitAndLoss,
  StatementSection,
  TrialBalance,
} from './statements.ts';

export interface StatementRow {
  label: string;
  /** One for each amount column; null leaves the cell empty. */
  amounts: (number | null)[];
  /** A row without a kind is a line of the heading above it. */
  kind?: 'heading' | 'subtotal' | 'total';
}

/** A statement laid out once, so that the screen and the exported file cannot differ. */
export interface Statement {
  /**
   * The label's header comes first, then one for each amount column, so a row has one amount fewer
   * than there are headers.
   */
  headers: string[];
  rows: StatementRow[];
}

/** Chooses between English and Swahili: `lang` in a page. */
type Say = (english: string, swahili: string) => string;

const total = (label: string, amount: number, kind: StatementRow['kind'] = 'total'): StatementRow => ({
  label,
  amounts: [amount],
  kind,
});

/**
 * Both names are worked out, and `say` picks one. In English the stored name shows unchanged.
 */
const nameIn = (say: Say, stored: string) => say(stored, swahiliAccountName(stored));

/**
 * The section's total stands in its heading row, above the lines. A section without lines still
 * gives that one row.
 */
function sectionRows(label: string, section: StatementSection, say: Say): StatementRow[] {
  const lines = section.lines.map((line) => ({ label: nameIn(say, line.accountName), amounts: [line.amount] }));
  return [total(label, section.total, 'subtotal'), ...lines];
}

const amountHeader = (say: Say) => say('Amount (TSh)', 'Kiasi (TSh)');

export function profitAndLossStatement(report: ProfitAndLoss, say: Say): Statement {
  return {
    headers: [say('Account', 'Akaunti'), amountHeader(say)],
    rows: [
      ...sectionRows(say('Revenue', 'Mapato'), report.revenue, say),
      ...sectionRows(say('Cost of Sales', 'Gharama za Mauzo'), report.costOfSales, say),
      total(say('Gross Profit', 'Faida Ghafi'), report.grossProfit),
      ...sectionRows(say('Operating Expenses', 'Gharama za Uendeshaji'), report.operatingExpenses, say),
      total(say('Net Profit', 'Faida Halisi'), report.netProfit),
    ],
  };
}

export function balanceSheetStatement({ assets, liabilities, equity }: BalanceSheet, say: Say): Statement {
  // A section without lines is left out, heading and all, while the totals and the equity section
  // stay even when they are zero.
  const ifAny = (label: string, section: StatementSection) =>
    section.lines.length > 0 ? sectionRows(label, section, say) : [];
  return {
    headers: [say('Account', 'Akaunti'), amountHeader(say)],
    rows: [
      ...ifAny(say('Current Assets', 'Mali za Muda Mfupi'), assets.current),
      ...ifAny(say('Non-current Assets', 'Mali za Kudumu'), assets.nonCurrent),
      total(say('Total Assets', 'Jumla ya Mali'), assets.total),
      ...ifAny(say('Current Liabilities', 'Madeni ya Muda Mfupi'), liabilities.current),
      ...ifAny(say('Non-current Liabilities', 'Madeni ya Muda Mrefu'), liabilities.nonCurrent),
      total(say('Total Liabilities', 'Jumla ya Madeni'), liabilities.total),
      ...sectionRows(say('Equity', 'Mtaji'), equity, say),
      total(
        say('Total Liabilities and Equity', 'Jumla ya Madeni na Mtaji'),
        roundMoney(liabilities.total + equity.total),
      ),
    ],
  };
}

export function cashFlowStatement(report: CashFlow, say: Say): Statement {
  // Like `sectionRows`, but a cash-flow line has its name in `description`.
  const activityRows = (label: string, activity: CashActivity) => [
    total(label, activity.total, 'subtotal'),
    ...activity.lines.map((line) => ({ label: nameIn(say, line.description), amounts: [line.amount] })),
  ];
  return {
    headers: [say('Item', 'Kipengele'), amountHeader(say)],
    rows: [
      total(say('Opening Cash Balance', 'Salio la Fedha la Mwanzo'), report.openingCash, 'heading'),
      ...activityRows(say('Operating Activities', 'Shughuli za Uendeshaji'), report.operating),
      ...activityRows(say('Investing Activities', 'Shughuli za Uwekezaji'), report.investing),
      ...activityRows(say('Financing Activities', 'Shughuli za Ufadhili'), report.financing),
      total(say('Net Cash Movement', 'Mabadiliko Halisi ya Fedha'), report.netChange),
      total(say('Closing Cash Balance', 'Salio la Fedha la Mwisho'), report.closingCash),
    ],
  };
}

/** `difference` is how far the debits are from the credits. */
export function trialBalanceStatement({ rows }: TrialBalance, say: Say): Statement & { difference: number } {
  // An account with nothing on either side is left out. One with equal debits and credits stays,
  // since each side is tested by itself.
  const used = rows.filter((row) => row.totalDebit !== 0 || row.totalCredit !== 0);
  // The totals are rounded before they are compared, and the difference once more, because
  // subtracting decimal fractions can leave a tiny remainder. Debits of 1,000 and credits of 990
  // give a `difference` of 10, and so do 990 and 1,000: the sign is dropped.
  const debits = roundMoney(sumBy(used, (row) => row.totalDebit));
  const credits = roundMoney(sumBy(used, (row) => row.totalCredit));
  return {
    headers: [say('Account', 'Akaunti'), say('Debit (TSh)', 'Debiti (TSh)'), say('Credit (TSh)', 'Krediti (TSh)')],
    rows: [
      ...used.map((row) => ({
        label: nameIn(say, row.accountName),
        amounts: [row.totalDebit || null, row.totalCredit || null],
      })),
      { label: say('Total', 'Jumla'), amounts: [debits, credits], kind: 'total' },
    ],
    difference: roundMoney(Math.abs(debits - credits)),
  };
}

export function statementCells({ headers, rows }: Statement): CsvCell[][] {
  // The headers become the first line and `kind` is dropped. A trial-balance row with a debit of
  // 500 and no credit becomes its label, 500 and null, so the columns stay in line.
  return [headers, ...rows.map((row) => [row.label, ...row.amounts])];
}

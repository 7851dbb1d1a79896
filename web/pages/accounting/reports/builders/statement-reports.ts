/*
 * Turns ledger statements into reports. The profit and loss, balance sheet, cash flow and trial
 * balance get their rows from the shared statement builders and pass through statementReport,
 * which adds key figures and the outline. The ratios and the changes in equity are worked out
 * here, from one or two statements, and build their tables directly.
 */
import {
  balanceSheetStatement,
  cashFlowStatement,
  profitAndLossStatement,
  trialBalanceStatement,
  type Statement,
} from '#contract/ledger/statement-rows.ts';
import type {
  BalanceSheet,
  CashFlow,
  ProfitAndLoss,
  StatementLine,
  TrialBalance,
} from '#contract/ledger/statements.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatDecimal } from '#core/money.ts';
import { moneyCell, type Report, type ReportCell, type ReportKpi } from '#documents/reports/report.ts';
import { shownAccountName } from '#features/financial-data/account-name.ts';
import { computeKPIs } from '#features/financial-data/financial-kpis.ts';
import { WORDS } from '#ui/common-words.ts';
import { outline } from './outline.ts';
import { shareText, sumCell, summaryTable } from './summary-table.ts';

/** To the cent, under a header that names the currency. */
export function ledgerCell(amount: number | null): ReportCell {
  // A missing amount leaves the cell blank, whereas 0 is printed as a number. The exact amount
  // stays beside the text, so that the cell keeps a value to count with.
  return amount === null ? '' : { text: formatDecimal(amount), value: amount, tone: amount < 0 ? 'danger' : undefined };
}

/**
 * The key figures are passed in by the caller and not searched for among the rows, so a change to
 * the rows cannot alter them.
 */
function statementReport({ headers, rows }: Statement, figures: [label: string, amount: number][]): Report {
  const kpis = figures.map(([label, amount]): ReportKpi => ({ label, value: moneyCell(amount) }));
  return {
    kpis,
    ...outline(
      headers,
      rows.map(({ label, amounts, kind }) => ({ cells: [label, ...amounts.map(ledgerCell)], kind })),
    ),
  };
}

export function profitAndLossReport(report: ProfitAndLoss): Report {
  return statementReport(profitAndLossStatement(report, lang), [
    [lang('Revenue', 'Mapato'), report.revenue.total],
    [lang('Gross Profit', 'Faida Ghafi'), report.grossProfit],
    [lang('Net Profit', 'Faida Halisi'), report.netProfit],
  ]);
}

export function balanceSheetReport(report: BalanceSheet): Report {
  return statementReport(balanceSheetStatement(report, lang), [
    [lang('Total Assets', 'Jumla ya Mali'), report.assets.total],
    [lang('Total Liabilities', 'Jumla ya Madeni'), report.liabilities.total],
    [lang('Equity', 'Mtaji'), report.equity.total],
  ]);
}

export function cashFlowReport(report: CashFlow): Report {
  return statementReport(cashFlowStatement(report, lang), [
    [lang('Net Cash Movement', 'Mabadiliko Halisi ya Fedha'), report.netChange],
    [lang('Closing Cash Balance', 'Salio la Fedha la Mwisho'), report.closingCash],
  ]);
}

export function trialBalanceReport(report: TrialBalance): Report {
  // The code is put into the account name before the statement is built, so that both come out in
  // its label column. The rows are copied, which leaves the caller's report as it was.
  const rows = report.rows.map((row) => ({
    ...row,
    accountName: `${row.accountCode} · ${shownAccountName(row.accountName)}`,
  }));
  // The difference is taken from the built statement, so the note speaks of the same rows that the
  // table shows.
  const statement = trialBalanceStatement({ ...report, rows }, lang);
  const difference = formatDecimal(statement.difference);
  return {
    ...statementReport(statement, []),
    note:
      statement.difference > 0
        ? lang(`out of balance by ${difference}`, `hailingani kwa ${difference}`)
        : lang('debits equal credits', 'debiti zinalingana na krediti'),
  };
}

/**
 * Takes both statements because several ratios cross them, such as net profit over equity. They
 * should cover the same books and end on the same day, or the ratios compare unlike figures.
 */
export function ratiosReport(profitLoss: ProfitAndLoss, balanceSheet: BalanceSheet): Report {
  const { revenue, grossProfit, netProfit, inventoryBook } = computeKPIs({ profitLoss, balanceSheet });
  const { assets, liabilities, equity } = balanceSheet;
  // Without a positive base there is a dash. A loss over negative equity would otherwise come out
  // as a positive return.
  const share = (part: number, whole: number) => (whole > 0 ? shareText(part, whole, 1) : '—');
  // A plain factor and not a percentage: 300 over 150 gives 2. For the quick ratio, stock is first
  // taken off the current assets, so 300 with 120 of stock gives 180 ÷ 150 = 1.2.
  const times = (part: number, whole: number) => (whole > 0 ? formatDecimal(part / whole) : '—');
  return {
    headers: [lang('Ratio', 'Uwiano'), lang('Worked out as', 'Hukokotolewa kama'), lang('Value', 'Thamani')],
    rows: [
      [
        lang('Gross margin', 'Asilimia ya faida ghafi'),
        lang('Gross profit ÷ revenue', 'Faida ghafi ÷ mapato'),
        share(grossProfit, revenue),
      ],
      [
        lang('Net margin', 'Asilimia ya faida halisi'),
        lang('Net profit ÷ revenue', 'Faida halisi ÷ mapato'),
        share(netProfit, revenue),
      ],
      [
        lang('Return on equity', 'Faida kwa mtaji'),
        lang('Net profit ÷ equity', 'Faida halisi ÷ mtaji'),
        share(netProfit, equity.total),
      ],
      [
        lang('Current ratio', 'Uwiano wa ukwasi'),
        lang('Current assets ÷ current liabilities', 'Mali za muda mfupi ÷ madeni ya muda mfupi'),
        times(assets.current.total, liabilities.current.total),
      ],
      [
        lang('Quick ratio', 'Ukwasi wa haraka'),
        lang('The same, without stock', 'Vilevile, bila stoki'),
        times(assets.current.total - inventoryBook, liabilities.current.total),
      ],
      [
        lang('Debt to equity', 'Deni kwa mtaji'),
        lang('Liabilities ÷ equity', 'Madeni ÷ mtaji'),
        times(liabilities.total, equity.total),
      ],
    ],
  };
}

/**
 * Compares the equity of two balance sheets, account by account. One that stood at 500 and now
 * stands at 800 shows a movement of 300.
 */
export function equityReport(opening: BalanceSheet, closing: BalanceSheet): Report {
  // Each line fills one side and puts 0 on the other. The sums over a group therefore work without
  // matching the accounts in pairs, and an account found in only one of the sheets counts as 0 in
  // the other.
  const held = (lines: StatementLine[], isClosing: boolean) =>
    lines.map(({ accountName, amount }) => ({
      accountName,
      atStart: isClosing ? 0 : amount,
      atEnd: isClosing ? amount : 0,
    }));
  // Accounts are matched by the name shown, so a renamed one appears twice, and two that share a
  // name are merged. The closing lines go first, so that the groups follow the order of the
  // closing sheet and accounts found only in the opening one come last.
  const lines = [...held(closing.equity.lines, true), ...held(opening.equity.lines, false)];
  return summaryTable(
    WORDS.account(),
    [...Map.groupBy(lines, (line) => shownAccountName(line.accountName))],
    [
      [lang('Opening', 'Mwanzo'), sumCell((line) => line.atStart)],
      [lang('Movement', 'Mabadiliko'), (own) => moneyCell(sumBy(own, (line) => line.atEnd - line.atStart))],
      [lang('Closing', 'Mwisho'), sumCell((line) => line.atEnd)],
    ],
  );
}

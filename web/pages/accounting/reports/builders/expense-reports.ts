/*
 * Reports expenses by category, and sales against expenses day by day. Both take their expenses
 * from one filter that lets drafts through, while sales pass the stricter filter for documents in
 * force. Amounts are in shillings, and the shared table helpers group them and add them up. The
 * category report also carries the list of single expenses as a section below its table.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { isRefund } from '#contract/accounting/holding-accounts.ts';
import { withoutLaidOut } from '#contract/accounting/old-debts.ts';
import { inOrder } from '#contract/in-order.ts';
import type { Account } from '#contract/ledger/account.ts';
import { inPeriodOrUndated, type Period } from '#contract/ledger/report-period.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { moneyCell, type Report, type ReportSection } from '#documents/reports/report.ts';
import { getDocumentPrimaryCategory } from '#features/financial-data/cost-category.ts';
import { WORDS } from '#ui/common-words.ts';
import { statusBadge } from '../../documents/document-labels.ts';
import { amountOf, countOf, tradeIn } from './document-sums.ts';
import { largestFirst, latestFirst, shareText, resultCell, sumCell, summaryTable } from './summary-table.ts';

const total = (document: AccountingDocument) => amountOf(document, 'totalAmount');

/** Drafts count: the money has usually gone by the time that an expense is typed. */
function expensesIn(documents: AccountingDocument[], period: Period): AccountingDocument[] {
  // Not `inForce`, because that would drop the drafts. Refunds are left out here as well, so money
  // that came back is not counted as spending.
  return documents.filter(
    (document) =>
      document.documentType === 'expense' &&
      document.status !== 'voided' &&
      !isRefund(document) &&
      inPeriodOrUndated(document.issueDate, period),
  );
}

/** Latest first. */
export function expenseDetails(documents: AccountingDocument[], chart: Account[], period: Period): ReportSection {
  // The arguments of `inOrder` are swapped to turn the order round: an expense of 5 March stands
  // above one of 2 March.
  return {
    title: lang('Expense Details', 'Orodha ya Matumizi'),
    headers: [WORDS.date(), lang('Category', 'Aina'), lang('Payee', 'Mlipwaji'), WORDS.status(), WORDS.amount()],
    rows: expensesIn(documents, period)
      .toSorted((first, second) => inOrder(second.issueDate, first.issueDate))
      .map((expense) => [
        formatCalendarDate(expense.issueDate),
        getDocumentPrimaryCategory(expense, chart),
        expense.customerName || '—',
        statusBadge(expense.status).label,
        moneyCell(total(expense)),
      ]),
  };
}

/**
 * The default section gives one row to each document. A caller whose documents are sums of several
 * expenses can hand over its own `details`, and the table and figures still come from `documents`.
 */
export function expensesReport(
  documents: AccountingDocument[],
  chart: Account[],
  period: Period,
  details = expenseDetails(documents, chart, period),
): Report {
  const expenses = expensesIn(documents, period);
  // Returns the message alone, without figures, table or details.
  if (expenses.length === 0)
    return {
      empty: lang('No expenses recorded in this period.', 'Hakuna matumizi yaliyorekodiwa katika kipindi hiki.'),
    };

  // Also the whole against which each category's share is taken: 25,000 out of 100,000 is a
  // quarter.
  const spent = sumBy(expenses, total);
  // Expenses without a category gather under a dash, and that group counts as one in the number of
  // categories below.
  const groups = largestFirst(expenses, (expense) => getDocumentPrimaryCategory(expense, chart) || '—', total);
  // Entries are counted with `countOf`, so a document that stands for 40 expenses adds 40, not 1.
  return {
    kpis: [
      {
        label: lang('Total Expenses', 'Jumla ya Matumizi'),
        value: moneyCell(spent),
        tone: 'danger',
        caption: lang('without bills', 'bila bili'),
      },
      { label: lang('Entries', 'Maingizo'), value: countOf(expenses) },
      { label: lang('Categories', 'Aina'), value: groups.length },
    ],
    ...summaryTable(lang('Category', 'Aina'), groups, [
      [WORDS.amount(), sumCell(total)],
      [lang('Share', 'Sehemu'), (own) => shareText(sumBy(own, total), spent)],
    ]),
    sections: [details],
  };
}

/**
 * Gives 0 for other kinds, as does `spentOn`, so sales and expenses can stay mixed in one list and
 * still be summed apart.
 */
const earned = (document: AccountingDocument) => (document.documentType === 'invoice' ? total(document) : 0);
const spentOn = (document: AccountingDocument) => (document.documentType === 'expense' ? total(document) : 0);
/**
 * Invoices of 500,000 and expenses of 120,000 give 380,000; with the amounts the other way round
 * the result is negative.
 */
const netOf = (documents: AccountingDocument[]) => sumBy(documents, earned) - sumBy(documents, spentOn);

/** Compares the sales with the expense entries. It is no profit, and says so. */
export function dailyProfitReport(documents: AccountingDocument[], period: Period): Report {
  // A draft invoice is left out while a draft expense counts, since only the invoices go through
  // `tradeIn`. Both lists are cut to the period before they are joined, so a day with only one
  // kind still gets a row.
  const counted = [...tradeIn(documents, ['invoice'], period), ...withoutLaidOut(expensesIn(documents, period))];
  if (counted.length === 0)
    return { empty: lang('No activity in this period.', 'Hakuna shughuli katika kipindi hiki.') };

  // Kept as a cell, because its tone is used again for the figure at the top.
  const net = resultCell(netOf(counted));
  const [revenue, expenses] = [lang('Sales', 'Mauzo'), lang('Expenses', 'Matumizi')];
  const difference = lang('Sales less expenses', 'Mauzo toa matumizi');
  // Days are keyed by the first ten characters of the date, so 2025-03-04T09:30 and 2025-03-04
  // share a row. Undated documents form a group of their own. The key is formatted only after the
  // grouping, as the order of days depends on its plain form.
  return {
    kpis: [
      { label: revenue, value: sumCell(earned)(counted), tone: 'success' },
      { label: expenses, value: sumCell(spentOn)(counted), tone: 'danger' },
      {
        label: difference,
        value: net,
        tone: net.tone,
        caption: lang(
          'with VAT, without bills, credit notes and the cost of goods',
          'pamoja na VAT, bila bili, hati za krediti na gharama za bidhaa',
        ),
      },
    ],
    ...summaryTable(
      WORDS.date(),
      latestFirst(counted, (document) => document.issueDate?.slice(0, 10) ?? '').map(([day, own]) => [
        formatCalendarDate(day) || '—',
        own,
      ]),
      [
        [revenue, sumCell(earned)],
        [expenses, sumCell(spentOn)],
        [difference, (own) => resultCell(netOf(own))],
      ],
    ),
  };
}

/*
 * Works out the few figures shown for a report category, from data that other modules load.
 * `categoryFigures` picks the source that fits the category and hands it to one of the small
 * builders, or to `vatFigures` for taxes. Sales and VAT are cut to the active timeframe here,
 * while debts are not.
 */
import type { AccountingDocument } from '#contract/accounting/document.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { moneyCell, type ReportKpi } from '#documents/reports/report.ts';
import { computeKPIs } from '#features/financial-data/financial-kpis.ts';
import type { AccountingSnapshot } from '#features/financial-data/snapshot.ts';
import { timeframeBooks } from '../timeframe/timeframe-books.ts';
import { activeRange } from '../timeframe/timeframe.ts';
import { isLate } from './builders/aging-report.ts';
import { countOf, inForce, SALES, totalOf, tradeIn } from './builders/document-sums.ts';
import { vatFigures } from './builders/tax-reports.ts';
import type { CategoryKey } from './catalogue.ts';
import { openDocuments, timeframeSales, timeframeVat } from './report-data.ts';

const figure = (label: string, amount: number): ReportKpi => ({ label, value: moneyCell(amount) });

function ledgerFigures(books: AccountingSnapshot): ReportKpi[] {
  const { revenue, totalExpenses, netProfit, cashBalance } = computeKPIs(books);
  return [
    figure(lang('Revenue', 'Mapato'), revenue),
    figure(lang('Expenses', 'Matumizi'), totalExpenses),
    figure(lang('Net Profit', 'Faida Halisi'), netProfit),
    figure(lang('Cash & Bank', 'Fedha na Benki'), cashBalance),
  ];
}

/**
 * The number of accounts is a plain count, so it doesn't go through `figure`, which would make it
 * money.
 */
function accountantFigures({ accounts, trialBalance }: AccountingSnapshot): ReportKpi[] {
  return [
    { label: lang('Accounts', 'Akaunti'), value: accounts.length },
    figure(lang('Debit Balances', 'Salio la Debiti'), trialBalance.totalDebit),
    figure(lang('Credit Balances', 'Salio la Krediti'), trialBalance.totalCredit),
  ];
}

function salesFigures(documents: AccountingDocument[]): ReportKpi[] {
  // Invoices alone are counted and averaged, while the sales figure takes in all the types in
  // `SALES`.
  const invoices = tradeIn(documents, ['invoice'], activeRange.value);
  // The average rests on `totalAmount` and the first figure on `subtotalAmount`, so dividing the
  // first by the count need not give the average. Three invoices of 900 in all give 300. Without
  // invoices the divisor is 1, which avoids dividing by zero.
  return [
    figure(
      lang('Sales before tax', 'Mauzo kabla ya kodi'),
      totalOf(tradeIn(documents, SALES, activeRange.value), 'subtotalAmount'),
    ),
    { label: lang('Invoices', 'Ankara'), value: countOf(invoices) },
    figure(lang('Average invoice', 'Wastani wa ankara'), totalOf(invoices, 'totalAmount') / (countOf(invoices) || 1)),
  ];
}

/** What is owed is owed whenever it was raised, so these look past the timeframe. */
function debtFigures(owing: AccountingDocument[]): ReportKpi[] {
  // A part of what is outstanding, not an amount on top of it.
  const overdue = owing.filter(isLate);
  return [
    figure(lang('Outstanding', 'Deni'), totalOf(owing, 'outstandingAmount')),
    figure(lang('Overdue', 'Limechelewa'), totalOf(overdue, 'outstandingAmount')),
    {
      label: lang('Unpaid documents', 'Hati zisizolipwa'),
      value: sumBy(owing, (document) => Number(document.outstandingAmount > 0)),
    },
  ];
}

/** The strip above a category's reports. It is an extra: until its data is there, and when that fails, there is none. */
export function categoryFigures(category: CategoryKey | 'overview'): ReportKpi[] | undefined {
  if (category === 'overview' || category === 'business' || category === 'accountant') {
    const books = timeframeBooks.value.data;
    // While the books are missing this returns `undefined`, which means no strip.
    return books && (category === 'accountant' ? accountantFigures(books) : ledgerFigures(books));
  }
  if (category === 'receivables' || category === 'payables') {
    const isSales = category === 'receivables';
    const open = openDocuments[isSales ? 'sales' : 'purchases'].data;
    // Open documents of other types in the same list are left out of the debt. No period is
    // passed.
    return open && debtFigures(inForce(open, isSales ? ['invoice'] : ['bill', 'expense']));
  }
  if (category === 'sales') {
    const sales = timeframeSales.value.data;
    return sales && salesFigures(sales);
  }
  // Just `taxes` is left by now. A new category needs its own branch above, or it would show VAT
  // figures.
  const books = timeframeVat.value.data;
  // The range is passed on because `vatFigures` picks the documents of the period itself.
  return books && vatFigures(books, activeRange.value);
}

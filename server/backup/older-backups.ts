/*
 * Lets a backup made under earlier table names and record shapes be restored today. One function
 * derives the name that a table used to have in backups; the other rewrites a row for the few
 * tables whose records have changed and returns other rows as they are.
 */
import { isWalkIn, WALK_IN } from '#contract/accounting/walk-in.ts';
import { inBoth } from '#contract/both-languages.ts';
import { withRecoveries } from '#server/microfinance/loans/loan-book.ts';
import { withWholeNames } from '#server/platform/store/whole-names.ts';
import type { Row } from './company-tables.ts';

const FORMER_PREFIXES = {
  accounting_: /^(customers|vendors|ledger|journal)/,
  inventory_: /^(stock|wholesale)/,
  tenant_: /^(companies|branches|warehouses|counters|files)/,
};

/** What backups called a table before every name began with its module: `hr_goals` for today's `hr_payroll_goals`. */
export function formerBackupName(storedName: string): string {
  // The first matching pattern gives the prefix, so stock-movements becomes
  // inventory_stock_movements. A name that matches none gets no prefix.
  const [prefix = ''] = Object.entries(FORMER_PREFIXES).find(([, pattern]) => pattern.test(storedName)) ?? [];
  return prefix + storedName.replaceAll(/\W/g, '_').toLowerCase();
}

function withOwnerId({ cells }: Row): Row {
  if (typeof cells.data !== 'string') return { cells };
  // The old invoiceId becomes ownerId. In a row that already has an ownerId, the spread comes
  // later and keeps it.
  const { invoiceId, ...attachment } = JSON.parse(cells.data);
  return { cells: { ...cells, data: JSON.stringify({ ownerId: invoiceId, ...attachment }) } };
}

function rewritten({ cells }: Row, rewrite: (data: string) => string): Row {
  return { cells: typeof cells.data === 'string' ? { ...cells, data: rewrite(cells.data) } : cells };
}

function withWalkIn({ cells }: Row): Row {
  // A cheap look at the text first, so only documents that mention a walk-in customer are parsed.
  if (typeof cells.data !== 'string' || !/walk-in customer|mteja wa kawaida/i.test(cells.data)) return { cells };
  const document = JSON.parse(cells.data);
  const customerName = isWalkIn(document) ? inBoth(WALK_IN) : document.customerName;
  return { cells: { ...cells, data: JSON.stringify({ ...document, customerName }) } };
}

/** A row as it is stored today, however old its backup. */
export function inPresentShape(table: string, row: Row): Row {
  if (table === 'accounting_documents') return withWalkIn(rewritten(row, withWholeNames));
  if (table === 'procurement_orders') return rewritten(row, withWholeNames);
  if (table === 'microfinance_mf_loans') return rewritten(row, withRecoveries);
  return table === 'accounting_attachments' ? withOwnerId(row) : row;
}

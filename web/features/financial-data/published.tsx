/*
 * Gathers the accounting functions and statement tables into one object for callers outside the
 * module's own code. The loaders supply a snapshot, and the table builders and the CSV export take
 * statements from it. Both go through `statementOf`, so table and file show the same rows.
 */
import { filterByRange, isTradeReceivableLine } from '#contract/ledger/account-bands.ts';
import { getExpenseBreakdown, getRevenueBreakdown } from './breakdowns.ts';
import { invalidateCache } from './cached-since.ts';
import { fmtCurrency, fmtNum } from './figure-formats.ts';
import { computeKPIDeltas, computeKPIs } from './financial-kpis.ts';
import { getData, loadData, loadDataForRange } from './snapshot.ts';
import { exportCSV, statementOf, type StatementKind, type Statements } from './statement-export.ts';
import { StatementTable, TrialBalanceTable } from './statement-tables.tsx';

/**
 * Fixes the kind first and takes the statements later. A missing statement is passed on as null or
 * undefined, so nothing is drawn.
 */
const tableOf = (kind: StatementKind) => (statements: Statements) => {
  const statement = statementOf(kind, statements);
  return statement && <StatementTable statement={statement} />;
};

/** For the shells and the console. Our own code imports its members. */
export const VexlaAccounting = {
  loadData,
  loadDataForRange,
  getData,
  invalidateCache,
  computeKPIs,
  computeKPIDeltas,
  buildPLTable: tableOf('pnl'),
  buildBSTable: tableOf('bs'),
  buildTBTable: ({ trialBalance }: Statements) => trialBalance && <TrialBalanceTable trialBalance={trialBalance} />,
  exportCSV,
  fmtNum,
  fmtCurrency,
  filterByRange,
  isTradeReceivableLine,
  getExpenseBreakdown,
  getRevenueBreakdown,
};

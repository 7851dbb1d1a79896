/*
 * Turns the statements of a snapshot into rows in the user's language and saves them as CSV.
 * `statementOf` picks and words the statement, and `exportCSV` names the file and writes it.
 */
import { today } from '#contract/calendar-day.ts';
import {
  balanceSheetStatement,
  profitAndLossStatement,
  statementCells,
  trialBalanceStatement,
} from '#contract/ledger/statement-rows.ts';
import { saveCsv } from '#core/files/csv.ts';
import { lang } from '#core/language.ts';
import { stemOnPaper } from '../branch-select.tsx';
import type { AccountingSnapshot } from './snapshot.ts';
import { branchOfPage } from './statement-requests.ts';

export type StatementKind = 'pnl' | 'bs' | 'tb';

export type Statements = Partial<Pick<AccountingSnapshot, 'profitLoss' | 'balanceSheet' | 'trialBalance'>>;

const FILE_NAMES = { pnl: 'profit-and-loss', bs: 'balance-sheet', tb: 'trial-balance' };

/**
 * Returns the empty value itself when the statement is missing, so callers must check before use.
 * Any kind other than the first two falls through to the trial balance.
 */
export function statementOf(kind: StatementKind, { profitLoss, balanceSheet, trialBalance }: Statements) {
  if (kind === 'pnl') return profitLoss && profitAndLossStatement(profitLoss, lang);
  if (kind === 'bs') return balanceSheet && balanceSheetStatement(balanceSheet, lang);
  return trialBalance && trialBalanceStatement(trialBalance, lang);
}

/** False when no file was saved: the statement is missing, or the user backed out of the save dialog. */
export async function exportCSV(kind: StatementKind, statements: Statements = {}, lastDay = today()): Promise<boolean> {
  const statement = statementOf(kind, statements);
  if (!statement) return false;
  // The name carries the page's branch and the last day, ending for example in `-2024-12-31.csv`.
  // The day defaults to today, so a caller exporting an earlier period must pass its own.
  const outcome = await saveCsv(
    `${stemOnPaper(FILE_NAMES[kind], branchOfPage())}-${lastDay}.csv`,
    statementCells(statement),
  );
  return !outcome.canceled;
}

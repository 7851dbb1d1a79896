/*
 * Saves the statements on show as CSV files. It first loads every requested statement through the
 * same resources that the panels draw from, and only then writes the files one after another. The
 * boolean result tells the caller whether all of them were saved.
 */
import { lang } from '#core/language.ts';
import { failureText, mapResult, type Result } from '#core/requests/request.ts';
import { pause } from '#core/time/pause.ts';
import { exportCSV, type StatementKind, type Statements } from '#features/financial-data/statement-export.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { periodOf, statements } from './chosen-statements.ts';

/** A browser drops downloads that start together. */
const BETWEEN_FILES_MS = 500;

/**
 * Export kinds and panels have different names for the income statement. Cash flow has no export
 * kind.
 */
const PANELS = { pnl: 'pl', bs: 'bs', tb: 'tb' } as const;

const SHOWN: Record<StatementKind, () => Promise<Result<Statements>>> = {
  pnl: async () => mapResult(await statements.value.profitLoss.load(), (profitLoss) => ({ profitLoss })),
  bs: async () => mapResult(await statements.value.balanceSheet.load(), (balanceSheet) => ({ balanceSheet })),
  tb: async () => mapResult(await statements.value.trialBalance.load(), (trialBalance) => ({ trialBalance })),
};

/** Saves what the panels show, each for its own period. When one of them cannot be read, none is saved. */
export async function exportStatements(...kinds: StatementKind[]): Promise<boolean> {
  // Each callback takes its last day and starts its load before the first await, so both belong to
  // the same choice even if the user picks another period meanwhile.
  const files = await Promise.all(
    kinds.map(async (kind) => ({ kind, lastDay: periodOf(PANELS[kind]).end, result: await SHOWN[kind]() })),
  );
  const failure = files.map(({ result }) => result).find((result) => !result.ok);
  if (failure) {
    toast(lang('Export failed: ', 'Uhamishaji umeshindikana: ') + failureText(failure), 'error');
    return false;
  }
  // Three files mean two pauses, one second in all. If a save fails, the loop stops there, and
  // files already saved stay saved.
  for (const [place, { kind, lastDay, result }] of files.entries()) {
    if (place > 0) await pause(BETWEEN_FILES_MS);
    if (!result.ok || !(await exportCSV(kind, result.data, lastDay))) return false;
  }
  return true;
}

/**
 * A failed read has already shown its own message, so only full success is announced here.
 */
export async function cpaExportAll(): Promise<void> {
  if (await exportStatements('pnl', 'bs', 'tb'))
    toast(lang('All statements exported as CSV', 'Taarifa zote zimehamishwa kama CSV'));
}

/*
 * Turns a backup's manifest into a sorted list of tables and restores them, singly or in bulk. A
 * run belongs to one timestamp and holds two signals that the screen can watch. Both kinds of
 * restore ask for confirmation first and then go through the same sending step, which marks the
 * tables as running, makes the request and replaces the marks with results. A single restore
 * answers with a toast, while a bulk one also leaves a report.
 */
import { signal } from '@preact/signals';
import type { ManifestTable, RestoreCounts, RestoreReply, TableResult } from '#contract/backup/drive-backup.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, type Result } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { restoreFromBackup } from './drive-requests.ts';
import type { TableName } from './table-names.ts';

export interface RestoreTable extends TableName {
  name: string;
  rowCount: number;
}

export type TableOutcome = 'running' | { refused: string } | TableResult;

/**
 * The same word goes out as `dedupe` and into both confirmation questions, so people agree to the
 * mode that is really sent.
 */
const MODE = 'skip';

/** A module's tables stand together. */
export function restoreTablesOf(
  manifest: readonly ManifestTable[],
  describeTable: (name: string) => TableName,
): RestoreTable[] {
  // A row count that is missing or not a number becomes 0. The order follows the translated module
  // and then the translated label, so it differs by language.
  return manifest
    .map(({ name, rowCount }) => ({ name, rowCount: Number(rowCount) || 0, ...describeTable(name) }))
    .toSorted((first, second) => first.module.localeCompare(second.module) || first.label.localeCompare(second.label));
}

/**
 * Missing counts read as 0, and failures are told only when there are some: `{ written: 3 }` gives
 * "3 written, 0 skipped", and one failure adds ", 1 failed".
 */
export function countsText({ written = 0, skipped = 0, failed = 0 }: Partial<RestoreCounts>): string {
  const counts = lang(`${written} written, ${skipped} skipped`, `${written} zimeandikwa, ${skipped} zimerukwa`);
  return failed ? counts + lang(`, ${failed} failed`, `, ${failed} zimeshindwa`) : counts;
}

/**
 * Shared by the text on a table's row and the one in the bulk report, so both look for the reason
 * in the same order.
 */
const DETAIL_FIRST = ['detail', 'message', 'error'];

/** The restoring of one backup: what became of each table, and the report of the last bulk restore. */
export function createRestoreRun(timestamp: string) {
  const outcomes = signal<Record<string, TableOutcome | undefined>>({});
  const report = signal<{ failed: boolean; title?: string; text: string }>();

  function mark(names: string[], outcomeOf: (name: string) => TableOutcome | undefined) {
    // A new object is assigned because the signal tells its readers only of a new value. Tables
    // outside `names` keep their outcomes, and an undefined outcome wipes an earlier one.
    outcomes.value = { ...outcomes.value, ...Object.fromEntries(names.map((name) => [name, outcomeOf(name)])) };
  }

  async function send(tables: string[]): Promise<Result<RestoreReply>> {
    mark(tables, () => 'running');
    const result = await restoreFromBackup({ timestamp, tables, dedupe: MODE });
    // A table that the reply does not mention gets undefined, which takes away its running mark.
    if (result.ok) mark(tables, (name) => result.data.results?.find((entry) => entry.table === name));
    else
      mark(tables, () => ({
        refused: failureText(result, {
          order: DETAIL_FIRST,
          fallback: lang('restore failed', 'imeshindwa kurejesha'),
        }),
      }));
    // Told only when rows were written; a run that skipped everything has changed no data.
    if (result.ok && result.data.totals?.written) dispatchEvent(new CustomEvent('vexla:data-changed', { detail: {} }));
    return result;
  }

  async function restoreOne({ name, label, rowCount }: RestoreTable) {
    const question = lang(
      `Restore ${label} (${counted(rowCount, 'row')}) using "${MODE}" mode?`,
      `Rejesha ${label} (rekodi ${rowCount}) kwa njia ya "${MODE}"?`,
    );
    // Nothing is marked before the answer, so a refusal here leaves earlier outcomes as they were.
    if (!(await vxConfirm(question))) return;
    const result = await send([name]);
    if (result.ok) {
      const counts: Partial<RestoreCounts> = result.data.results?.[0] ?? {};
      toast(`${label}: ${countsText(counts)}`, counts.failed ? 'error' : 'success');
    } else if (isNetworkFailure(result)) {
      // Other failures get no toast, because `send` has already put their reason on the table's
      // row.
      toast(lang(`Network error restoring ${label}`, `Hitilafu ya mtandao wakati wa kurejesha ${label}`), 'error');
    }
  }

  function reportTotals(totals: Partial<RestoreCounts>) {
    const { written = 0, skipped = 0, failed = 0 } = totals;
    // One failed row is enough for the danger look, though the title stays the same.
    report.value = {
      failed: failed > 0,
      title: lang('Restore complete.', 'Urejeshaji umekamilika.'),
      text: lang(
        `${counted(written, 'row')} written · ${skipped} already existed · ${failed} failed.`,
        `Rekodi ${written} zimeandikwa · ${skipped} zilikuwepo · ${failed} zimeshindwa.`,
      ),
    };
    toast(lang('Restore complete: ', 'Urejeshaji umekamilika: ') + countsText(totals), failed ? 'error' : 'success');
  }

  async function restoreMany(names: string[], what = lang(`${names.length} table(s)`, `majedwali ${names.length}`)) {
    if (names.length === 0) return toast(lang('Pick at least one table.', 'Chagua angalau jedwali moja.'), 'error');
    const question = lang(
      `Restore ${what} from backup ${timestamp} using "${MODE}" mode?\n\nThis writes rows into your live data.`,
      `Rejesha ${what} kutoka nakala ${timestamp} kwa njia ya "${MODE}"?\n\nHii itaandika rekodi kwenye data yako halisi.`,
    );
    if (!(await vxConfirm(question))) return;
    // Cleared only after the yes, so a cancelled question keeps the last report on screen.
    report.value = undefined;
    const result = await send(names);
    if (result.ok) {
      reportTotals(result.data.totals ?? {});
    } else if (isNetworkFailure(result)) {
      // `send` has just marked each table as refused. The network failed for the request as a
      // whole, so those marks are taken off and one toast tells it.
      mark(names, () => undefined);
      toast(lang('Network error during restore.', 'Hitilafu ya mtandao wakati wa kurejesha.'), 'error');
    } else {
      const reason = failureText(result, { order: DETAIL_FIRST, fallback: lang('unknown', 'haijulikani') });
      report.value = { failed: true, text: lang('Restore failed: ', 'Imeshindwa kurejesha: ') + reason };
    }
  }

  return { outcomes, report, restoreOne, restoreMany };
}

import type { JournalEntry } from '#contract/ledger/journal-entry.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';

/** What the books must not tell some members: see the module that raises the walls. */
interface Walls {
  /** The ids of records whose document may not be told. */
  closedRecords: (context: TenantContext) => Set<string>;
  /** The same for the journal, by the record that was posted. */
  sourcesBehindWalls: (context: MemberContext) => Set<string>;
  /** The journal as this member may read it. */
  journalBehindWalls: (entries: JournalEntry[], closed: Set<string>) => JournalEntry[];
}

let raised: Walls | undefined;

export function raiseWalls(walls: Walls): void {
  raised = walls;
}

/** Nothing is read before they stand. */
function walls(): Walls {
  if (!raised) throw new Error('No module has raised the walls of the books.');
  return raised;
}

export const closedRecords: Walls['closedRecords'] = (context) => walls().closedRecords(context);
export const sourcesBehindWalls: Walls['sourcesBehindWalls'] = (context) => walls().sourcesBehindWalls(context);
export const journalBehindWalls: Walls['journalBehindWalls'] = (entries, closed) =>
  walls().journalBehindWalls(entries, closed);

import type { ImportResult } from '#contract/accounting/book-import.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { fewAtATime } from '#server/platform/few-at-a-time.ts';
import { Refusal } from '#server/platform/refuse.ts';
import type { LongAnswer } from '#server/platform/route.ts';

type Tally = Required<Omit<ImportResult, 'created' | 'failed'>> & { created: string[] };

function nameOf(record: unknown, index: number): string {
  const fields = new Map(Object.entries(record ?? {}));
  return String(
    fields.get('sourceReference') || fields.get('displayName') || fields.get('partyName') || `#${index + 1}`,
  );
}

/** A record that is refused leaves nothing behind, and the rest go on. `finish` comes after the last one. */
export function importEach(
  { db }: TenantContext,
  records: unknown[],
  finish: () => void,
  importOne: (record: unknown, tally: Tally) => void,
): ImportResult | LongAnswer<ImportResult> {
  const importFew = (few: unknown[], start: number) => {
    const tally: Tally = { created: [], matched: [], enriched: [], partiesCreated: [], errors: [] };
    for (const [index, record] of few.entries()) {
      try {
        db.transaction(() => importOne(record, tally));
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        tally.errors.push({ record: nameOf(record, start + index), message: error.message });
      }
    }
    return tally;
  };
  return fewAtATime(records, importFew, finish);
}

import type { TenantContext } from '#server/platform/context.ts';
import type { Changes, Collection, Stored } from '#server/platform/store/collection.ts';

export interface RestoreRule {
  /** Takes a record out of the trash as its own module does, with all that depends on it. */
  revive?: (context: TenantContext, id: string) => void;
  /** Made before the first row, it says which rows still fit the records of today. */
  sifter?: (context: TenantContext) => (record: Record<string, unknown>) => boolean;
  /** Follows a record that had to be written. */
  afterwards?: (context: TenantContext, id: string) => void;
}

const rules = new Map<string, RestoreRule>();

/** For a collection whose records do not stand alone, such as a document with its postings. */
export function restoreBy(collection: string, rule: RestoreRule): void {
  rules.set(collection, rule);
}

/**
 * For records that act by themselves. One that is brought back would send, bill or publish once more what was finished
 * since the backup, so it waits for a person. `atRest` answers what that changes, if anything.
 */
export function restoreAtRest<Row extends object, Id extends string>(
  { name, find, update }: Collection<Row, Id>,
  atRest: (record: Stored<Row>) => Changes<Row> | false,
): void {
  restoreBy(name, {
    afterwards(context, id) {
      const record = find(context, id);
      const changes = record && atRest(record);
      if (changes) update(context, id, changes);
    },
  });
}

export const restoreRuleOf = (collection: string): RestoreRule => rules.get(collection) ?? {};

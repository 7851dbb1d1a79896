import type { TenantContext } from '#server/platform/context.ts';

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

export const restoreRuleOf = (collection: string): RestoreRule => rules.get(collection) ?? {};

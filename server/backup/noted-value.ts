import type { TenantContext } from '#server/platform/context.ts';
import { type CompanyValue, defineCompanyValue } from '#server/platform/store/company-value.ts';

interface NotedValue<Value> extends CompanyValue<Value> {
  /** As `merge`, but what a full disk refuses is known all the same, and stored once there is room. */
  note(context: TenantContext, changes: Partial<Value>): void;
  storeNotes(context: TenantContext): void;
}

/** A company's value that also tells what became of its backups. */
export function defineNotedValue<Value extends object>(name: string, defaults: Value): NotedValue<Value> {
  const stored = defineCompanyValue<Value>(name, defaults, { inBackups: false });
  /** Not stored yet, by company. */
  const notes = new Map<string, Partial<Value>>();

  function merge(context: TenantContext, changes: Partial<Value>): Value {
    const value = stored.merge(context, { ...notes.get(context.tenantId), ...changes });
    context.db.afterCommit(() => notes.delete(context.tenantId));
    return value;
  }

  return {
    merge,
    read: (context) => ({ ...stored.read(context), ...notes.get(context.tenantId) }),
    note(context, changes) {
      notes.set(context.tenantId, { ...notes.get(context.tenantId), ...changes });
      merge(context, {});
    },
    storeNotes(context) {
      if (notes.has(context.tenantId)) merge(context, {});
    },
  };
}

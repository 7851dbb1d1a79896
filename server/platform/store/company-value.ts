/*
 * Keeps one object per company as a single record in a collection of its own, whose id is the
 * collection's name. Reading never writes: until the first `merge`, a company simply gets the
 * defaults.
 */
import type { DataOwner } from '#contract/company/module-keys.ts';
import type { TableName } from '#contract/record-names.ts';
import type { TenantContext } from '../context.ts';
import { defineCollection } from './collection.ts';

export interface CompanyValue<Value> {
  read(context: TenantContext): Value;
  /** Merges top-level fields and answers the whole. */
  merge(context: TenantContext, changes: Partial<Value>): Value;
}

/** One object for each company, such as a module's settings. */
export function defineCompanyValue<Value extends object>(
  name: string,
  defaults: Value,
  options: { module?: DataOwner; inBackups: false },
): CompanyValue<Value>;
export function defineCompanyValue<Value extends object>(
  name: TableName,
  defaults: Value,
  options?: { module?: DataOwner },
): CompanyValue<Value>;
export function defineCompanyValue<Value extends object>(
  name: string,
  defaults: Value,
  { module = 'tenant', inBackups = true }: { module?: DataOwner; inBackups?: boolean } = {},
): CompanyValue<Value> {
  const values = defineCollection<{ id: string; value: Value }, 'id'>({
    name,
    module,
    noun: 'setting',
    idField: 'id',
    inBackups,
  });
  // The clone keeps callers from altering the shared defaults. Stored fields replace default ones
  // whole, nested objects included.
  const read = (context: TenantContext) => ({ ...structuredClone(defaults), ...values.find(context, name)?.value });

  return {
    read,
    merge(context, changes) {
      // The whole is stored, defaults too: with defaults a 1 and b 2, merging b 3 stores both, and
      // a later default for a no longer reaches this company.
      const value = { ...read(context), ...changes };
      if (values.find(context, name)) values.update(context, name, { value });
      else values.insert(context, { id: name, value });
      return value;
    },
  };
}

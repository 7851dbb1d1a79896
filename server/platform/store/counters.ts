import type { TenantContext } from '../context.ts';
import { defineTables } from './database.ts';

defineTables(`CREATE TABLE IF NOT EXISTS counters (
  tenant_id TEXT NOT NULL, name TEXT NOT NULL, value INTEGER NOT NULL, PRIMARY KEY (tenant_id, name)
)`);

/** Counts from 1 for each company. A refused request gives its number back, so there are no gaps. */
export function nextCount({ db, tenantId }: TenantContext, name: string): number {
  const row = db.first<{ value: number }>(
    `INSERT INTO counters VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET value = value + 1 RETURNING value`,
    tenantId,
    name,
  );
  return row?.value ?? 1;
}

/** `nextNumber(context, 'PO-')` gives PO-0001, then PO-0002. */
export function nextNumber(context: TenantContext, prefix: string, digits = 4): string {
  return prefix + String(nextCount(context, prefix)).padStart(digits, '0');
}

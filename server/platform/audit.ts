import { members } from './company/members.ts';
import type { TenantContext } from './context.ts';
import { announce } from './live-events.ts';
import { defineCollection } from './store/collection.ts';

interface AuditEntry {
  /** The kind of record, such as `invoice`. */
  entityType: string;
  /** Where one type holds several kinds, such as a `bill` among the invoices. */
  kind?: string;
  entityId: string;
  /** `created`, `updated`, `deleted`, `restored`, or a word of the module's own. */
  action: string;
  /** The record's name or number, which ends the sentence in the activity feed. */
  summary?: string;
  changedFields?: string[];
}

export interface AuditRecord extends AuditEntry {
  auditId: string;
  actorName: string;
}

export const auditRecords = defineCollection<AuditRecord, 'auditId'>({
  name: 'audit',
  module: 'audit',
  noun: 'audit record',
  idField: 'auditId',
  indexes: ['entityId'],
});

/** Notes who did what to a record, and announces it under the topic of its kind. */
export function recordAudit(context: TenantContext, entry: AuditEntry): void {
  const actorName = members.find(context, context.userId)?.fullName ?? 'System';
  auditRecords.insert(context, { ...entry, actorName });
  announce(context, entry.entityType, entry.action, { id: entry.entityId });
}

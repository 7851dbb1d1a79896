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

const NAMING_FIELD = /^(name|title|(full|display|group|store)Name|(orderRequest|reference|claim|room)Number|matterNo)$/;
/** Whom or what a record without a name of its own is about. */
const SUBJECT_FIELD = /^((first|employee|person|candidate|client|customer)Name|subject|code|fieldLabel)$/;

/** What people call a record: its first field that is a name, a title or its own number. */
function nameOf(record: object): string | undefined {
  const texts = Object.entries(record).filter(([, value]) => typeof value === 'string' && value);
  const named = [NAMING_FIELD, SUBJECT_FIELD].flatMap((pattern) => texts.find(([field]) => pattern.test(field)) ?? []);
  return named[1] && String(named[1]);
}

/** `recordAudit` for a stored record, under what people call it. Answers the record. */
export function auditChange<Row extends object>(
  context: TenantContext,
  { noun, idField }: { noun: string; idField: string },
  action: string,
  record: Row,
  changedFields?: string[],
): Row {
  recordAudit(context, {
    entityType: noun.replaceAll(' ', '_'),
    entityId: String(Reflect.get(record, idField)),
    action,
    summary: nameOf(record),
    ...(changedFields && { changedFields }),
  });
  return record;
}

import { trimmedTrail } from '#contract/farming/manage/permitted-copy.ts';
import type { AuditEvent } from '#contract/farming/oversight.ts';
import { actingUserId, memberName } from '#core/session/session-store.ts';
import { randomUuid } from '#core/uuid.ts';
import { changeFarm, farmBlob } from '../store/farm-store.ts';
import { actorRole } from './rights.ts';

export const timedId = (prefix: string) => `${prefix}-${Date.now()}-${randomUuid().slice(0, 6)}`;

interface Change {
  /** For an event that two devices may record. */
  id?: string;
  before?: object | null | undefined;
  after?: object | null | undefined;
  note?: string | undefined;
}

/** Two more copies of an activity's photos at each change would soon fill the device's storage. */
function withoutPhotos(record: object | null): object | null {
  return record && 'images' in record ? { ...record, images: undefined } : record;
}

/** Records are never changed in place, so an event keeps them as they were. Its texts stay in English. */
export function recordAudit(entityType: string, entityId: string, action: string, change: Change = {}): AuditEvent {
  const { id = timedId('audit'), before = null, after = null, note = '' } = change;
  const event: AuditEvent = {
    id,
    entityType,
    entityId,
    action,
    actorUserId: actingUserId() || 'system',
    actorName: memberName(),
    actorRole: actorRole(),
    before: withoutPhotos(before),
    after: withoutPhotos(after),
    note,
    createdAt: new Date().toISOString(),
  };
  changeFarm(({ auditEvents }) => ({ auditEvents: trimmedTrail([...auditEvents, event]) }));
  return event;
}

/** For what is known only once the server has answered. */
export function noteAudit({ id }: AuditEvent, note: string): void {
  changeFarm(({ auditEvents }) => ({
    auditEvents: auditEvents.map((event) => (event.id === id ? { ...event, note } : event)),
  }));
}

/** Newest first. Without a type or an id, those of every type or record. */
export function auditRows(entityType?: string, entityId?: string): AuditEvent[] {
  const timeOf = (event: Partial<AuditEvent>) => event.createdAt ?? '';
  return farmBlob()
    .auditEvents.filter(
      (event) => (!entityType || event.entityType === entityType) && (!entityId || event.entityId === entityId),
    )
    .toReversed()
    .toSorted((one, other) => Number(timeOf(one) < timeOf(other)) - Number(timeOf(one) > timeOf(other)));
}

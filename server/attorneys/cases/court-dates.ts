import type { Compliance, Filing, Hearing } from '#contract/attorneys/case-records.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { proceedingTypes } from '../firm-terms-area.ts';
import type { RemindedDate } from './reminders.ts';

export function hearingName(context: TenantContext, { kind, venue }: Hearing): string {
  const label = proceedingTypes.find(context, kind)?.label ?? 'Hearing';
  return venue ? `${label} at ${venue}` : label;
}

export function hearingDate(context: TenantContext, hearing: Hearing): RemindedDate {
  const { hearingId, matterId, status, scheduledAt } = hearing;
  const at = status === 'scheduled' ? scheduledAt : undefined;
  return { kind: 'hearing_reminder', entityId: hearingId, matterId, at, what: hearingName(context, hearing) };
}

export function filingDate({ filingId, matterId, title, dueAt, filedAt }: Filing): RemindedDate {
  const at = filedAt ? undefined : dueAt;
  return { kind: 'filing_deadline_reminder', entityId: filingId, matterId, at, what: `Filing deadline for ${title}` };
}

export function complianceDate(profile: Compliance & { complianceId: string; matterId: string }): RemindedDate {
  const { complianceId, matterId, renewalAt, engagementSubtype } = profile;
  return {
    kind: 'compliance_reminder',
    entityId: complianceId,
    matterId,
    at: renewalAt,
    what: `${engagementSubtype || 'Renewal'} is due`,
  };
}

/*
 * Turns the dates of a case, its hearings, filing deadlines and renewals, into one shape from
 * which reminders are planned. In that shape an undefined `at` means that there is nothing to
 * remind of, as for a hearing that is no longer scheduled or a paper already filed; the entry is
 * still returned, so that callers learn of it. The firm's list of proceedings is made here too,
 * and leaves out what lies ahead for closed cases.
 */
import type { Compliance, Filing, Hearing, ListedHearing } from '#contract/attorneys/case-records.ts';
import { PROCEEDING_WORDS } from '#contract/attorneys/matter.ts';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import type { Words } from '#contract/wording.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { inSight, withCaseNames } from '../case-access.ts';
import { hearings, matters } from '../firm-records.ts';
import { matterStatuses, proceedingTypes } from '../firm-terms-area.ts';
import { compliances, filings } from './case-file-records.ts';
import type { RemindedDate } from './reminders.ts';

/**
 * Names a proceeding from its kind: first the standard words, then the firm's own proceeding
 * types, and last the plain word for a hearing, so that an unknown kind still gets a name.
 */
export function hearingName(context: TenantContext, { kind, venue }: Hearing): string {
  // A missing kind counts as a hearing. The Map holds only the listed words, so a kind such as
  // 'constructor' finds nothing, where indexing the object would reach an inherited member.
  const standard = new Map<string, Words>(Object.entries(PROCEEDING_WORDS)).get(kind ?? 'hearing');
  const label = standard
    ? inBoth(standard)
    : (proceedingTypes.find(context, kind)?.label ?? inBoth(['Hearing', 'Kikao']));
  return venue ? inBoth([`${label} at ${venue}`, `${label}, ${venue}`]) : label;
}

export function hearingDate(context: TenantContext, hearing: Hearing): RemindedDate {
  const { hearingId, matterId, status, scheduledAt } = hearing;
  // Once a hearing has any other status its date no longer counts, although `scheduledAt` stays
  // stored.
  const at = status === 'scheduled' ? scheduledAt : undefined;
  return { kind: 'hearing_reminder', entityId: hearingId, matterId, at, what: hearingName(context, hearing) };
}

export function filingDate({ filingId, matterId, title, dueAt, filedAt }: Filing): RemindedDate {
  // Filing the paper ends the deadline, whether it was filed in time or late.
  const at = filedAt ? undefined : dueAt;
  return {
    kind: 'filing_deadline_reminder',
    entityId: filingId,
    matterId,
    at,
    what: inBoth([`Filing deadline for ${title}`, `Mwisho wa kuwasilisha ${title}`]),
  };
}

/**
 * An empty subtype is treated like a missing one. 'Annual return' gives "Annual return is due";
 * without a subtype it is "Renewal is due".
 */
export function complianceDate(profile: Compliance & { complianceId: string; matterId: string }): RemindedDate {
  const { complianceId, matterId, renewalAt, engagementSubtype } = profile;
  return {
    kind: 'compliance_reminder',
    entityId: complianceId,
    matterId,
    at: renewalAt,
    what: inBoth([`${engagementSubtype || 'Renewal'} is due`, `Tarehe ya ${engagementSubtype || 'kuhuisha'}`]),
  };
}

/** Every date of a case of which its client is reminded. */
export function datesOfCase(context: TenantContext, matterId: string): RemindedDate[] {
  return [
    ...hearings.list(context, { matterId }).map((hearing) => hearingDate(context, hearing)),
    ...filings.list(context, { matterId }).map(filingDate),
    ...compliances.list(context, { matterId }).map(complianceDate),
  ];
}

/**
 * Only a status whose term says `closes: true` counts. A case that is not found, or whose status
 * is not among the terms, is taken as not closed, so its hearings stay listed.
 */
export const isOfClosedCase = (context: TenantContext, { matterId }: { matterId: string }) =>
  matterStatuses.find(context, matters.find(context, matterId)?.status)?.closes === true;

/** The proceedings between two instants, earliest first. Nobody goes to court for a case that has been closed. */
export function hearingsBetween(context: TenantContext, from: string, to: string): ListedHearing[] {
  // Taken once, so that all hearings are measured against the same instant. The comparison is
  // between texts, which follows time only while `scheduledAt` has the same ISO form in UTC.
  const moment = now().toISOString();
  // Hearings that are past or not scheduled stay in the list after the case is closed, as a record
  // of what took place.
  const isAhead = ({ status, scheduledAt }: Hearing) => status === 'scheduled' && scheduledAt > moment;
  return hearings
    .list(context, { scheduledAt: { from, to } }, { orderBy: 'scheduledAt' })
    .filter(inSight(context))
    .filter((hearing) => !isAhead(hearing) || !isOfClosedCase(context, hearing))
    .map((hearing) => withCaseNames(context, hearing));
}

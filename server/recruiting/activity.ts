/*
 * Keeps a history in English and Swahili of what happens to jobs and their candidates, and gives
 * other recruiting code the Swahili words for states. Callers add one entry per event, and the
 * activity routes read the entries back for the same job or candidate.
 */
import type { RecruitingActivity } from '#contract/recruiting/requisition.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/** The board's names for its stages, and what a job or an offer can become. */
const SWAHILI_STATES: Partial<Record<string, string>> = {
  applied: 'Ameomba',
  screening: 'Uchujaji',
  interview: 'Usaili',
  offer: 'Ofa',
  hired: 'Ameajiriwa',
  rejected: 'Amekataliwa',
  open: 'wazi',
  'on-hold': 'imesitishwa',
  filled: 'imejazwa',
  cancelled: 'imeghairiwa',
  sent: 'imetumwa',
  accepted: 'imekubaliwa',
  declined: 'imekataliwa',
};

/**
 * A state without a translation comes back unchanged, so 'offer' gives 'Ofa' and an unlisted word
 * stays as it is.
 */
export const stateInSwahili = (state: string) => SWAHILI_STATES[state] ?? state;

type Subject = Pick<RecruitingActivity, 'requisitionId' | 'candidateId'>;

const activity = defineCollection<RecruitingActivity, 'activityId'>({
  name: 'recruiting-activity',
  module: 'hr_payroll',
  noun: 'activity',
  idField: 'activityId',
  indexes: ['requisitionId'],
});

export function noteActivity(
  context: TenantContext,
  subject: Subject,
  type: string,
  [message, messageSw]: [english: string, swahili: string],
): void {
  // Only the two ids are taken from the subject, so callers can pass a whole candidate, job or
  // interview. The actor's name is stored as it is now, and stays undefined when no member is
  // found.
  activity.insert(context, {
    requisitionId: subject.requisitionId,
    candidateId: subject.candidateId,
    type,
    message,
    messageSw,
    actorUserId: context.userId,
    actorName: members.find(context, context.userId)?.fullName,
  });
}

/** What happened to a job, or to one candidate of it, newest first. */
export function activityOf(context: TenantContext, { requisitionId, candidateId }: Subject) {
  return { activity: activity.list(context, { requisitionId, candidateId }).toReversed() };
}

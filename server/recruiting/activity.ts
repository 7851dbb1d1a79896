import type { RecruitingActivity } from '#contract/recruiting/requisition.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

type Subject = Pick<RecruitingActivity, 'requisitionId' | 'candidateId'>;

const activity = defineCollection<RecruitingActivity, 'activityId'>({
  name: 'recruiting-activity',
  module: 'hr_payroll',
  noun: 'activity',
  idField: 'activityId',
  indexes: ['requisitionId'],
});

export function noteActivity(context: TenantContext, subject: Subject, type: string, message: string): void {
  activity.insert(context, {
    requisitionId: subject.requisitionId,
    candidateId: subject.candidateId,
    type,
    message,
    actorUserId: context.userId,
    actorName: members.find(context, context.userId)?.fullName,
  });
}

/** What happened to a job, or to one candidate of it, newest first. */
export function activityOf(context: TenantContext, { requisitionId, candidateId }: Subject) {
  return { activity: activity.list(context, { requisitionId, candidateId }).toReversed() };
}

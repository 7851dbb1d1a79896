/*
 * Handles the field log: activities, dictated entries and hearing reports, with the choice to
 * publish them to the client. Activities and reports follow one order: find the case or hearing
 * through the helpers that keep ethical walls, check that attachments belong to it, then write. An
 * activity on a case is also noted on the case's timeline, and each stored activity is passed on
 * for billing. Publication is a flag on an activity but a time on a report.
 */
import { type FieldLogInput, fieldLogInput, hearingReportInput } from '#contract/attorneys/field-log/field-log.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { now } from '#contract/clock.ts';
import { defineArea } from '#server/platform/area.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { getMatter, requireInSight } from '../case-access.ts';
import { hearingReports, noteOnTimeline } from '../cases/case-file-records.ts';
import { activities, clients, documents, FIRM_AREA, hearings } from '../firm-records.ts';
import { billActivity } from '../money/case-work.ts';
import { dictationInput, fillFromDictation } from './dictation.ts';

/** The client sees what is attached to a published record, so only the case's own papers may be. */
function requireOwnPapers(context: MemberContext, matterId: string | undefined, documentIds: string[] = []): void {
  // An empty list passes. With no case, any attachment is refused, and so is an id that matches no
  // document.
  if (documentIds.some((id) => !matterId || documents.find(context, id)?.matterId !== matterId))
    refuse(400, 'attachment_not_on_case', [
      'A file can be attached only from the case that the entry is for.',
      'Faili huambatishwa kutoka shauri lenye ingizo hilo pekee.',
    ]);
}

function ownTaskTitle(context: MemberContext, taskId: string): string {
  const task = tasks.find(context, taskId);
  // A task that does not exist and one assigned to somebody else get the same refusal, so the
  // answer does not tell them apart.
  if (task?.assignedToUserId !== context.userId)
    refuse(400, 'invalid_task_id', ['Choose a task from the list.', 'Chagua kazi kutoka kwenye orodha.']);
  return task.title;
}

function logActivity(context: MemberContext, { firm, publishToClient, ...entry }: FieldLogInput) {
  // The case decides. A client id sent along with it is not looked up, and the case's own client
  // is stored instead.
  const matter = entry.matterId ? getMatter(context, entry.matterId) : undefined;
  const client = !matter && entry.clientId ? clients.get(context, entry.clientId) : undefined;
  // `firm` matters only when there is neither case nor client, and it is not stored. Firm work is
  // recognizable afterwards by having neither id.
  if (!matter && !client && !firm)
    refuse(400, 'client_required', [
      'Choose a client or a case, or log it as firm work.',
      'Chagua mteja au shauri, au irekodi kama kazi ya kampuni.',
    ]);
  const clientId = (matter ?? client)?.clientId;
  // Reached by a case without a client, and also by firm work marked for publishing, as neither
  // has anyone to show the entry to.
  if (publishToClient && !clientId)
    refuse(409, 'case_has_no_client', ['Link a client to this case first.', 'Unganisha mteja na shauri hili kwanza.']);
  requireOwnPapers(context, matter?.matterId, entry.attachmentFileIds);
  if (matter)
    noteOnTimeline(context, matter.matterId, {
      kind: 'activity',
      title: entry.purpose,
      clientVisible: publishToClient,
    });
  // The named fields follow the spread so that they override what was sent, even with undefined.
  // The task title and author name are stored as text, so the entry keeps them as they were when
  // it was logged. `toISOString` brings the time to UTC.
  const activity = activities.insert(context, {
    ...entry,
    clientId,
    matterId: matter?.matterId,
    occurredAt: new Date(entry.occurredAt).toISOString(),
    taskTitle: entry.taskId && ownTaskTitle(context, entry.taskId),
    authorName: context.member.fullName,
    clientVisible: publishToClient,
  });
  // Billing works from the stored record, so it has to follow the insert.
  billActivity(context, activity);
  return activity;
}

/**
 * Both report routes go through this, so a hearing behind an ethical wall is stopped before a
 * report is written or published.
 */
const namedHearing = (context: MemberContext & { params: { hearingId: string } }) =>
  requireInSight(context, hearings.get(context, context.params.hearingId));

const logging = firmRoles.right('activities.write');
const permission = firmRoles.right('hearings.write');

export const fieldLogArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('POST /attorneys/activities', { body: fieldLogInput, permission: logging }, (context) =>
      logActivity(context, context.body),
    ),
    serve('POST /attorneys/dictation/fill', { body: dictationInput, permission: logging }, (context) =>
      fillFromDictation(context, context.body),
    ),
    serve('POST /attorneys/hearings/:hearingId/reports', { body: hearingReportInput, permission }, (context) => {
      const { hearingId, matterId } = namedHearing(context);
      const { publishToClient, ...report } = context.body;
      requireOwnPapers(context, matterId, report.attachmentFileIds);
      // An absent time means unpublished; the publish route can fill it in later.
      const publishedAt = publishToClient ? now().toISOString() : undefined;
      return hearingReports.insert(context, { ...report, hearingId, matterId, publishedAt });
    }),
    serve('POST /attorneys/hearings/:hearingId/reports/:reportId/publish', { permission }, (context) => {
      // Called for its check alone; the hearing it returns is not needed.
      namedHearing(context);
      // The params hold both ids, so the report must belong to the hearing in the path. Otherwise
      // a report could be reached through a hearing other than the one just checked.
      const report = hearingReports.findBy(context, context.params) ?? refuseAsMissing('hearing report');
      // Publishing again keeps the first publication time.
      return hearingReports.update(context, report.reportId, {
        publishedAt: report.publishedAt ?? now().toISOString(),
      });
    }),
  ],
});

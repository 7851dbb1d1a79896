/*
 * Gathers what a law firm shows to a client and shapes it for the portal. publishedTo collects the
 * records once, and the summary, the case view and the thread list are then built from that one
 * result, so they agree on what is visible. The shared helpers copy named fields instead of whole
 * records, which keeps a field added to a record later from reaching the client unnoticed.
 * Comments hang on thread ids, whose form threadsOf sets and the comment lookups repeat.
 */
import type { Appointment } from '#contract/attorneys/appointment.ts';
import type { Activity } from '#contract/attorneys/case-records.ts';
import type { Matter } from '#contract/attorneys/matter.ts';
import { now } from '#contract/clock.ts';
import type { CaseUpdate, ClientCase, LegalSummary } from '#contract/customer-portal/case-requests.ts';
import { wholePercentOf } from '#contract/numbers.ts';
import { reachedAt } from '#server/accounting/parties/party-books.ts';
import { appointments } from '#server/attorneys/bookings/appointments.ts';
import { threadComments } from '#server/attorneys/cases/activities-area.ts';
import {
  compliances,
  filings,
  hearingReports,
  litigations,
  timeline,
} from '#server/attorneys/cases/case-file-records.ts';
import { reminders } from '#server/attorneys/cases/reminders.ts';
import { engagementReports } from '#server/attorneys/client-reports/report-records.ts';
import { activities, assignments, documents, hearings, matters } from '#server/attorneys/firm-records.ts';
import { docJobs } from '#server/attorneys/shop/shop-records.ts';
import { taskLinks } from '#server/attorneys/tasks/task-records.ts';
import { sandboxAddress } from '#server/payments/checkout-sessions.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { tasks } from '#server/teamwork/tasks.ts';
import { asPortalInvoice, invoicesOf } from './invoices-area.ts';
import type { Person } from './visitors.ts';

/** All that the firm has published to one client, or on the one case of a link. */
export function publishedTo(context: TenantContext, { client, matter }: Person) {
  // A client owns all cases under their client id, while a case link reaches its one matter. With
  // neither, the filter asks for the matter id 'none' instead of dropping the condition, since a
  // filter without it could match every case.
  const owner = client ? { clientId: client.clientId } : { matterId: matter?.matterId ?? 'none' };
  const cases = matters.list(context, owner);
  const shown = { ...owner, clientVisible: true };
  // Hearing reports are found through the case ids, and count as published once they have a
  // publishedAt, not by the clientVisible flag.
  const ofCases = { matterId: { in: cases.map(({ matterId }) => matterId) } };
  return {
    cases,
    documents: documents.list(context, shown, { descending: true }),
    activities: activities.list(context, shown, { orderBy: 'occurredAt', descending: true }),
    hearingReports: hearingReports.list(context, ofCases).filter(({ publishedAt }) => publishedAt),
    reports: client ? engagementReports.list(context, { clientId: client.clientId, clientVisible: true }) : [],
    appointments: appointments
      .list(context, owner, { orderBy: 'startsAt' })
      .filter(({ clientAttends }) => clientAttends !== false),
    tasks: taskLinks.list(context, owner).flatMap(({ taskId, matterId }) => {
      // A link whose task is gone is skipped. The matterId comes from the link and is spread last,
      // so it wins over one on the task.
      const task = tasks.find(context, taskId);
      return task ? { ...task, matterId } : [];
    }),
  };
}

/** The client's own files are stored among the case's papers, but are no news to them. */
export const isFromFirm = ({ createdByUserId }: { createdByUserId?: string | undefined }) => Boolean(createdByUserId);

export type Published = ReturnType<typeof publishedTo>;

/** Each conversation that the client may read and write in, with the case that it belongs to. */
export function threadsOf(published: Published) {
  // A case with matterId m1 becomes the thread matter:m1 and a task t1 becomes task:t1, while an
  // activity uses its bare id. Stored comments carry these ids, so a changed form would cut
  // conversations off from their past. The userId is the task's assignee or the activity's author,
  // and a case thread has none.
  return [
    ...published.cases.map(({ matterId, title }) => ({
      threadId: `matter:${matterId}`,
      matterId,
      title,
      userId: undefined,
    })),
    ...published.tasks.map(({ taskId, matterId, title, assignedToUserId }) => ({
      threadId: `task:${taskId}`,
      matterId,
      title,
      userId: assignedToUserId,
    })),
    ...published.activities.map(({ activityId, matterId, purpose, createdByUserId }) => ({
      threadId: activityId,
      matterId,
      title: purpose,
      userId: createdByUserId,
    })),
  ];
}

/**
 * Despite its name, activityId takes any thread id, including the matter: and task: forms.
 * Comments marked ofFormerClient are left out.
 */
const commentsOn = (context: TenantContext, activityId: string) =>
  threadComments
    .list(context, { activityId })
    .filter(({ ofFormerClient }) => !ofFormerClient)
    .map((comment) => only(comment, 'authorKind', 'authorName', 'body', 'attachments', 'createdAt'));

/**
 * The storedName goes out only as a yes or no in downloadable, and the name itself stays on the
 * server.
 */
function sharedDocument(context: TenantContext, document: Published['documents'][number]) {
  const matter = matters.find(context, document.matterId);
  return {
    ...only(document, 'documentId', 'title', 'category', 'externalUrl'),
    downloadable: Boolean(document.storedName),
    publishedAt: document.updatedAt,
    matterTitle: matter?.title,
    matterNo: matter?.matterNo,
  };
}

/**
 * Attachments are looked up by id, so a file appears here because it is attached to a published
 * activity, whatever its own clientVisible says. Ids that lead to no document are skipped.
 */
function sharedActivity(context: TenantContext, activity: Activity) {
  return {
    ...only(activity, 'activityId', 'purpose', 'kind', 'findings', 'actionsTaken', 'nextSteps', 'occurredAt'),
    ...only(activity, 'location', 'institution', 'authorName', 'taskTitle', 'attachmentFileIds'),
    matterTitle: matters.find(context, activity.matterId)?.title,
    attachments: (activity.attachmentFileIds ?? [])
      .flatMap((id) => documents.find(context, id) ?? [])
      .map((file) => sharedDocument(context, file)),
    comments: commentsOn(context, activity.activityId),
  };
}

/**
 * Staff are shown by full name, and an id without a member or a name is dropped, so the list can
 * be shorter than the assigned ids.
 */
function sharedAppointment(context: TenantContext, appointment: Appointment) {
  return {
    ...only(
      appointment,
      'title',
      'type',
      'startsAt',
      'endsAt',
      'status',
      'meetingMode',
      'location',
      'purpose',
      'agenda',
    ),
    withNames: (appointment.assignedUserIds ?? []).flatMap((userId) => members.find(context, userId)?.fullName ?? []),
    matterTitle: matters.find(context, appointment.matterId)?.title,
  };
}

/**
 * Rows without a matterId belong to no case and drop out here, though the summary still lists
 * them.
 */
const onCase = <Row extends { matterId?: string | undefined }>(rows: Row[], { matterId }: Matter) =>
  rows.filter((row) => row.matterId === matterId);

/** Papers, activities and reports are told from their own records, since those can be published later. */
const TOLD_APART = ['document', 'activity', 'hearing_report'];

function updatesOf(context: TenantContext, published: Published, matter: Matter): CaseUpdate[] {
  // Without this filter a published document would show twice, once from the timeline and once
  // from its own record.
  const noted = timeline
    .list(context, { matterId: matter.matterId, clientVisible: true })
    .filter(({ kind }) => !TOLD_APART.includes(kind));
  // Each kind is dated by its own field: documents by updatedAt, activities by occurredAt and
  // hearing reports by publishedAt. A missing activity date becomes an empty text and sorts last.
  // Files without a creating staff user are left out as the client's own.
  return [
    ...noted.map(({ kind, title, summary, occurredAt }) => ({ kind, title, summary, occurredAt })),
    ...onCase(published.documents, matter)
      .filter(isFromFirm)
      .map(({ title, updatedAt }) => ({ kind: 'document', title, occurredAt: updatedAt })),
    ...onCase(published.activities, matter).map(({ purpose, findings, occurredAt = '' }) => ({
      kind: 'activity',
      title: purpose,
      summary: findings,
      occurredAt,
    })),
    ...onCase(published.hearingReports, matter).map(({ summary, publishedAt = '' }) => ({
      kind: 'hearing_report',
      summary,
      occurredAt: publishedAt,
    })),
  ].toSorted((first, second) => second.occurredAt.localeCompare(first.occurredAt));
}

function caseCard(context: TenantContext, published: Published, matter: Matter): ClientCase {
  const { matterId, milestones = [] } = matter;
  const litigation = litigations.find(context, matterId);
  // Hearings from this moment on, soonest first, so that the first match below is the next one.
  const coming = hearings.list(
    context,
    { matterId, scheduledAt: { from: now().toISOString() } },
    { orderBy: 'scheduledAt' },
  );
  const done = milestones.filter(({ status }) => status === 'done');
  // Two of five milestones done give 40 percent, while a case without milestones gets undefined,
  // not 0, as nothing can be measured. A hearing without a status counts as scheduled, and one
  // with another status is passed over for the next. The preview is the single newest update.
  return {
    ...only(matter, 'matterId', 'matterNo', 'title', 'status', 'milestones'),
    courtName: litigation?.courtName,
    caseNumber: litigation?.caseNumber,
    nextHearingAt: coming.find(({ status = 'scheduled' }) => status === 'scheduled')?.scheduledAt,
    progressPercent: milestones.length > 0 ? wholePercentOf(done.length, milestones.length) : undefined,
    timelinePreview: updatesOf(context, published, matter).slice(0, 1),
  };
}

/**
 * Expects a matter out of published.cases, because the rows are chosen by its id alone. The card's
 * fields are spread first and the full lists added to them.
 */
export function caseDetail(context: TenantContext, person: Person, published: Published, matter: Matter): ClientCase {
  const { matterId } = matter;
  const litigation = litigations.find(context, matterId);
  const compliance = compliances.findBy(context, { matterId });
  return {
    ...caseCard(context, published, matter),
    hearings: hearings
      .list(context, { matterId }, { orderBy: 'scheduledAt', descending: true })
      .map((hearing) => only(hearing, 'status', 'scheduledAt', 'kind', 'purpose', 'venue', 'outcome', 'nextHearingAt')),
    hearingReports: onCase(published.hearingReports, matter).map((report) =>
      only(report, 'summary', 'actionsTaken', 'nextSteps', 'publishedAt', 'attachmentFileIds'),
    ),
    activities: onCase(published.activities, matter).map((activity) => sharedActivity(context, activity)),
    documents: onCase(published.documents, matter).map((document) => sharedDocument(context, document)),
    appointments: onCase(published.appointments, matter).map((appointment) => sharedAppointment(context, appointment)),
    filings: filings.list(context, { matterId }).map((filing) => only(filing, 'title', 'dueAt', 'filedAt')),
    upcomingReminders: reminders
      .list(context, { matterId, status: 'pending' }, { orderBy: 'sendAt' })
      .map(({ sendAt }) => ({ sendAt })),
    comments: commentsOn(context, `matter:${matterId}`),
    timeline: updatesOf(context, published, matter),
    litigation:
      litigation && only(litigation, 'caseNumber', 'courtName', 'registry', 'division', 'judgeName', 'natureOfClaim'),
    compliance: compliance && only(compliance, 'engagementSubtype', 'institutions', 'renewalAt'),
    invoices: invoicesOf(context, person)
      .filter(({ sourceRecordId }) => sourceRecordId === matterId)
      .map(asPortalInvoice),
  };
}

/**
 * Jobs are matched by the submitter's email or phone, not by client id, so a person without a case
 * still finds the documents they ordered.
 */
function documentJobs(context: TenantContext, { contact }: Person) {
  return docJobs
    .list(context, { mode: 'diy_download' })
    .filter((job) => job.status !== 'cancelled' && reachedAt(contact, job.submitterEmail, job.submitterPhone))
    .map(({ jobId, templateName, priceTzs, status, draftText, checkoutSessionId, submitterEmail = '' }) => {
      const job = { jobId, priceTzs, title: templateName };
      // An unpaid job returns here, before the draft text and the download paths are added. Moving
      // this check down would hand out the document before payment.
      if (status === 'awaiting_payment')
        return { ...job, buyUrl: checkoutSessionId && sandboxAddress(checkoutSessionId) };
      // The path ends at format= so that pdf or docx can be appended. The email is encoded because
      // a plus sign in it would otherwise be read as a space.
      const download = `/api/attorneys/public/doc-jobs/${jobId}/download?tenantId=${context.tenantId}&email=${encodeURIComponent(submitterEmail)}&format=`;
      return {
        ...job,
        unlocked: true,
        draftText,
        downloadPdfPath: `${download}pdf`,
        downloadDocxPath: `${download}docx`,
      };
    });
}

export function legalSummary(context: TenantContext, person: Person): LegalSummary {
  const published = publishedTo(context, person);
  // Present only for an employee with a login. The staffWork entry also needs at least one
  // assignment, and is otherwise undefined.
  const userId = person.employee?.userId;
  return {
    staffWork: userId && assignments.count(context, { userId }) > 0 ? { attorneysActive: true } : undefined,
    matters: published.cases.map((matter) => caseCard(context, published, matter)),
    docJobs: documentJobs(context, person),
    engagementReports: published.reports.map(({ reportId, publishedAt, v2 }) => ({
      reportId,
      publishedAt,
      title: v2?.reference,
    })),
    activities: published.activities.map((activity) => sharedActivity(context, activity)),
    appointments: published.appointments.map((appointment) => sharedAppointment(context, appointment)),
    documents: published.documents.map((document) => sharedDocument(context, document)),
    tasks: published.tasks.map((task) => {
      // Activities were listed latest first and filtering keeps that order, so the first update
      // gives lastActivityAt. A task without activities has a count of 0 and no such date.
      const updates = published.activities.filter(({ taskId }) => taskId === task.taskId);
      return {
        ...only(task, 'taskId', 'title', 'status', 'completedAt', 'dueDate'),
        assignedAt: task.createdAt,
        activityCount: updates.length,
        lastActivityAt: updates[0]?.occurredAt,
        comments: commentsOn(context, `task:${task.taskId}`),
      };
    }),
  };
}

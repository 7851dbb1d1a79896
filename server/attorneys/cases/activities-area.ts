/*
 * Serves the staff side of a firm's activity log and of its conversations with clients. Handlers
 * that name an activity or thread first look it up through lists narrowed by the member's rights
 * and by case visibility, and only then read or write. Activity threads and threads begun by a
 * client share one comment store and the same read and reply helpers, which need little more than
 * the thread's key. Reading a thread also writes: it marks client comments as read, which lowers
 * the unread count in the message inbox.
 */
import * as v from 'valibot';
import { type Activity, activityInput, type ClientMessage } from '#contract/attorneys/case-records.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { now } from '#contract/clock.ts';
import { requiredLongText } from '#contract/field-shapes.ts';
import { defineArea } from '#server/platform/area.ts';
import { can } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { refuseAsMissing, type Where } from '#server/platform/store/collection.ts';
import { inSight, namedMatter, withCaseNames } from '../case-access.ts';
import { activities, defineFirmRecords, FIRM_AREA } from '../firm-records.ts';
import { billActivity } from '../money/case-work.ts';
import { noteOnTimeline } from './case-file-records.ts';

type Comment = ClientMessage & {
  commentId: string;
  matterId?: string | undefined;
  /**
   * Decides which client messages a member without the firm-wide right gets to see.
   */
  addressedToUserId?: string | undefined;
  /** Written before the case passed to another client, whose portal leaves it out. */
  ofFormerClient?: boolean;
};

/** Both sides of the conversations with clients. `activityId` names the thread. */
export const threadComments = defineFirmRecords<Comment, 'commentId'>('comment', 'commentId', 'activityId');

/**
 * Without this right a member is narrowed to activities they created and client messages addressed
 * to them.
 */
const seesWholeLog = (context: MemberContext) => can(context, firmRoles.right('activities.read'));

export function visibleActivities(context: MemberContext, where: Where<Activity>): Activity[] {
  // Spread last in the filter below, so a `createdByUserId` in `where` cannot replace the member's
  // own id.
  const own = seesWholeLog(context) ? {} : { createdByUserId: context.userId };
  return activities
    .list(context, { ...where, ...own }, { orderBy: 'occurredAt', descending: true })
    .filter(inSight(context));
}

function namedActivity(context: MemberContext & { params: { activityId: string } }): Activity {
  // An activity outside the member's view gets the same answer as one that doesn't exist.
  return visibleActivities(context, context.params)[0] ?? refuseAsMissing('activity');
}

function clientMessages(context: MemberContext): Comment[] {
  const own = seesWholeLog(context) ? {} : { addressedToUserId: context.userId };
  return threadComments.list(context, { authorKind: 'client', ...own }, { descending: true }).filter(inSight(context));
}

interface Thread {
  /**
   * Either an activity's own id or a joined key such as `task:42`.
   */
  activityId: string;
  matterId?: string | undefined;
}

/** A task's or a case's thread is begun by the client. */
function namedThread(context: MemberContext & { params: { threadKind: string; recordId: string } }): Thread {
  // `threadKind` "task" with `recordId` "42" gives `task:42`.
  const activityId = `${context.params.threadKind}:${context.params.recordId}`;
  // One client message visible to this member opens the thread; a thread holding only staff
  // comments is refused as missing. The message found also supplies the `matterId` that a reply
  // will carry.
  return clientMessages(context).find((message) => message.activityId === activityId) ?? refuseAsMissing('thread');
}

/**
 * Lists by key alone, with no check of rights, so callers must pass a thread already resolved by
 * `namedActivity` or `namedThread`.
 */
function readThread(context: MemberContext, { activityId }: Thread) {
  const comments = threadComments.list(context, { activityId });
  // Comments already stamped are skipped, which keeps the time of the first staff reading; staff
  // comments never get a stamp here.
  for (const { commentId } of comments.filter((comment) => comment.authorKind === 'client' && !comment.readByStaffAt)) {
    threadComments.update(context, commentId, { readByStaffAt: now().toISOString() });
  }
  return { comments };
}

/**
 * Copies `matterId` from the resolved thread rather than from the request, so a reply stays on the
 * same case as its thread.
 */
function answer(context: MemberContext, { activityId, matterId }: Thread, body: string) {
  return {
    comment: threadComments.insert(context, {
      activityId,
      matterId,
      body,
      authorKind: 'staff',
      authorName: context.member.fullName,
    }),
  };
}

const permission = firmRoles.right('activities.write');
/**
 * Shared by both reply routes; the routes that read comments don't ask for this permission.
 */
const replying = { body: v.object({ body: requiredLongText }), permission };

export const activitiesArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/activities', (context) => {
      const { clientId } = context.query;
      // A missing or empty `clientId` sets no filter, so the list covers every activity visible to
      // the member.
      const listed = visibleActivities(context, clientId ? { clientId } : {});
      return {
        activities: listed.map((activity) => withCaseNames(context, activity)),
        scope: seesWholeLog(context) ? 'firm' : 'own',
      };
    }),
    serve('GET /attorneys/activities/:activityId', (context) => withCaseNames(context, namedActivity(context))),
    serve('POST /attorneys/matters/:matterId/activities', { body: activityInput, permission }, (context) => {
      const { matterId, clientId } = namedMatter(context);
      noteOnTimeline(context, matterId, { kind: 'activity', title: context.body.purpose });
      // The case's ids and the fixed fields come after the body's spread, so submitted values
      // cannot override them.
      const activity = activities.insert(context, {
        ...context.body,
        matterId,
        clientId,
        kind: 'follow_up',
        occurredAt: now().toISOString(),
        authorName: context.member.fullName,
      });
      // Needs the inserted record, so it has to follow the insert.
      billActivity(context, activity);
      return activity;
    }),
    serve('POST /attorneys/activities/:activityId/publish', { permission }, (context) => {
      const { activityId, clientId } = namedActivity(context);
      // An activity with no client is refused with a 409 before `clientVisible` is set.
      if (!clientId)
        refuse(409, 'case_has_no_client', [
          'Link a client to this case first.',
          'Unganisha mteja na shauri hili kwanza.',
        ]);
      return activities.update(context, activityId, { clientVisible: true });
    }),
    serve('GET /attorneys/activities/:activityId/comments', (context) => readThread(context, namedActivity(context))),
    serve('POST /attorneys/activities/:activityId/comments', replying, (context) =>
      answer(context, namedActivity(context), context.body.body),
    ),
    serve('GET /attorneys/threads/:threadKind/:recordId/comments', (context) =>
      readThread(context, namedThread(context)),
    ),
    serve('POST /attorneys/threads/:threadKind/:recordId/comments', replying, (context) =>
      answer(context, namedThread(context), context.body.body),
    ),
    serve('GET /attorneys/client-messages', (context) => {
      const messages = clientMessages(context);
      // Unread messages are counted over the full list, not the page: with 35 messages, 25 unread
      // and no limit, the reply holds 20 messages and `unread` is 25. A limit that is absent, zero
      // or not a number falls back to 20.
      return {
        messages: messages.slice(0, Number(context.query.limit) || 20),
        unread: messages.filter((message) => !message.readByStaffAt).length,
      };
    }),
  ],
});

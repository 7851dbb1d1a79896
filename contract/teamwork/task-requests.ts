/*
 * Types the task calls by merging them into the shared `Requests` interface, keyed by method and
 * path. Only types are declared, so nothing here checks a request or a reply at run time.
 */
import type { SharedBooking } from '../hr-payroll/leave.ts';
import type { ListedOrBare, OfTenant } from '../requests.ts';
import type { ActionNotice, ListedTask, TaskChanges, TaskContext, TaskInput, TeamworkTask } from './task.ts';

/**
 * Joined to the bodies of the attachment upload and the receipt fetch, so neither compiles without
 * the user's id.
 */
interface Uploader {
  uploadedByUserId: string;
}

declare module '#contract/requests.ts' {
  interface Requests {
    /**
     * Production: two keys are our own, for the tasks that ask for fiscal receipts. `open` leaves out those that are done,
     * and `summed` gives one for each day and status, with their `count`.
     */
    'GET /teamwork/tasks': {
      query: OfTenant & {
        sourceModule?: string;
        sourceEntityId?: string;
        assignedToUserId?: string;
        /**
         * Takes only the literal 1. To list finished tasks too, leave the key out, since 0 or
         * `false` does not compile.
         */
        open?: 1;
        summed?: 'day';
      };
      reply: ListedOrBare<'tasks', ListedTask>;
    };
    'POST /teamwork/tasks': { body: OfTenant & TaskInput & { createdByUserId: string }; reply: { taskId: string } };
    'GET /teamwork/tasks/:taskId': { query: Partial<OfTenant>; reply: TeamworkTask | { task: TeamworkTask } };
    'PUT /teamwork/tasks/:taskId': { body: Partial<OfTenant> & TaskChanges & { taskId?: string } };
    'DELETE /teamwork/tasks/:taskId': {};
    'POST /teamwork/tasks/:taskId/complete': { body: { completedByUserId?: string } | undefined };
    'POST /teamwork/tasks/:taskId/attachments': {
      /**
       * `contentType` is required here, though `taskAttachment` lets it be absent.
       */
      body: Uploader & { filename: string; contentType: string; fileData: string };
    };
    'POST /teamwork/tasks/:taskId/fetch-tra-receipt': { body: Uploader & { verificationCode: string; time: string } };
    'GET /teamwork/tasks/:taskId/context': {
      query: OfTenant;
      /**
       * `context` can be absent or null, so test it before reading its fields. The `status` beside
       * it is separate from the one inside `TaskContext`.
       */
      reply: { status?: string; context?: TaskContext | null };
    };
    'POST /teamwork/actions': { body: OfTenant & ActionNotice & { actorUserId: string } };
    'GET /teamwork/bookings': { query: OfTenant & { from: string; to: string }; reply: { bookings?: SharedBooking[] } };
  }
}

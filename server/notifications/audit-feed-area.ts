/*
 * Serves the audit trail as an activity feed, each record carrying its sentences in both
 * languages. The member's rights narrow the query first, and task access then filters what it
 * found.
 */
import type { ActivityRecord } from '#contract/notifications/activity.ts';
import { defineArea } from '#server/platform/area.ts';
import { auditRecords, type AuditRecord } from '#server/platform/audit.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import { serve } from '#server/platform/serve.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { pagingOf } from '#server/platform/store/query.ts';
import { isShown } from '#server/teamwork/task-access.ts';
import { describeActivity } from './activity-wording.ts';

const MOST_RECORDS = 200;

function present(record: Stored<AuditRecord>): ActivityRecord {
  return { ...record, ...describeActivity(record), recordedAt: record.createdAt };
}

export const auditFeedArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /audit/records', (context) => {
      const { limit } = pagingOf(context.query, { usual: 10, most: MOST_RECORDS });
      // The trail spans every module and branch, so only administrators see other people's part of it.
      const where = { createdByUserId: isAdmin(context.member) ? undefined : context.userId };
      const shown = isShown(context);
      // The limit applies before the filter, so hiding tasks can leave fewer records than were
      // asked for. Records of other types pass without a task check.
      const records = auditRecords
        .latest(context, limit, where)
        .filter(({ entityType, entityId }) => entityType !== 'task' || shown({ taskId: entityId }));
      return { records: records.map(present) };
    }),
  ],
});

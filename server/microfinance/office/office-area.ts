/*
 * Declares the routes for end-of-day runs, the audit log and the trash, and registers the purge of
 * expired trash as recurring work. The handlers stay thin: they take values from the request and
 * pass them to the run, log and trash modules.
 */
import * as v from 'valibot';
import { day } from '#contract/field-shapes.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { defineArea } from '#server/platform/area.ts';
import { inView, isInScope } from '#server/platform/company/branch-scope.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { changeLog, logChange } from '../change-log.ts';
import { purgeExpired, purgeFromTrash, restoreFromTrash, trashItems } from '../trash.ts';
import { runEndOfDay } from './end-of-day.ts';
import { eodRuns } from './eod-runs.ts';

/**
 * Applied before the branch filter, so a member who sees only some branches may get fewer entries
 * than this.
 */
const MOST_AUDIT_ENTRIES = 2000;

const endOfDay = { permission: lending.right('open:eod') };

export const lendingOfficeArea = defineArea({
  modules: ['microfinance'],
  dueWork: [purgeExpired],
  routes: [
    serve('GET /mf/eod/runs', endOfDay, (context) => ({
      runs: eodRuns.list(context, {}, { orderBy: 'runDate', descending: true }),
    })),

    serve('POST /mf/eod/run', { permission: lending.right('keep:eod'), body: v.object({ runDate: day }) }, (context) =>
      reply(201, runEndOfDay(context, context.body.runDate)),
    ),

    serve('DELETE /mf/eod/:eodRunId', { permission: lending.right('delete_loan') }, (context) => {
      const run = eodRuns.get(context, context.params.eodRunId);
      // Frees the date to be run again. The penalties, cases and interest of the run stay as they
      // are.
      eodRuns.remove(context, run.eodRunId);
      logChange(context, eodRuns, { action: 'deleted', before: run, after: run });
      return { ok: true };
    }),

    serve('GET /mf/audit-logs', { permission: lending.right('view_history') }, (context) => {
      const { entityType, userId, clientId, entityIds } = context.query;
      // `entityIds` is a comma-separated list: `a,b` matches either id, while a missing or empty
      // value adds no condition on the id.
      const where = { entityType, userId, clientId, ...(entityIds && { entityId: { in: entityIds.split(',') } }) };
      return {
        logs: changeLog.latest(context, MOST_AUDIT_ENTRIES, where).filter((entry) => isInScope(context.member, entry)),
      };
    }),

    serve('GET /mf/trash', { permission: lending.right('open:trash') }, (context) => ({
      items: inView(context, trashItems.list(context, {}, { descending: true })),
    })),

    serve('POST /mf/trash/:resourceType/:resourceId/restore', (context) => {
      restoreFromTrash(context, context.params.resourceType, context.params.resourceId);
      return { ok: true };
    }),

    serve('DELETE /mf/trash/:resourceType/:resourceId', { permission: lending.right('purge_trash') }, (context) => {
      purgeFromTrash(context, context.params.resourceType, context.params.resourceId);
      return { ok: true };
    }),
  ],
});

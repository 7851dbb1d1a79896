import * as v from 'valibot';
import type { FarmBlob } from '#contract/farming/manage/farm-records.ts';
import { workerInput } from '#contract/farming/manage/labour-records.ts';
import { unitChanges } from '#contract/farming/manage/unit-rename.ts';
import { type FarmingPermission, holdsPermission } from '#contract/farming/roles.ts';
import { requiredName } from '#contract/field-shapes.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { defineArea } from '#server/platform/area.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import { isAdmin } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { farmBlobOf, farmCopy, storeFarmCopy } from './farm-copy.ts';
import { farmWorkers, workLog } from './labour-collections.ts';

const records = v.optional(v.array(v.looseObject({ id: v.string() })));

const blobShape = v.looseObject({
  farms: records,
  plots: records,
  subPlots: records,
  activities: records,
  vibarua: records,
  plants: records,
  revenues: records,
  expenses: records,
  approvalRequests: records,
  auditEvents: records,
  security: v.optional(v.looseObject({})),
});

const pushedCopy = v.object({
  data: v.custom<Partial<FarmBlob>>(
    (data) => !Array.isArray(data) && v.is(blobShape, data),
    'Expected the farm records, each with its id.',
  ),
});

function holds(context: MemberContext, word: FarmingPermission): boolean {
  return isAdmin(context.member) || holdsPermission(farmBlobOf(context).security, context.member, word);
}

/** Every member's push carries the policy, but only that of an owner/admin changes it. */
function acceptPush(context: MemberContext, data: Partial<FarmBlob>): string {
  const setsPolicy = data.security && holds(context, 'settings.manage');
  return storeFarmCopy(context, setsPolicy ? data : { ...data, security: farmBlobOf(context).security });
}

export const farmManageArea = defineArea({
  modules: ['contract_farming'],
  routes: [
    serve('GET /contract-farming/fm-blob', (context) => farmCopy.read(context)),
    serve('PUT /contract-farming/fm-blob', { body: pushedCopy }, (context) => ({
      updatedAt: acceptPush(context, context.body.data),
    })),

    serve(
      'POST /contract-farming/units/rename',
      { body: v.object({ fromUnit: requiredName(), toUnit: requiredName() }) },
      (context) => {
        for (const entry of workLog.list(context)) {
          const { unit } = unitChanges(entry, context.body.fromUnit, context.body.toUnit);
          if (unit) workLog.update(context, entry.logId, { unit });
        }
        return { ok: true };
      },
    ),

    serve('GET /contract-farming/workers', (context) => ({
      workers: farmWorkers
        .list(context)
        .filter(({ workerType }) => !context.query.type || workerType === context.query.type),
    })),
    serve('POST /contract-farming/workers', { body: workerInput }, (context) => ({
      worker: farmWorkers.insert(context, { ...context.body, workerNumber: nextNumber(context, 'WKR-') }),
    })),
    serve('DELETE /contract-farming/workers/:workerId', { body: v.object({ reason: v.string() }) }, (context) => {
      if (!holds(context, 'worker.delete')) {
        refuse(403, 'role_required', 'Only owner/admin, farm manager or accountant can delete workers.');
      }
      farmWorkers.trash(context, context.params.workerId);
      return { ok: true };
    }),
    serve('GET /contract-farming/work-log', (context) => ({ logs: workLog.list(context) })),

    // Enough to name a worker, and nothing of their pay.
    serve('GET /hr/employees', (context) => ({
      employees: listInView(context, employees)
        .filter(({ status }) => status !== 'terminated')
        .map(({ employeeId, fullName, jobTitle, phone }) => ({ employeeId, fullName, role: jobTitle, phone })),
    })),
  ],
});

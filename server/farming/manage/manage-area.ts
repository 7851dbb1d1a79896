import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { farmBlobFrom } from '#contract/farming/manage/farm-blob.ts';
import type { FarmBlob } from '#contract/farming/manage/farm-records.ts';
import { permittedCopy } from '#contract/farming/manage/permitted-copy.ts';
import { isSame } from '#contract/same-value.ts';
import { employees } from '#server/hr-payroll/people/employees.ts';
import { defineArea } from '#server/platform/area.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { requireVersion } from '#server/platform/http/record-version.ts';
import { serve } from '#server/platform/serve.ts';
import { farmingMember } from '../farming-rights.ts';
import { farmBlobOf, farmCopy, storeFarmCopy } from './farm-copy.ts';
import { settleAwaitedInputs } from './input-costs.ts';
import './farm-postings.ts';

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
    inBoth(['The farm records are not complete.', 'Rekodi za shamba hazikuwa kamili.']),
  ),
});

/** Answers no time when some of it was not the member's to change: the page then reads what is kept. */
function acceptPush(context: MemberContext, data: Partial<FarmBlob>): { updatedAt?: string } {
  const pushed = { ...farmBlobFrom(data), pushes: data.pushes };
  const stored = { ...farmBlobOf(context), pushes: farmCopy.read(context).data?.pushes };
  const kept = permittedCopy(farmingMember(context), stored, pushed);
  const updatedAt = storeFarmCopy(context, kept);
  settleAwaitedInputs(context);
  return isSame(kept, pushed) ? { updatedAt } : {};
}

export const farmManageArea = defineArea({
  modules: ['contract_farming'],
  routes: [
    serve('GET /contract-farming/fm-blob', (context) => farmCopy.read(context)),
    serve('PUT /contract-farming/fm-blob', { body: pushedCopy }, (context) => {
      requireVersion(context.request, [farmCopy.read(context).updatedAt]);
      return acceptPush(context, context.body.data);
    }),

    // Enough to name a worker, and nothing of their pay.
    serve('GET /hr/employees', (context) => ({
      employees: listInView(context, employees)
        .filter(({ status }) => status !== 'terminated')
        .map(({ employeeId, fullName, jobTitle, phone }) => ({ employeeId, fullName, role: jobTitle, phone })),
    })),
  ],
});

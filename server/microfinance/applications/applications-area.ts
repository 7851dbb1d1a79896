/*
 * Gathers the routes of loan applications and what belongs to them into one area. The handlers
 * decide what the member may see or name, and then hand over to the functions that file, edit and
 * present applications. Those functions do not check branch scope for the client and group
 * themselves, so the checks here have to come first. Decisions, guarantors and collateral bring
 * their own routes, which are mounted at the end.
 */
import * as v from 'valibot';
import { optionalLongText } from '#contract/field-shapes.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { defineArea } from '#server/platform/area.ts';
import { getInScope, listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { withReason } from '../input-shapes.ts';
import { applications, clients, groups } from '../records.ts';
import { collateralRoutes } from '../security/collateral-routes.ts';
import { guarantorRoutes } from '../security/guarantor-routes.ts';
import { defineTrashable } from '../trash.ts';
import {
  applicationInput,
  editApplication,
  fileApplication,
  presentApplication,
  presentApplications,
} from './application-file.ts';
import { decisionRoutes } from './decision-routes.ts';

const permission = lending.right('manage_clients');
const trashApplication = defineTrashable(applications, { permission });
/**
 * An edit may send any part of the input, together with the fields for its reason.
 */
const applicationChanges = v.object({ ...v.partial(applicationInput).entries, ...withReason });
/**
 * A deletion may come with no body at all, hence nullish here and the optional access in the
 * route.
 */
const deletion = v.nullish(v.object({ reason: optionalLongText }));

type Named = Partial<Pick<LoanApplication, 'clientId' | 'groupId'>>;

/** An application keeps the client and the group that it has, even if they are gone. */
function requireNamed(context: MemberContext, { clientId, groupId }: Named, stored: Named = {}): void {
  // A newly named client or group must be within the member's reach. An id equal to the stored one
  // is not looked up, so a deleted client does not block other corrections.
  if (clientId && clientId !== stored.clientId) getInScope(context, clients, clientId);
  if (groupId && groupId !== stored.groupId) getInScope(context, groups, groupId);
}

export const loanApplicationsArea = defineArea({
  modules: ['microfinance'],
  routes: [
    serve('GET /mf/applications', (context) => {
      // Without a status in the query the whole view is listed. An unknown status gives an empty
      // list, not an error.
      const wanted = context.query.status;
      const listed = listInView(context, applications, {}, { orderBy: 'submittedAt', descending: true });
      return {
        applications: presentApplications(
          context,
          listed.filter(({ status }) => !wanted || status === wanted),
        ),
      };
    }),

    serve('GET /mf/applications/:applicationId', (context) =>
      presentApplication(context, getInScope(context, applications, context.params.applicationId)),
    ),

    serve('POST /mf/applications', { permission, body: applicationInput }, (context) => {
      requireNamed(context, context.body);
      return reply(201, fileApplication(context, context.body));
    }),

    serve('PUT /mf/applications/:applicationId', { permission, body: applicationChanges }, (context) => {
      // The reason goes to the change log, so it is parted from the fields to be stored.
      const { editReason, ...changes } = context.body;
      const application = getInScope(context, applications, context.params.applicationId);
      // The stored application is passed too, which lets unchanged names through. On filing there
      // is none, so both are checked.
      requireNamed(context, changes, application);
      return editApplication(context, application, changes, editReason);
    }),

    serve('DELETE /mf/applications/:applicationId', { body: deletion }, (context) =>
      trashApplication(context, context.params.applicationId, context.body?.reason),
    ),

    decisionRoutes,
    guarantorRoutes,
    collateralRoutes,
  ],
});

/*
 * Serves the list of a company's branches and lets admins add or change one. A write first refuses
 * a name or status that cannot stand, then settles which staff keep to the branches they had, and
 * only then stores the branch and the audit entry. The staff step must come before the write,
 * because it looks at which branches are active at that moment. The name check is shared with the
 * restoring of deleted branches.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { shortText } from '#contract/field-shapes.ts';
import { isSameName } from '#contract/name-key.ts';
import { recordAudit } from '#server/platform/audit.ts';
import { addBranch, branches } from '#server/platform/company/locations.ts';
import { members } from '#server/platform/company/members.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { keepStaffInBranch, keepStaffOfAll } from './staff-scope.ts';

const newBranch = v.object({
  name: v.pipe(shortText, v.nonEmpty(inBoth(['Branch name is required.', 'Jina la tawi linahitajika.']))),
  location: v.optional(shortText),
  managerEmail: v.optional(v.pipe(shortText, v.toLowerCase())),
});
/**
 * A request may send a status alone, but a name that is sent still may not be empty.
 */
const branchChanges = v.partial(v.object({ ...newBranch.entries, status: v.picklist(['active', 'inactive']) }));

export function requireUnusedBranchName(context: TenantContext, name: string, ownId?: string): void {
  // A branch that is being changed passes its own id, so sending its present name again is no
  // clash. Without an id the name is compared with all of them, closed ones included.
  const isTaken = branches.list(context).some((branch) => branch.branchId !== ownId && isSameName(branch.name, name));
  if (isTaken)
    refuse(409, 'branch_name_already_used', [
      'Another branch already has this name.',
      'Tawi jingine tayari lina jina hili.',
    ]);
}

export const branchRoutes = [
  // The whole list, whatever the member's scope: a record of another branch must still show that branch's name.
  serve('GET /tenants/branches', (context) => ({
    branches: branches.list(context).map((branch) => {
      // An email that belongs to no member leaves `managerName` undefined, just as no email does.
      const manager = branch.managerEmail ? members.findBy(context, { email: branch.managerEmail }) : undefined;
      return Object.assign(branch, { managerName: manager?.fullName });
    }),
  })),

  serve('POST /tenants/branches', { admin: true, body: newBranch }, (context) => {
    requireUnusedBranchName(context, context.body.name);
    // With one active branch this pins the staff to it, so it must run while the new branch is not
    // yet listed. Afterwards there would be two, and it would do nothing.
    keepStaffInBranch(context, 'new');
    const branch = addBranch(context, context.body);
    recordAudit(context, { entityType: 'branch', entityId: branch.branchId, action: 'created', summary: branch.name });
    return reply(201, { branch });
  }),

  serve('PUT /tenants/branches/:branchId', { admin: true, body: branchChanges }, (context) => {
    const { branchId, isHq, status: before } = branches.get(context, context.params.branchId);
    const { name, status } = context.body;
    if (name) requireUnusedBranchName(context, name, branchId);
    if (isHq && status === 'inactive')
      refuse(409, 'cannot_deactivate_hq_branch', ['The head office stays active.', 'Makao makuu hubaki hai.']);
    // Staff with a recorded choice are left alone here, so those noted as having all branches when
    // this one closed can use it again.
    if (status === 'active' && before === 'inactive') keepStaffInBranch(context, 'again');
    // Only a real change counts: noting staff again for a branch already closed would also give
    // access to those hired since.
    if (status === 'inactive' && before !== 'inactive') keepStaffOfAll(context, 'accessAllBranches');
    const branch = branches.update(context, branchId, context.body);
    recordAudit(context, { entityType: 'branch', entityId: branchId, action: 'updated', summary: branch.name });
    return { branch };
  }),
];

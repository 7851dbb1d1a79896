/*
 * Serves the company's fleet roles and who holds them. The role catalogue joins built-in roles,
 * worked out once when the module loads, with the company's own active roles, read afresh for a
 * request. A new assignment is checked against that catalogue, while custom roles are checked as a
 * whole list before they are saved. One right, access.manage, guards both revoking an assignment
 * and saving roles.
 */
import * as v from 'valibot';
import { isAdminRole } from '#contract/company/role-modules.ts';
import { optionalLongText, requiredName, shortText } from '#contract/field-shapes.ts';
import { type FleetRole, fleetRoles, MOST_CUSTOM_ROLES, ROLE_KEY } from '#contract/fleet/fleet-roles.ts';
import { MODE_API, MODE_ORDER, type RecordOf } from '#contract/fleet/record-types.ts';
import { defineArea } from '#server/platform/area.ts';
import { branches } from '#server/platform/company/locations.ts';
import { members } from '#server/platform/company/members.ts';
import { can, permissionsOf } from '#server/platform/company/rights.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { ownRoles, saveOwnRoles } from './fleet-access.ts';
import { recordsOf } from './fleet-store.ts';
import { modesReadBy } from './mode-reach.ts';
import { changeRecord, defineRegister } from './register.ts';

const text = v.optional(shortText);
/**
 * Label and permissions are optional in this shape, so a role without them gets as far as
 * checkRoles, which refuses it with its own message in both languages.
 */
const customRole = v.object({
  key: shortText,
  label: text,
  description: optionalLongText,
  mode: text,
  defaultScope: text,
  basedOn: text,
  active: v.optional(v.boolean()),
  permissions: v.optional(v.array(shortText)),
});

const BUILT_IN = Object.entries(fleetRoles.roles).map(([key, { label, description, permissions }]): FleetRole => {
  const held = permissions === 'all' ? fleetRoles.permissions : ['records.view', ...permissions];
  // A role that manages exactly one mode belongs to that mode and defaults to branch scope. With
  // none, or with two or more, it gets mode 'all' and tenant scope.
  const [only, ...others] = MODE_ORDER.filter((mode) => held.includes(`${mode}.manage`));
  const mode = only && others.length === 0 ? MODE_API[only] : 'all';
  // The spread copies the list, because for a role with 'all' it is the very array that fleetRoles
  // holds.
  return { key, label, description, permissions: [...held], mode, defaultScope: mode === 'all' ? 'tenant' : 'branch' };
});

function roleCatalog(context: TenantContext): FleetRole[] {
  // Only an explicit false switches a role off; one without the field counts as active. Since
  // checkAssignment reads this catalogue too, a role that is switched off can't be newly assigned.
  const active = ownRoles.read(context).customRoles.filter((role) => role.active !== false);
  return [...BUILT_IN, ...active.map((role) => ({ ...role, custom: true }))];
}

function checkRoles(roles: FleetRole[]): void {
  // Inactive roles count towards the limit as well. The messages spell the number out, so a change
  // of the constant has to be carried into them.
  if (roles.length > MOST_CUSTOM_ROLES)
    refuse(400, 'custom_roles_limit', [
      'You can keep up to 40 custom roles.',
      'Unaweza kuwa na majukumu maalum hadi 40.',
    ]);
  // Keys a, b, a make a set of 2 for 3 roles, which is refused.
  if (new Set(roles.map(({ key }) => key)).size < roles.length)
    refuse(400, 'custom_role_key_duplicate', ['Two roles share the same key.', 'Majukumu mawili yana ufunguo mmoja.']);
  for (const { key, label, permissions = [] } of roles) {
    if (!ROLE_KEY.test(key)) refuse(400, 'custom_role_key_invalid', ['The key is not valid.', 'Ufunguo si sahihi.']);
    // hasOwn looks at the object's own keys, so a name that objects inherit, such as
    // 'constructor', doesn't pass for a built-in role.
    if (Object.hasOwn(fleetRoles.roles, key) || isAdminRole(key))
      refuse(400, 'custom_role_key_reserved', [
        'That key belongs to a built-in role.',
        'Ufunguo huo ni wa jukumu la mfumo.',
      ]);
    if (!label) refuse(400, 'custom_role_label_required', ['Give the role a name.', 'Lipe jukumu jina.']);
    if (!fleetRoles.permissions.some((known) => permissions.includes(known)))
      refuse(400, 'custom_role_permissions_required', ['Tick at least one permission.', 'Chagua angalau ruhusa moja.']);
  }
}

function checkAssignment(
  context: TenantContext,
  { userId, roleKey, scope = 'tenant', scopeBranchId = '', scopeLocationId = '' }: RecordOf<'role_assignment'>,
) {
  if (!roleCatalog(context).some(({ key }) => key === roleKey))
    refuse(400, 'unknown_role', ['Choose a role of the catalogue.', 'Chagua jukumu kutoka kwenye orodha.']);
  // The name comes from the member's record, not from the request. An id that doesn't fit the
  // scope is answered as undefined, so a tenant-wide assignment carries neither branch nor
  // location.
  return {
    scope,
    userName: members.get(context, userId).fullName,
    scopeBranchId: scope === 'branch' ? branches.get(context, scopeBranchId).branchId : undefined,
    scopeLocationId: scope === 'location' ? recordsOf('location').get(context, scopeLocationId).locationId : undefined,
  };
}

const managingAccess = fleetRoles.right('access.manage');

export const fleetTeamArea = defineArea({
  modules: ['tarvolt360'],
  routes: [
    defineRegister('location', { status: 'active' }),
    defineRegister('role_assignment', {
      status: 'active',
      omit: ['update'],
      // Only a first save is checked. An assignment can therefore still be revoked after its role
      // has left the catalogue.
      prepare: (context, assignment, before) => (before ? undefined : checkAssignment(context, assignment)),
    }),
    serve(
      'POST /tarvolt360/role-assignments/revoke',
      {
        permission: managingAccess,
        body: v.object({ assignmentId: requiredName(), status: v.picklist(['active', 'revoked']) }),
      },
      (context) => changeRecord(context, 'role_assignment', context.body.assignmentId, { status: context.body.status }),
    ),
    serve('GET /tarvolt360/roles', (context) => ({
      customRoles: ownRoles.read(context).customRoles,
      roleCatalog: roleCatalog(context),
      canManageRoles: can(context, managingAccess),
      permissions: permissionsOf(context, fleetRoles),
      modes: [...modesReadBy(context)],
    })),
    serve(
      'POST /tarvolt360/roles',
      { permission: managingAccess, body: v.object({ customRoles: v.array(customRole) }) },
      (context) => {
        // Checked before the save, so one bad role keeps the whole list out.
        checkRoles(context.body.customRoles);
        saveOwnRoles(context, context.body.customRoles);
        return context.body;
      },
    ),
  ],
});

/*
 * Serves the permission catalogue and the project settings, and saves changed settings. On a save,
 * the offered custom roles are judged one after another against the stored ones and those accepted
 * just before. The accepted roles are merged with the other options, and the rest come back in
 * `rejected` with a reason, so one bad role does not lose the whole save.
 */
import * as v from 'valibot';
import { definedPermissions } from '#contract/auth/permissions.ts';
import { isCashierInBooks, normalKey } from '#contract/auth/role-access.ts';
import { isAdminRole, modulesOfRoles } from '#contract/company/role-modules.ts';
import { type ProjectRole, projectRoles, projectSettingsInput } from '#contract/teamwork/project-roles.ts';
import { defineArea } from '#server/platform/area.ts';
import { say } from '#server/platform/language.ts';
import { serve } from '#server/platform/serve.ts';
import { flagsOf } from './project-access.ts';
import { projectSettings } from './project-records.ts';

const PERMISSIONS = new Set<string>(projectRoles.permissions);

/** A member holds a role by its key, so a key that means something already would hand out more than was ticked. */
function isTaken(key: string): boolean {
  return isAdminRole(key) || Boolean(modulesOfRoles([key])) || definedPermissions().some(({ roles }) => key in roles);
}

/** A cashier would open the books by it. Roles that are stored already stay. */
const opensBooks = (key: string) => !isCashierInBooks({ roles: ['cashier', key] });

/**
 * Gives the first fault found, or undefined when the role can be kept. The form of the key is
 * tested before its uniqueness.
 */
function faultOf(
  role: ProjectRole,
  earlier: readonly ProjectRole[],
  stored: readonly ProjectRole[],
): string | undefined {
  const key = normalKey(role.key);
  if (!role.label || !/^[a-z][a-z0-9_]*$/u.test(key))
    return say([
      'needs a label, and a key of letters, digits and underscores',
      'inahitaji jina, na ufunguo wa herufi, tarakimu na alama ya _',
    ]);
  // A key that is stored already skips the test for the books, so saving the settings again does
  // not drop that role.
  const isNew = stored.every((other) => normalKey(other.key) !== key);
  // `earlier` holds accepted roles alone: of two good roles with one key the first is kept, but a
  // role rejected before does not block its key.
  if (isTaken(key) || (isNew && opensBooks(key)) || earlier.some((other) => normalKey(other.key) === key))
    return say(['the key is already in use', 'ufunguo huu tayari unatumika']);
  return role.permissions?.some((permission) => !PERMISSIONS.has(permission))
    ? say(['unknown permission', 'ruhusa haijulikani'])
    : undefined;
}

export const projectSettingsArea = defineArea({
  modules: ['teamwork'],
  routes: [
    serve('GET /teamwork/projects/catalog', () => ({ permissions: projectRoles.permissions.map((key) => ({ key })) })),

    serve('GET /teamwork/projects/settings', (context) => ({
      settings: projectSettings.read(context),
      can: flagsOf(context),
    })),

    serve(
      'PUT /teamwork/projects/settings',
      { admin: true, body: v.object({ settings: projectSettingsInput }) },
      (context) => {
        // The offered roles are split from the options so that the unjudged list never reaches the
        // merge.
        const { customRoles: offered, ...options } = context.body.settings;
        const customRoles: ProjectRole[] = [];
        const stored = projectSettings.read(context).customRoles ?? [];
        const rejected = (offered ?? []).flatMap((role) => {
          const reason = faultOf(role, customRoles, stored);
          if (!reason) customRoles.push(role);
          return reason ? { key: role.key, reason } : [];
        });
        // When no list is offered, `customRoles` stays out of the merge. An empty list is truthy,
        // so it is passed on as an empty list.
        return { settings: projectSettings.merge(context, { ...options, ...(offered && { customRoles }) }), rejected };
      },
    ),
  ],
});

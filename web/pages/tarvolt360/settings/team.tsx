/*
 * Draws the settings page for places and staff roles as three stacked tables: locations, role
 * assignments and the role catalogue. The helpers before the component turn a row into its actions
 * or its cell text, and the component hands them to the tables. Changes are sent straight from a
 * row action through `runRequest`, or made in a form or role builder that the action opens. The
 * `access` resource supplies both the catalogue and the `canManageRoles` flag, which decides
 * whether role actions are offered.
 */
import type { FleetRole } from '#contract/fleet/fleet-roles.ts';
import type { RecordOf } from '#contract/fleet/record-types.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { branches } from '#core/session/locations.ts';
import { openAppTo } from '#features/team/app-access.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { partOf } from '#ui/feedback/loaded.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { label, statusLook } from '../register/display.ts';
import { newAction, openForm } from '../register/openers.ts';
import { access, findRecord, fleetData, mayKeep } from '../register/records.ts';
import { RegisterList } from '../register/register-list.tsx';
import { openRoleBuilder, roleDescription, roleName, setCustomRoleActive } from './role-builder.tsx';

function locationActions(location: RecordOf<'location'>) {
  const { locationId, status: present = 'active' } = location;
  // `status` is the state to move to, not the present one; the request, the success text and the
  // button label are all built from it. A location without a status counts as active, so its
  // action reads Deactivate and sends 'inactive'.
  const status = present === 'active' ? 'inactive' : 'active';
  const toggle = () =>
    runRequest({
      request: () =>
        fleetData.call('POST /tarvolt360/locations/update', { body: { locationId, status }, updates: true }),
      success: lang(`Location ${status}.`, `Eneo: ${label(status)}.`),
    });
  return [
    { label: WORDS.edit(), run: () => openForm('location', location) },
    { label: status === 'active' ? lang('Activate', 'Washa') : lang('Deactivate', 'Zima'), run: toggle },
  ];
}

function assignmentAction({ assignmentId, userId, status: present }: RecordOf<'role_assignment'>) {
  // Only 'revoked' turns into 'active'; every other status, a missing one included, turns into
  // 'revoked'. One endpoint serves both directions, because the body carries the target status.
  const status = present === 'revoked' ? 'active' : 'revoked';
  return {
    label: status === 'active' ? lang('Reinstate', 'Rejesha') : lang('Revoke', 'Ondoa'),
    async run() {
      const isDone = await runRequest({
        request: () => fleetData.call('POST /tarvolt360/role-assignments/revoke', { body: { assignmentId, status } }),
        success: lang(`Role ${status}.`, `Jukumu: ${label(status)}.`),
      });
      // Runs only after a successful reinstatement. It needs the role to be active first, so it
      // waits for the request instead of running beside it.
      if (isDone && status === 'active') await openAppTo(userId, 'tarvolt360');
    },
  };
}

function scopeValue({
  scope = 'tenant',
  scopeLocationId,
  scopeBranchId,
}: RecordOf<'role_assignment'>): string | undefined {
  // A location or branch that cannot be found is shown by its id, so the cell still identifies it.
  // Outside the 'location' scope a branch id decides what is shown, whatever the scope says;
  // without one the cell repeats the scope's label, for example that of 'tenant'.
  if (scope === 'location') return findRecord('location', scopeLocationId)?.name ?? scopeLocationId;
  return scopeBranchId
    ? (branches.data?.find(({ branchId }) => branchId === scopeBranchId)?.name ?? scopeBranchId)
    : label(scope);
}

/**
 * Inactive custom roles missing from `roleCatalog` are added after it, so that they can be
 * activated again. With catalogue keys a and b, and custom roles b (inactive), c (inactive) and d
 * (active), the list is a, b, c: b is not doubled and d is not added. `custom: true` is set
 * because `roleActions` offers nothing but Clone without it.
 */
const catalogue = partOf(access, ({ roleCatalog, customRoles }) => [
  ...roleCatalog,
  ...(customRoles ?? [])
    .filter(({ key, active }) => active === false && !roleCatalog.some((role) => role.key === key))
    .map((role) => ({ ...role, custom: true })),
]);

function roleActions(role: FleetRole) {
  if (!role.custom) return [{ label: lang('Clone', 'Nakili'), run: () => openRoleBuilder({ basedOn: role }) }];
  // Only an explicit `false` means inactive; a role with no `active` field counts as active, as it
  // does in `roleKind`.
  const isActive = role.active !== false;
  return [
    { label: WORDS.edit(), run: () => openRoleBuilder({ edited: role }) },
    {
      label: isActive ? lang('Deactivate', 'Zima') : lang('Activate', 'Washa'),
      run: () => setCustomRoleActive(role.key, !isActive),
    },
  ];
}

function roleKind({ custom, active }: FleetRole) {
  // Inactivity takes the place of the kind: a deactivated custom role shows the inactive badge,
  // not Custom.
  return active === false
    ? statusLook('inactive')
    : { label: custom ? lang('Custom', 'Maalum') : lang('Built-in', 'La mfumo') };
}

/**
 * The assignment table asks for locations through `needs` because `scopeValue` looks their names
 * up. A role key that `roleCatalog` lacks still gets a cell, since `roleName` is then given an
 * object holding just the key.
 */
export function TeamAndLocations() {
  // Until `access` has data the catalogue is empty and `canManageRoles` is undefined, so no role
  // actions are offered.
  const { roleCatalog = [], canManageRoles } = access.data ?? {};
  const count = roleCatalog.length;
  return (
    <>
      <RegisterList<'location'>
        type="location"
        heading={lang('Locations', 'Maeneo')}
        search={false}
        onRowClick={undefined}
        buttons={[newAction('location', label('location'))]}
        empty={lang(
          'No offices, warehouses, garages or pickup points yet.',
          'Bado hakuna ofisi, maghala, gereji wala vituo.',
        )}
        rowActions={mayKeep('location') ? locationActions : undefined}
        columns={[
          textColumn(label('location'), (place) => place.name, { strong: true }),
          textColumn(WORDS.type(), (place) => label(place.type ?? 'location')),
          textColumn(lang('City', 'Mji'), (place) => place.city),
          textColumn(lang('Manager', 'Meneja'), (place) => place.managerName),
          badgeColumn(WORDS.status(), (place) => statusLook(place.status ?? 'active')),
        ]}
      />
      <RegisterList<'role_assignment'>
        type="role_assignment"
        needs={['location']}
        heading={lang('Roles & access', 'Majukumu na ruhusa')}
        search={false}
        onRowClick={undefined}
        buttons={[newAction('roleAssignment', lang('Assign role', 'Toa jukumu'))]}
        empty={lang(
          'No role assignments yet. Assign a role to give a teammate access to a branch or location.',
          'Bado hakuna majukumu. Toa jukumu ili mwenzako aweze kutumia tawi au eneo.',
        )}
        rowActions={canManageRoles ? (assignment) => [assignmentAction(assignment)] : undefined}
        columns={[
          textColumn(lang('User', 'Mtumiaji'), (row) => row.userName || row.userId, { strong: true }),
          textColumn(lang('Role', 'Jukumu'), ({ roleKey }) =>
            roleName(roleCatalog.find(({ key }) => key === roleKey) ?? { key: roleKey }),
          ),
          textColumn(lang('Scope', 'Wigo'), (row) => label(row.scope ?? 'tenant')),
          textColumn(lang('Scope value', 'Mahali'), scopeValue),
          badgeColumn(WORDS.status(), (row) => statusLook(row.status ?? 'active')),
        ]}
      />
      <RecordList<FleetRole>
        heading={lang(`Role catalogue (${counted(count, 'role')})`, `Orodha ya majukumu (${count})`)}
        source={catalogue}
        moreActions={() => [
          canManageRoles && { label: lang('New role', 'Jukumu jipya'), run: () => openRoleBuilder({}) },
        ]}
        rowKey={(role) => role.key}
        search={false}
        emptyAction={false}
        empty={lang('Role catalogue unavailable.', 'Orodha ya majukumu haipatikani.')}
        rowActions={canManageRoles ? roleActions : undefined}
        columns={[
          textColumn(lang('Role', 'Jukumu'), roleName, { strong: true, detail: roleDescription }),
          textColumn(lang('Default scope', 'Wigo wa kawaida'), (role) => label(role.defaultScope ?? 'tenant')),
          textColumn(lang('Mode', 'Hali'), (role) => label(role.mode ?? 'all')),
          badgeColumn(WORDS.type(), roleKind),
        ]}
      />
    </>
  );
}

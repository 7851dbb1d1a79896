/*
 * Opens the dialogs and confirmed deletions that change hotel roles and who holds them. Roles and
 * assignments are stored together as one JSON text under a tenant-specific settings key, so a save
 * rereads the settings, applies a change function to the parsed store and writes the whole text
 * back. The two editors save through changeRoles directly. Deleting a role or an assignment goes
 * through takeRolesFrom, which closes the holders' hotel access before the store changes. Checks
 * that depend on other people's edits, such as a taken role name, run inside the change function
 * against the fresh store.
 */
import {
  HOTEL_TABS,
  type HotelRole,
  readRolesStore,
  type RoleAssignment,
  roleKeyFor,
  roleNamed,
  rolesSettingKey,
  type RolesStore,
} from '#contract/hotel/roles.ts';
import { lang } from '#core/language.ts';
import { fail, mapResult, type Result } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';
import { closeAppBefore, openAppTo } from '#features/team/app-access.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SearchSelectField } from '#ui/form/search-select-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { isAdmin, rolesStore } from '../frame/access.ts';
import { tabLabel } from '../frame/sections.ts';
import { staff } from '../hotel-data.ts';
import { roleName } from './role-words.ts';
import { scopes } from './scopes.ts';

/** Works on a fresh read, so that a colleague's changes survive. A text from `change` is why nothing is saved. */
async function changeRoles(change: (store: RolesStore) => RolesStore | string): Promise<Result> {
  // A failed reload is returned as it is, so nothing is computed from, or written over, settings
  // that could not be read.
  const settings = await tenantSettings.reload();
  if (!settings.ok) return settings;
  const key = rolesSettingKey(tenantId());
  const next = change(readRolesStore(settings.data[key]));
  // The store is written whole, so a change has to spread the parts it leaves alone: an entry
  // missing from `next` is deleted by this save.
  return typeof next === 'string' ? fail(next) : saveTenantSettings({ [key]: JSON.stringify(next) });
}

/**
 * Changes the store only after the users' hotel access has been closed. If closing fails, its
 * result is returned and the roles stay as they were. In the opposite order, a failure in the
 * second step would leave people without a role while the app was still open to them.
 */
async function takeRolesFrom(userIds: readonly string[], change: (store: RolesStore) => RolesStore): Promise<Result> {
  const closed = await closeAppBefore(userIds, 'hotel');
  return closed.ok ? changeRoles(change) : closed;
}

/**
 * The store keeps roles as an object keyed by role key, while the editor needs a list, so the
 * values are unpacked. Each role carries its own `key`, so nothing is lost by dropping the
 * object's keys.
 */
const readRoles = async () =>
  mapResult(await tenantSettings.reload(), (settings) => {
    const { roles } = readRolesStore(settings[rolesSettingKey(tenantId())]);
    return Object.values(roles);
  });

/**
 * A holder's id exists only as the key in `assignments`, so it is copied into each row to give the
 * dialog a field to match on. For example, `{ u7: { roleKey: 'auditor' } }` becomes `[{ roleKey:
 * 'auditor', userId: 'u7' }]`.
 */
const readAssignments = async () =>
  mapResult(await tenantSettings.reload(), (settings) => {
    const { assignments } = readRolesStore(settings[rolesSettingKey(tenantId())]);
    return Object.entries(assignments).map(([userId, held]) => ({ ...held, userId }));
  });

/**
 * Serves both as the starting values and as the mapper for the reread record, so both have the
 * same shape. Fields that are undefined become empty text. `assignedAt` is left out because saving
 * stamps it anew.
 */
function assignmentValues(held?: RoleAssignment & { userId: string }) {
  const { userId = '', roleKey = '', displayName = '', email = '' } = held ?? {};
  return { userId, roleKey, displayName, email };
}

/**
 * A new role starts as hotel-only with no tabs ticked. The boolean becomes 'yes' or 'no' because
 * the select works with the keys of `scopes`; submit turns it back with `scope === 'yes'`.
 */
function roleValues(role?: HotelRole) {
  const { name = '', hotelOnly = true, desc = '', tabs = [] } = role ?? {};
  return { name, scope: hotelOnly ? 'yes' : 'no', desc, tabs };
}

/**
 * Builds a new object from the entries that `isGone` rejects and leaves the input untouched. The
 * callback receives the value first and the key second, so a removal by key has to skip its first
 * parameter.
 */
function without<Value>(entries: Record<string, Value>, isGone: (value: Value, key: string) => boolean) {
  return Object.fromEntries(Object.entries(entries).filter(([key, value]) => !isGone(value, key)));
}

/**
 * With a role this edits it; without one it creates a new one. That choice also decides whether
 * the key is derived from the typed name and whether an existing key blocks the save.
 */
export function openRoleEditor(role?: HotelRole) {
  return openFormDialog({
    title: role ? lang('Edit role', 'Hariri jukumu') : lang('New role', 'Jukumu jipya'),
    size: 'large',
    initial: roleValues(role),
    record: editedRecord(readRoles, 'key', role, roleValues),
    // Only a new role's name is turned into a key, so only then must `roleKeyFor` return something
    // non-empty. A blank name passes here because the field's own `required` text covers it.
    validate: ({ name }) => ({
      name: !role && name.trim() && !roleKeyFor(name) && lang('Invalid role name', 'Jina la jukumu si sahihi'),
    }),
    submit: ({ name, scope, desc, tabs }) =>
      changeRoles((store) => {
        // An existing role keeps its key when it is renamed. Assignments point at the key, so
        // deriving it again from the new name would cut the holders off from their role.
        const key = role?.key ?? roleKeyFor(name);
        const stored = roleNamed(store, key);
        // For a new role, a hit means the name leads to a key already in use. Returning the text
        // stops the save, which would otherwise overwrite that role.
        if (stored && !role) return lang('A role with this name already exists', 'Jukumu lenye jina hili tayari lipo');
        // What the form does not offer comes from the stored role: `readonly` and `builtin` keep
        // their values, or are false for a new role. A built-in role keeps its stored name
        // whatever the form holds. Filtering HOTEL_TABS, rather than the ticked list, saves the
        // tabs in one fixed order and drops values that are not in it.
        const saved: HotelRole = {
          key,
          name: stored?.builtin ? stored.name : name.trim(),
          desc: desc.trim(),
          hotelOnly: scope === 'yes',
          readonly: stored?.readonly ?? false,
          tabs: HOTEL_TABS.filter((tab) => tabs.includes(tab)),
          builtin: stored?.builtin ?? false,
        };
        return { ...store, roles: { ...store.roles, [key]: saved } };
      }),
    success: lang('Role saved', 'Jukumu limehifadhiwa'),
    body: ({ fields }) => (
      <>
        <TextField
          label={WORDS.name()}
          field={fields.name}
          maxLength={80}
          readOnly={role?.builtin}
          required={lang('Role name is required', 'Jina la jukumu linahitajika')}
        />
        <SelectField<string> label={lang('Scope', 'Wigo')} field={fields.scope} options={scopes.options()} />
        <TextField label={WORDS.description()} field={fields.desc} maxLength={254} wide />
        <CheckboxGroupField<string>
          label={lang('Allowed tabs', 'Sehemu zinazoruhusiwa')}
          layout="grid"
          field={fields.tabs}
          options={HOTEL_TABS.map((value) => ({ value, label: tabLabel(value) }))}
          required={lang('Pick at least one allowed tab', 'Chagua angalau sehemu moja')}
          wide
        />
      </>
    ),
  });
}

export async function deleteRole({ key, name }: HotelRole): Promise<void> {
  if (!isAdmin()) {
    toast(lang('Only administrators can delete roles', 'Wasimamizi pekee wanaweza kufuta majukumu'), 'error');
    return;
  }
  // The ids are collected up front because takeRolesFrom closes access before it reads the store.
  // `flatMap` filters and maps in one pass: a holder yields a one-item array, anyone else an empty
  // one.
  const holders = Object.entries(rolesStore.value.assignments).flatMap(([userId, held]) =>
    held.roleKey === key ? [userId] : [],
  );
  await runRequest({
    confirm: {
      message: lang(
        `Delete role "${name}"? Assigned users will become unassigned.`,
        `Futa jukumu "${name}"? Waliopewa watabaki bila jukumu.`,
      ),
      danger: true,
    },
    // The role and its assignments leave in the same write, so the saved store does not keep
    // assignments that point at the deleted key.
    request: () =>
      takeRolesFrom(holders, (store) => ({
        ...store,
        roles: without(store.roles, (role) => role.key === key),
        assignments: without(store.assignments, ({ roleKey }) => roleKey === key),
      })),
    success: lang('Role deleted', 'Jukumu limefutwa'),
  });
}

function roleOptions() {
  // The suffix starts with a space because it is glued straight onto the name: a hotel-only role
  // called Night desk reads "Night desk (hotel-only)" in English.
  const hotelOnly = lang(' (hotel-only)', ' (hoteli pekee)');
  return Object.values(rolesStore.value.roles).map((role) => ({
    value: role.key,
    label: roleName(role) + (role.hotelOnly ? hotelOnly : ''),
  }));
}

export function openAssignmentEditor(held?: RoleAssignment & { userId: string }) {
  return openFormDialog({
    title: held
      ? lang('Edit assignment', 'Hariri jukumu la mtumiaji')
      : lang('Assign user to hotel role', 'Mpe mtumiaji jukumu la hoteli'),
    submitLabel: held ? lang('Update', 'Sasisha') : lang('Assign', 'Mpe jukumu'),
    initial: assignmentValues(held),
    record: editedRecord(readAssignments, 'userId', held, assignmentValues),
    description: held?.displayName,
    submit: ({ userId, roleKey, displayName, email }) =>
      changeRoles((store) => {
        // The role may have been deleted while the dialog was open. Without this check the user
        // would be saved with a key that leads to no role.
        if (!roleNamed(store, roleKey))
          return lang('Selected role no longer exists', 'Jukumu lililochaguliwa halipo tena');
        // Assignments are keyed by user id, so a person holds at most one role, and assigning
        // someone who already has one replaces the earlier entry. `assignedAt` is the time of the
        // latest save, edits included.
        const assignment = {
          roleKey,
          displayName: displayName.trim(),
          email: email.trim(),
          assignedAt: new Date().toISOString(),
        };
        return { ...store, assignments: { ...store.assignments, [userId]: assignment } };
      }),
    success: lang('Assignment saved', 'Jukumu la mtumiaji limehifadhiwa'),
    // Access is opened only once the role is stored, the mirror image of takeRolesFrom, which
    // closes access before the role goes.
    onSaved(_reply, { userId, roleKey }) {
      // A hotel-only role opens the hotel whatever is ticked.
      if (!roleNamed(rolesStore.value, roleKey)?.hotelOnly) void openAppTo(userId, 'hotel');
    },
    // The person can be picked only for a new assignment. The user id is the storage key, so
    // changing it during an edit would add a second entry and leave the first in place. Picking
    // someone fills in the display name and clears the email, which may belong to the person
    // picked before.
    body: ({ fields, set }) => (
      <>
        {!held && (
          <SearchSelectField
            label={lang('Team member', 'Mfanyakazi')}
            field={fields.userId}
            options={(staff.data ?? []).map(({ userId, fullName }) => ({ value: userId, label: fullName }))}
            madeFrom={staff}
            ofPeople
            onSelect={({ label }) => set({ displayName: label, email: '' })}
            required={lang('Choose a team member', 'Chagua mfanyakazi')}
          />
        )}
        <SelectField
          label={lang('Role', 'Jukumu')}
          field={fields.roleKey}
          options={roleOptions()}
          required={lang('Pick a role', 'Chagua jukumu')}
        />
        <TextField
          label={lang('Display name', 'Jina la kuonyesha')}
          field={fields.displayName}
          placeholder="Asha Mrisho"
          maxLength={120}
        />
        <TextField
          label={lang('Email (optional)', 'Barua pepe (si lazima)')}
          field={fields.email}
          placeholder="asha@example.com"
          maxLength={254}
        />
      </>
    ),
  });
}

export async function removeAssignment(userId: string): Promise<void> {
  if (!isAdmin()) {
    toast(
      lang('Only administrators can remove assignments', 'Wasimamizi pekee wanaweza kuondoa majukumu ya watumiaji'),
      'error',
    );
    return;
  }
  await runRequest({
    confirm: { message: lang('Remove this role assignment?', 'Ondoa jukumu la mtumiaji huyu?'), danger: true },
    // Only this user's entry is dropped and the role itself stays. If the entry is already gone
    // from the fresh store, the filter matches nothing and the other assignments are written back
    // as they were.
    request: () =>
      takeRolesFrom([userId], (store) => ({
        ...store,
        assignments: without(store.assignments, (_, key) => key === userId),
      })),
    success: lang('Assignment removed', 'Jukumu la mtumiaji limeondolewa'),
  });
}

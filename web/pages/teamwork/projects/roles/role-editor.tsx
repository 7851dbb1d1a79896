/*
 * Edits the custom project roles, which live as one list inside the tenant's project settings.
 * Saving a role therefore means reading all the settings, putting the role into its list and
 * writing the whole object back. The editor turns a role into form values, checks a new key
 * against those in use and passes the finished role through that chain. A save can succeed while
 * the server still reports rejected roles, so the closing message has two forms.
 */
import { normalKey } from '#contract/auth/role-access.ts';
import { projectName } from '#contract/teamwork/project-name.ts';
import {
  type ProjectPermission,
  type ProjectRole,
  projectRoles,
  type ProjectSettings,
} from '#contract/teamwork/project-roles.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField, SwitchField } from '#ui/form/tick-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { projects, projectSettings } from '../project-data.ts';
import { refusedAs } from '../project-forms.tsx';

const catalog = companyData.list('GET /teamwork/projects/catalog', 'permissions?', { bare: true });

/**
 * Turns the permission keys into words for the checkboxes in `PermissionsField`. Which permissions
 * are offered is decided by the catalog, not by this list.
 */
export const permissionNames = vocabulary<ProjectPermission>({
  view_projects: ['See projects', 'Kuona miradi'],
  manage_projects: ['Create and edit projects', 'Kuunda na kuhariri miradi'],
  edit_plan: ['Edit the plan', 'Kuhariri mpango'],
  view_cost: ['See cost and profit', 'Kuona gharama na faida'],
  set_budget: ['Set prices and budget', 'Kuweka bei na bajeti'],
  tag_cost: ['Move cost between projects', 'Kuhamisha gharama'],
  view_claims: ['See claims', 'Kuona madai'],
  record_measurement: ['Record work on site', 'Kurekodi kazi za eneo'],
  certify: ['Certify claims', 'Kuthibitisha madai'],
  approve_variation: ['Approve changes', 'Kuidhinisha mabadiliko'],
  view_diary: ['See the daily log', 'Kuona kumbukumbu za siku'],
  manage_resources: ['Manage people and equipment', 'Kusimamia watu na vifaa'],
});

/**
 * A function, so the label follows the current language each time it is asked for.
 */
export const limitLabel = () => lang('Approval limit', 'Kikomo cha idhini');

/**
 * Settings missing from the reply become an empty object, so callers can destructure them without
 * a check.
 */
export const readSettings = async () =>
  mapResult(await companyData.call('GET /teamwork/projects/settings'), ({ settings = {} }) => settings);

/** The whole object goes back, so it is read afresh first. */
export async function changeSettings(change: (settings: ProjectSettings) => ProjectSettings) {
  // If this read fails, its result is returned and nothing is written; going on without the stored
  // settings would send back an object that lacks them. `change` returns just the keys it alters:
  // given stored `customRoles` and other keys, returning `customRoles` alone replaces that list
  // and keeps the rest.
  const stored = await readSettings();
  if (!stored.ok) return stored;
  return companyData.call('PUT /teamwork/projects/settings', {
    body: { settings: { ...stored.data, ...change(stored.data) } },
  });
}

const readRoles = async () => mapResult(await readSettings(), ({ customRoles = [] }) => customRoles);

/**
 * `isConfined` tells a missing project list from an empty one: no list means not confined, while
 * [] is truthy and means confined with nothing chosen. `active` is true unless the role says
 * false, so a role without the key counts as active.
 */
function roleValues(role?: ProjectRole) {
  return {
    key: role?.key ?? '',
    label: role?.label ?? '',
    permissions: role?.permissions ?? [],
    isConfined: Boolean(role?.projects),
    chosen: role?.projects ?? [],
    limit: role?.approvalLimitTzs ?? null,
    active: role?.active !== false,
  };
}

/**
 * Replaces a role in place, keeping the order, or appends it if no key is equal. The merge lets
 * keys absent from `role` survive: a stored limit of 500 stays when the new role has no
 * `approvalLimitTzs`, but is overwritten when it has 0.
 */
function withRole(roles: ProjectRole[], role: ProjectRole): ProjectRole[] {
  if (roles.every(({ key }) => key !== role.key)) return [...roles, role];
  return roles.map((stored) => (stored.key === role.key ? { ...stored, ...role } : stored));
}

function PermissionsField({ field }: { field: Field<string[]> }) {
  return (
    <Loaded resource={catalog}>
      {(offered) => {
        // The catalog may list a permission as a plain string or as an object with a key; both are
        // reduced to the key here.
        const keys = offered.map((permission) => (typeof permission === 'string' ? permission : permission.key));
        return (
          <CheckboxGroupField<string>
            field={field}
            label={lang('Permissions', 'Ruhusa')}
            layout="grid"
            wide
            options={keys.map((value) => ({ value, label: permissionNames.label(value) }))}
          />
        );
      }}
    </Loaded>
  );
}

/**
 * Without `stored` it creates a role and guards against a key already in use; with it, that check
 * is skipped, since the role's own key is among the taken ones.
 */
export async function openRoleEditor(stored?: ProjectRole): Promise<void> {
  const required = lang('A role needs a key and a label.', 'Jukumu linahitaji ufunguo na jina.');
  const inUse = lang('Another role has this key.', 'Jukumu jingine lina ufunguo huu.');
  // Starts with the keys of the built-in roles. `take` then adds the custom ones, first from
  // settings already loaded and, for a new role, from a fresh read in the background. The set is
  // looked up at each validation, so keys that arrive late still count.
  const takenKeys = new Set(Object.keys(projectRoles.roles));
  const take = (roles: readonly ProjectRole[] = []) => roles.forEach(({ key }) => takenKeys.add(normalKey(key)));
  take(projectSettings.data?.settings?.customRoles);
  // A colleague may have added one since. Read before the first save, since that may be stored without its reply.
  if (!stored) void readRoles().then((read) => read.ok && take(read.data));
  const saved = await openFormDialog({
    title: stored ? lang('Edit role', 'Hariri jukumu') : lang('New role', 'Jukumu jipya'),
    size: 'large',
    initial: roleValues(stored),
    record: editedRecord(readRoles, 'key', stored, roleValues),
    // Whoever holds the other role would have this one in its place.
    validate: ({ key }) => ({ key: !stored && takenKeys.has(normalKey(key)) && inUse }),
    submit({ key, label, permissions, isConfined, chosen, limit, active }) {
      // `projects` is always present: undefined when not confined, which overrides a stored list
      // in the merge and so lifts the confinement. The limit is left out when blank, so the stored
      // one remains. 0 is not null and is sent.
      const role = {
        key: key.trim(),
        label: label.trim(),
        permissions,
        active,
        projects: isConfined ? chosen : undefined,
        ...(limit !== null && { approvalLimitTzs: limit }),
      };
      return changeSettings(({ customRoles = [] }) => ({ customRoles: withRole(customRoles, role) }));
    },
    failure: refusedAs(lang('Could not save the role', 'Imeshindwa kuhifadhi jukumu')),
    body: ({ fields }) => (
      <>
        <TextField id="pmroLabel" field={fields.label} label={WORDS.name()} required={required} autoFocus />
        <TextField
          id="pmroKey"
          field={fields.key}
          label={lang('Key', 'Ufunguo')}
          placeholder="site_clerk"
          required={required}
        />
        <PermissionsField field={fields.permissions} />
        <MoneyField
          id="pmroLimit"
          field={fields.limit}
          label={limitLabel()}
          hint={lang(
            '0 is no limit. Left blank, it stays as it is.',
            '0 ni bila kikomo. Ukiacha wazi, kinabaki kilivyo.',
          )}
          nullable
        />
        <CheckboxField
          id="pmroConfine"
          field={fields.isConfined}
          label={lang('Confine to chosen projects', 'Kwa miradi iliyochaguliwa tu')}
          wide
        />
        {fields.isConfined.value && (
          <CheckboxGroupField<string>
            id="pmroProjects"
            field={fields.chosen}
            label={lang('Projects', 'Miradi')}
            layout="column"
            wide
            options={projects.value.map((project) => ({ value: project.projectId, label: projectName(project) }))}
          />
        )}
        <SwitchField id="pmroActive" field={fields.active} label={lang('Active', 'Linatumika')} wide />
      </>
    ),
  });
  // Nothing comes back when the dialog is closed without saving, and no message is due.
  if (!saved) return;
  const { rejected = [] } = saved;
  if (rejected.length === 0) return toast(lang('Role saved.', 'Jukumu limehifadhiwa.'));
  // Gives each fault as key and reason, so two of them read like 'clerk (reason), foreman
  // (reason)'. The tone is 'error' although the save went through, because some role needs
  // attention.
  const faults = rejected.map(({ key, reason }) => `${key} (${reason})`).join(', ');
  toast(
    lang(
      `Saved, but ${rejected.length} role(s) had a problem: ${faults}`,
      `Imehifadhiwa, lakini majukumu ${rejected.length} yana tatizo: ${faults}`,
    ),
    'error',
  );
}

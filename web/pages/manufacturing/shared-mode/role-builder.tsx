/*
 * Opens the form that makes or edits one of the company's own roles and saves it into the mode's
 * settings. The role, or nothing for a new one, is turned into form values, and on submit these go
 * to either an append or a merge. Both run as a function inside the settings patch, so they work
 * on the list just read from the server and not on the page's copy. The page's copy serves only
 * the check for a taken name.
 */
import { flowsOfTabs, newRoleKey } from '#contract/manufacturing/shared-mode/mode-access.ts';
import type { ModeRole } from '#contract/manufacturing/shared-mode/mode-settings.ts';
import { isSameName } from '#contract/name-key.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import {
  RoleFields,
  type RoleOffer,
  type RoleValues,
  roleValues,
  TickList,
} from '#features/role-scope/role-fields.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { locationFullName } from '../locations/location-words.ts';
import { locations } from '../locations/locations.ts';
import type { ModeRoles } from './mode-roles.ts';
import { withRoleChanges } from './role-changes.ts';

export interface RoleChoices extends RoleOffer {
  /** Where the mode has places of its own, in place of the page's locations. */
  sites?: Option[];
  /**
   * Shows the field for the approval ceiling in kg.
   */
  hasCeiling?: boolean;
  /** A new role is given the permission that each of its forms needs. */
  grantsFormPermissions?: boolean;
}

/**
 * An empty list of locations sets no limit of place, and a ceiling of null means there is none.
 */
type Values = RoleValues & { locations: string[]; approvalLimitKg: number | null };

/**
 * Goes by the ticked forms or, when none is ticked, by the forms that belong to the ticked tabs. A
 * form without an entry in flowPermission adds nothing.
 */
function neededPermissions({ rules }: ModeRoles, { flows, tabs }: Values): string[] {
  return (flows.length > 0 ? flows : flowsOfTabs(rules, tabs)).flatMap((flow) => rules.flowPermission[flow] ?? []);
}

/**
 * Turns form values into what is stored. A ceiling of null or 0 becomes undefined, so 0 means no
 * ceiling and not a ban on every approval. An edit passes both its sides through here, so a stray
 * space around the name does not count as a change.
 */
const grantsIn = (values: Values) => ({
  ...values,
  label: values.label.trim(),
  approvalLimitKg: values.approvalLimitKg || undefined,
});

/**
 * The Set drops a permission that was both ticked and needed by a form. The key is made inside the
 * patch, against the roles stored at that moment, and is spread last together with the joined
 * permissions so that they win over the form's values.
 */
function addRole(roles: ModeRoles, choices: RoleChoices, values: Values) {
  const granted = choices.grantsFormPermissions ? neededPermissions(roles, values) : [];
  const permissions = [...new Set([...values.permissions, ...granted])];
  return roles.settings.patch(({ customRoles }) => {
    const stored = customRoles ?? [];
    const key = newRoleKey(roles.rules, values.label, stored);
    return { customRoles: [...stored, { ...grantsIn(values), key, permissions }] };
  });
}

/**
 * Writes only the fields that differ between shown and values. If the role is gone, findIndex
 * gives -1 and all[-1] is undefined, so the text is returned and nothing is saved; without that
 * check, with(-1, …) would overwrite the last role in the list.
 */
function changeRole(roles: ModeRoles, role: string, shown: Values, values: Values) {
  return roles.settings.patch(({ customRoles }) => {
    const all = customRoles ?? [];
    const place = all.findIndex(({ key }) => key === role);
    const stored = all[place];
    if (!stored) return lang('This role has since been deleted.', 'Jukumu hili limeshafutwa.');
    return { customRoles: all.with(place, withRoleChanges(stored, grantsIn(shown), grantsIn(values))) };
  });
}

export function openRoleBuilder(roles: ModeRoles, choices: RoleChoices, edited?: ModeRole): void {
  // The edited role is left out by its key, so it may keep its own name. For a new role there is
  // no such key and each role is compared.
  const isTaken = (label: string) =>
    roles.customRoles().some((role) => role.key !== edited?.key && isSameName(role.label, label));
  // A role without a list of permissions holds all but one, and must not lose them by being opened and saved.
  const implied = choices.permissions.map(({ value }) => value).filter((key) => key !== roles.rules.certifyPermission);
  // The role is spread after the implied permissions, so a list of its own replaces them.
  const valuesOf = (role?: ModeRole): Values => ({
    ...roleValues(role && { permissions: implied, ...role }),
    locations: role?.locations ?? [],
    approvalLimitKg: role?.approvalLimitKg || null,
  });
  const readRoles = async () =>
    mapResult(await roles.settings.resource.reload({ quietly: true }), ({ customRoles }) => customRoles ?? []);
  // Only a missing list falls back to the page's locations; an empty one given by the mode stays
  // empty.
  const sites = choices.sites ?? locations().map((place) => ({ value: place.id, label: locationFullName(place) }));
  void openFormDialog({
    title: edited ? lang('Edit role', 'Hariri jukumu') : lang('New role', 'Jukumu jipya'),
    description: lang(
      'Actions and reports left unticked follow from the screens. With no site ticked, the role works everywhere.',
      'Vitendo na ripoti zisizowekewa alama hufuata skrini zilizochaguliwa. Bila eneo, jukumu hufanya kazi kila mahali.',
    ),
    size: 'large',
    initial: valuesOf(edited),
    record: editedRecord(readRoles, 'key', edited, valuesOf),
    validate: ({ label }) => ({
      label: isTaken(label) && lang('Another role has this name.', 'Jukumu lingine lina jina hili.'),
    }),
    submit: (values, stored) =>
      edited ? changeRole(roles, edited.key, stored, values) : addRole(roles, choices, values),
    failure: {
      codes: {
        role_required: lang(
          'Only a manager/admin can change roles.',
          'Ni meneja au msimamizi pekee anayeweza kubadilisha majukumu.',
        ),
      },
    },
    success: lang('Role saved.', 'Jukumu limehifadhiwa.'),
    // When RoleFields replaces the values through set, the sites and the ceiling are emptied with
    // them, so none is left over from the earlier choice.
    body: ({ fields, set }) => (
      <RoleFields
        fields={fields}
        set={(started) => set({ ...started, locations: [], approvalLimitKg: null })}
        offer={choices}
      >
        <TickList title={lang('Sites', 'Maeneo')} field={fields.locations} options={sites} />
        {choices.hasCeiling && (
          <NumberField
            nullable
            min={0}
            suffix="kg"
            label={lang('Approval ceiling', 'Kikomo cha idhini')}
            field={fields.approvalLimitKg}
          />
        )}
      </RoleFields>
    ),
  });
}

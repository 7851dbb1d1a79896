import { flowsOfTabs, newRoleKey } from '#contract/manufacturing/shared-mode/mode-access.ts';
import type { ModeRole } from '#contract/manufacturing/shared-mode/mode-settings.ts';
import { lang } from '#core/language.ts';
import {
  RoleFields,
  type RoleOffer,
  type RoleValues,
  roleValues,
  TickList,
} from '#features/role-scope/role-fields.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { locationFullName } from '../locations/location-words.ts';
import { locations } from '../locations/locations.ts';
import type { ModeRoles } from './mode-roles.ts';

export interface RoleChoices extends RoleOffer {
  /** Where the mode has places of its own, in place of the page's locations. */
  sites?: Option[];
  hasCeiling?: boolean;
  /** A new role is given the permission that each of its forms needs. */
  grantsFormPermissions?: boolean;
}

type Values = RoleValues & { locations: string[]; approvalLimitKg: number | null };

function neededPermissions({ rules }: ModeRoles, { flows, tabs }: Values): string[] {
  return (flows.length > 0 ? flows : flowsOfTabs(rules, tabs)).flatMap((flow) => rules.flowPermission[flow] ?? []);
}

function saveRole(roles: ModeRoles, choices: RoleChoices, values: Values, edited?: ModeRole) {
  const granted = choices.grantsFormPermissions && !edited ? neededPermissions(roles, values) : [];
  return roles.settings.patch(({ customRoles }) => {
    const stored = customRoles ?? [];
    const role: ModeRole = {
      ...edited,
      ...values,
      key: edited?.key ?? newRoleKey(roles.rules, values.label, stored),
      label: values.label.trim(),
      permissions: [...new Set([...values.permissions, ...granted])],
      approvalLimitKg: values.approvalLimitKg || undefined,
    };
    const place = stored.findIndex(({ key }) => key === role.key);
    return { customRoles: place < 0 ? [...stored, role] : stored.with(place, role) };
  });
}

export function openRoleBuilder(roles: ModeRoles, choices: RoleChoices, edited?: ModeRole): void {
  const isTaken = (label: string) =>
    roles
      .customRoles()
      .some((role) => role.key !== edited?.key && role.label?.toLowerCase() === label.trim().toLowerCase());
  // A role without a list of permissions holds all but one, and must not lose them by being opened and saved.
  const implied = choices.permissions.map(({ value }) => value).filter((key) => key !== roles.rules.certifyPermission);
  const sites = choices.sites ?? locations().map((place) => ({ value: place.id, label: locationFullName(place) }));
  void openFormDialog({
    title: edited ? lang('Edit role', 'Hariri jukumu') : lang('New role', 'Jukumu jipya'),
    description: lang(
      'Actions and reports left unticked follow from the screens. With no site ticked, the role works everywhere.',
      'Vitendo na ripoti zisizowekewa alama hufuata skrini zilizochaguliwa. Bila eneo, jukumu hufanya kazi kila mahali.',
    ),
    size: 'large',
    initial: {
      ...roleValues(edited && { permissions: implied, ...edited }),
      locations: edited?.locations ?? [],
      approvalLimitKg: edited?.approvalLimitKg || null,
    },
    validate: ({ label }) => ({
      label: isTaken(label) && lang('Another role has this name.', 'Jukumu lingine lina jina hili.'),
    }),
    submit: (values) => saveRole(roles, choices, values, edited),
    failure: {
      codes: {
        role_required: lang(
          'Only a manager/admin can change roles.',
          'Meneja/admin pekee ndiye anaweza kubadili majukumu.',
        ),
      },
    },
    success: lang('Role saved.', 'Jukumu limehifadhiwa.'),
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

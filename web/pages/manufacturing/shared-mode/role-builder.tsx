import { flowsOfTabs, newRoleKey } from '#contract/manufacturing/shared-mode/mode-access.ts';
import type { ModeRole } from '#contract/manufacturing/shared-mode/mode-settings.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import type { Option } from '#ui/form/options.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { locationFullName } from '../locations/location-words.ts';
import { locations } from '../locations/locations.ts';
import type { ModeRoles } from './mode-roles.ts';

/** What a mode's custom roles can be given, in the page's language. */
export interface RoleChoices {
  /** Listed under their `group`. */
  permissions: Option[];
  tabs: Option[];
  flows: Option[];
  reports: Option[];
  kpis: Option[];
  /** Where the mode has places of its own, in place of the page's locations. */
  sites?: Option[];
  /** The built-in roles that can be started from. */
  clonable: readonly string[];
  cloneOf: (key: string) => Pick<ModeRole, 'permissions' | 'tabs' | 'flows' | 'reports' | 'kpis'>;
  hasCeiling?: boolean;
  /** A new role is given the permission that each of its forms needs. */
  grantsFormPermissions?: boolean;
}

type Values = Required<Omit<ModeRole, 'key' | 'approvalLimitKg'>> & { approvalLimitKg: number | null };

function valuesOf(role: Partial<ModeRole>): Values {
  const { label = '', description = '', basedOn = '', active = true, approvalLimitKg } = role;
  const { permissions = [], tabs = [], flows = [], reports = [], kpis = [], locations: sites = [] } = role;
  return {
    label,
    description,
    basedOn,
    active,
    permissions,
    tabs,
    flows,
    reports,
    kpis,
    locations: sites,
    approvalLimitKg: approvalLimitKg || null,
  };
}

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

function RoleFields({ roles, choices, form }: { roles: ModeRoles; choices: RoleChoices; form: FormState<Values> }) {
  const { fields } = form;
  function clone(key: string) {
    const { label, description } = form.values;
    form.set(
      valuesOf({ ...choices.cloneOf(key), basedOn: key, label: label.trim() || roles.labelOf(key), description }),
    );
  }
  const checklist = (
    name: 'tabs' | 'flows' | 'reports' | 'kpis' | 'locations',
    options: Option[],
    label: string,
    hint?: string,
  ) =>
    options.length > 0 && (
      <CheckboxGroupField wide layout="grid" label={label} hint={hint} options={options} field={fields[name]} />
    );
  const sites = choices.sites ?? locations().map((place) => ({ value: place.id, label: locationFullName(place) }));
  return (
    <>
      <TextField autoFocus required label={WORDS.name()} field={fields.label} />
      <SelectField
        label={lang('Start from', 'Anzia')}
        placeholder={lang('A built-in role', 'Jukumu lililopo')}
        options={choices.clonable.map((value) => ({ value, label: roles.labelOf(value) }))}
        value={fields.basedOn.value}
        onChange={clone}
      />
      <TextField wide label={WORDS.description()} field={fields.description} />
      <FieldSet legend={lang('Permissions', 'Ruhusa')}>
        {[...Map.groupBy(choices.permissions, ({ group }) => group)].map(([group, options]) => (
          <CheckboxGroupField key={group} layout="column" label={group} options={options} field={fields.permissions} />
        ))}
      </FieldSet>
      {checklist('tabs', choices.tabs, lang('Screens', 'Skrini'))}
      {checklist(
        'flows',
        choices.flows,
        lang('Actions', 'Vitendo'),
        lang(
          'With none ticked, it records whatever its screens do.',
          'Usipochagua, hurekodi yote yaliyo kwenye skrini zake.',
        ),
      )}
      {checklist(
        'reports',
        choices.reports,
        WORDS.reports(),
        lang('With none ticked, it gets the reports of its own work.', 'Usipochagua, hupata ripoti za kazi zake.'),
      )}
      {checklist('kpis', choices.kpis, lang('Dashboard figures', 'Takwimu za dashibodi'))}
      {checklist(
        'locations',
        sites,
        lang('Sites', 'Maeneo'),
        lang('With none ticked, it works everywhere.', 'Usipochagua, hufanya kazi kila mahali.'),
      )}
      {choices.hasCeiling && (
        <NumberField
          nullable
          min={0}
          suffix="kg"
          label={lang('Approval ceiling', 'Kikomo cha idhini')}
          field={fields.approvalLimitKg}
        />
      )}
      <SwitchField
        label={lang('Active', 'Linatumika')}
        hint={lang('A suspended role keeps only the overview.', 'Jukumu lililosimamishwa hubaki na muhtasari tu.')}
        field={fields.active}
      />
    </>
  );
}

export function openRoleBuilder(roles: ModeRoles, choices: RoleChoices, edited?: ModeRole): void {
  const isTaken = (label: string) =>
    roles
      .customRoles()
      .some((role) => role.key !== edited?.key && role.label?.toLowerCase() === label.trim().toLowerCase());
  // A role without a list of permissions holds all but one, and must not lose them by being opened and saved.
  const implied = choices.permissions.map(({ value }) => value).filter((key) => key !== roles.rules.certifyPermission);
  void openFormDialog({
    title: edited ? lang('Edit role', 'Hariri jukumu') : lang('New role', 'Jukumu jipya'),
    size: 'large',
    initial: valuesOf(edited ? { permissions: implied, ...edited } : {}),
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
    body: (form) => <RoleFields roles={roles} choices={choices} form={form} />,
  });
}

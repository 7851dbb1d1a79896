import { type CustomFirmRole, firmRoles } from '#contract/attorneys/practice-roles.ts';
import { now } from '#contract/clock.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { CheckboxGroupField } from '#ui/form/choice-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField, SwitchField } from '#ui/form/tick-field.tsx';
import { firmKpi } from '../figures/firm-kpis.ts';
import { firm, firmSettings } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { Fold } from '../fold.tsx';
import { reportLook } from '../reports/report-names.ts';
import { REPORT_RULES } from '../reports/report-rules.ts';
import { EVERY_KPI } from '../roles/kpi-choice.ts';
import { ROLE_KPI_PRESETS } from '../roles/role-tables.ts';
import { reportAllowed, roleViewOf } from '../roles/role-view.ts';
import { flowNames, PERMISSION_GROUPS, permissionNames, presetOptions, SCREENS } from './role-words.ts';

const ALWAYS_PERMS: readonly string[] = firmRoles.always ?? [];

function valuesOf(role: Partial<CustomFirmRole>) {
  const {
    label = '',
    description = '',
    basedOn = '',
    active = true,
    tabs = [],
    flows = [],
    reports = [],
    kpis = [],
  } = role;
  return {
    label,
    description,
    basedOn,
    active,
    tabs,
    flows,
    reports,
    kpis,
    permissions: [...(role.permissions ?? [])],
  };
}

function clonePreset(key: string, typedName: string) {
  const view = roleViewOf({ roles: [], ownPermissions: [], viewAs: key, settings: {} });
  if (!view.preset) return {};
  return {
    label: typedName || (presetOptions().find(({ value }) => value === key)?.label ?? ''),
    permissions: (view.permissions ?? []).filter((permission) => !ALWAYS_PERMS.includes(permission)),
    tabs: view.tabs.filter((tab) => tab in SCREENS),
    flows: [...view.flows],
    reports: REPORT_RULES.filter((rule) => reportAllowed(view, rule)).map((rule) => rule.key),
    kpis: ROLE_KPI_PRESETS[view.preset],
  };
}

/** The list is read again first, so that it is never saved from a copy that failed to load or has aged. */
export async function changeRoles(change: (roles: CustomFirmRole[]) => CustomFirmRole[]) {
  const settings = await firmSettings.reload({ quietly: true });
  if (!settings.ok) return settings;
  return firm.call('PATCH /attorneys/settings', { body: { customRoles: change(settings.data.customRoles ?? []) } });
}

function Permissions({ field }: { field: Field<string[]> }) {
  const tick = (key: string, isTicked: boolean) =>
    (field.value = isTicked ? [...field.value, key] : field.value.filter((held) => held !== key));
  return (
    <>
      {PERMISSION_GROUPS.map(([english, swahili, keys]) => (
        <FieldSet key={english} legend={lang(english, swahili)}>
          {keys.map((key) => {
            const isAlwaysOn = ALWAYS_PERMS.includes(key);
            return (
              <CheckboxField
                key={key}
                label={permissionNames.label(key)}
                hint={isAlwaysOn && lang('Every employee — always on', 'Kila mfanyakazi — imewashwa daima')}
                disabled={isAlwaysOn}
                value={isAlwaysOn || field.value.includes(key)}
                onChange={(isTicked) => tick(key, isTicked)}
              />
            );
          })}
        </FieldSet>
      ))}
    </>
  );
}

function TickList({
  title,
  field,
  options,
}: {
  title: string;
  field: Field<string[]>;
  options: { value: string; label: string }[];
}) {
  return (
    <Fold title={title} meta={`${field.value.length}/${options.length}`}>
      <CheckboxGroupField layout="grid" aria-label={title} field={field} options={options} />
    </Fold>
  );
}

export function openRoleBuilder(stored?: CustomFirmRole) {
  const key = stored?.key ?? `att_role_${Date.now().toString(36)}${Math.random().toString(36).slice(2, 5)}`;
  return openFormDialog({
    size: 'large',
    title: stored ? lang('Edit role', 'Hariri jukumu') : lang('Create role', 'Unda jukumu'),
    description: lang(
      'Flows, reports and figures left unticked follow from the screens.',
      'Kazi, ripoti na takwimu zisizowekewa alama hufuata skrini zilizochaguliwa.',
    ),
    initial: valuesOf(stored ?? {}),
    validate: ({ tabs, permissions }) =>
      tabs.length + permissions.length === 0 &&
      lang('Give the role at least one screen or one permission.', 'Lipe jukumu angalau skrini moja au ruhusa moja.'),
    submit({ label, description, basedOn, ...grants }) {
      const updatedAt = now().toISOString();
      const texts = { label: label.trim(), description: description.trim(), basedOn: basedOn || undefined };
      const role = { ...grants, ...texts, key, updatedAt, createdAt: stored?.createdAt ?? updatedAt };
      return changeRoles((roles) =>
        roles.some((one) => one.key === key) ? roles.map((one) => (one.key === key ? role : one)) : [...roles, role],
      );
    },
    success: lang('Role saved.', 'Jukumu limehifadhiwa.'),
    failure: firmFailure(),
    body: ({ fields, set }) => (
      <>
        <TextField
          field={fields.label}
          label={lang('Role name', 'Jina la jukumu')}
          required={lang('Role name is required.', 'Jina la jukumu linahitajika.')}
        />
        <SelectField
          field={fields.basedOn}
          label={lang('Start from', 'Anzia kwa')}
          placeholder={lang('A built-in role…', 'Jukumu lililopo…')}
          options={presetOptions()}
          onChange={(preset) => set(clonePreset(preset, fields.label.value))}
        />
        <TextField wide field={fields.description} label={WORDS.description()} />
        <SwitchField wide field={fields.active} label={lang('Active', 'Linatumika')} />
        <TickList
          title={lang('Screens', 'Skrini')}
          field={fields.tabs}
          options={Object.entries(SCREENS).map(([value, words]) => ({ value, label: lang(...words) }))}
        />
        <Fold title={lang('Permissions', 'Ruhusa')} meta={String(fields.permissions.value.length)}>
          <Permissions field={fields.permissions} />
        </Fold>
        <TickList title={lang('Flows', 'Kazi za kuanzisha')} field={fields.flows} options={flowNames.options()} />
        <TickList
          title={WORDS.reports()}
          field={fields.reports}
          options={REPORT_RULES.map((rule) => ({ value: rule.key, label: reportLook(rule.key).label }))}
        />
        <TickList
          title={lang('Dashboard figures', 'Takwimu za dashibodi')}
          field={fields.kpis}
          options={EVERY_KPI.map((value) => ({ value, label: lang(...firmKpi(value, 'dashboard').label) }))}
        />
      </>
    ),
  });
}

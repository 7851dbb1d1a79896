/*
 * Creates and edits a firm's custom roles in a form dialog. The form's choices come from
 * roleOffer, and grantsOf works out what a preset would tick. Saving goes through changeRoles,
 * which rereads the settings, applies a change to the fresh list and sends the whole list back.
 */
import { type CustomFirmRole, firmRoles } from '#contract/attorneys/practice-roles.ts';
import { now } from '#contract/clock.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { RoleFields, type RoleOffer, roleValues } from '#features/role-scope/role-fields.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { FIRM_KPIS } from '../figures/firm-kpis.ts';
import { firm, firmSettings } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { reportLook } from '../reports/report-names.ts';
import { REPORT_RULES } from '../reports/report-rules.ts';
import { EVERY_KPI } from '../roles/kpi-choice.ts';
import { ROLE_KPI_PRESETS } from '../roles/role-tables.ts';
import { reportAllowed, roleViewOf } from '../roles/role-view.ts';
import { flowNames, PERMISSION_GROUPS, permissionNames, presetOptions, SCREENS } from './role-words.ts';

const ALWAYS_PERMS: readonly string[] = firmRoles.always ?? [];

/**
 * Asks for the view of the preset alone, with no roles, own permissions or settings mixed in, and
 * reads its grants from that. Permissions every employee has are left out because the form shows
 * them as disabled, and tabs are kept only if SCREENS can offer them.
 */
function grantsOf(preset: string) {
  const view = roleViewOf({ roles: [], ownPermissions: [], viewAs: preset, settings: {} });
  return {
    permissions: (view.permissions ?? []).filter((permission) => !ALWAYS_PERMS.includes(permission)),
    tabs: view.tabs.filter((tab) => tab in SCREENS),
    flows: [...view.flows],
    reports: REPORT_RULES.filter((rule) => reportAllowed(view, rule)).map((rule) => rule.key),
    kpis: view.preset && ROLE_KPI_PRESETS[view.preset],
  };
}

const roleOffer = (): RoleOffer => ({
  permissions: PERMISSION_GROUPS.flatMap(([english, swahili, keys]) =>
    keys.map((value) => {
      const disabled = ALWAYS_PERMS.includes(value);
      const sub = disabled ? lang('Every employee — always on', 'Kila mfanyakazi — imewashwa daima') : undefined;
      return { group: lang(english, swahili), value, label: permissionNames.label(value), sub, disabled };
    }),
  ),
  tabs: Object.entries(SCREENS).map(([value, words]) => ({ value, label: lang(...words) })),
  flows: flowNames.options(),
  reports: REPORT_RULES.map(({ key }) => ({ value: key, label: reportLook(key).label })),
  kpis: EVERY_KPI.map((value) => ({ value, label: lang(...FIRM_KPIS[value].label) })),
  presets: presetOptions(),
  grantsOf,
});

/** The list is read again first, so that it is never saved from a copy that failed to load or has aged. */
export async function changeRoles(change: (roles: CustomFirmRole[]) => CustomFirmRole[]) {
  const settings = await firmSettings.reload({ quietly: true });
  // A failed reload is returned as the outcome, so change never runs and nothing is sent.
  if (!settings.ok) return settings;
  return firm.call('PATCH /attorneys/settings', { body: { customRoles: change(settings.data.customRoles ?? []) } });
}

const readRoles = async () =>
  mapResult(await firmSettings.reload({ quietly: true }), ({ customRoles = [] }) => customRoles);

export function openRoleBuilder(stored?: CustomFirmRole) {
  // Fixed once per opening, outside submit, so saving again after a failure reuses the same key
  // and replaces the role instead of adding a second one. New keys join the time in base 36 with
  // up to three random characters.
  const key = stored?.key ?? `att_role_${Date.now().toString(36)}${Math.random().toString(36).slice(2, 5)}`;
  return openFormDialog({
    size: 'large',
    title: stored ? lang('Edit role', 'Hariri jukumu') : lang('Create role', 'Unda jukumu'),
    description: lang(
      'Actions, reports and figures left unticked follow from the screens.',
      'Vitendo, ripoti na takwimu zisizowekewa alama hufuata skrini zilizochaguliwa.',
    ),
    initial: roleValues(stored),
    record: editedRecord(readRoles, 'key', stored, roleValues),
    // One screen or one permission is enough; ticked reports, flows or figures alone do not count.
    validate: ({ tabs, permissions }) =>
      tabs.length + permissions.length === 0 &&
      lang('Give the role at least one screen or one permission.', 'Lipe jukumu angalau skrini moja au ruhusa moja.'),
    submit({ label, description, basedOn, ...grants }) {
      const updatedAt = now().toISOString();
      const texts = { label: label.trim(), description: description.trim(), basedOn: basedOn || undefined };
      // A new role gets the same instant for both dates, while an edited one keeps its stored
      // creation date.
      const role = { ...grants, ...texts, key, updatedAt, createdAt: stored?.createdAt ?? updatedAt };
      // Replacing in place keeps the list's order. A key not found in the fresh list is appended.
      return changeRoles((roles) =>
        roles.some((one) => one.key === key) ? roles.map((one) => (one.key === key ? role : one)) : [...roles, role],
      );
    },
    success: lang('Role saved.', 'Jukumu limehifadhiwa.'),
    failure: firmFailure(),
    body: ({ fields, set }) => <RoleFields fields={fields} set={set} offer={roleOffer()} />,
  });
}

/** The form opens on the role as it now stands: the list may have aged. */
export async function editRole({ key }: CustomFirmRole): Promise<void> {
  const settings = await forDialog(firmSettings.reload({ quietly: true }));
  if (!settings) return;
  // This is falsy both when the reload failed and when the role is gone, so the branches below
  // check settings.ok again to pick the right message.
  const current = settings.ok && settings.data.customRoles?.find((role) => role.key === key);
  if (current) void openRoleBuilder(current);
  else if (settings.ok) toast(lang('This role has since been deleted.', 'Jukumu hili limeshafutwa.'), 'error');
  else toast(failureText(settings), 'error');
}

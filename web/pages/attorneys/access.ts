import { computed, signal } from '@preact/signals';
import type { FirmPermission } from '#contract/attorneys/practice-roles.ts';
import { rolesOf } from '#contract/auth/role-access.ts';
import { lang } from '#core/language.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { actor } from '#core/session/session-store.ts';
import { firmSettings, memberRights } from './firm-data.ts';
import { REPORT_RULES } from './reports/report-rules.ts';
import type { CallToAction } from './roles/calls-to-action.ts';
import { canViewNav, holds, roleViewOf } from './roles/role-view.ts';

/** The role that a member who manages roles has chosen to see the page as. */
export const viewedRole = signal('');

/** Until the settings arrive, every unit is on and there are no custom roles. */
export const roleView = computed(() =>
  roleViewOf({
    roles: rolesOf(actor.value).map((role) => role.toLowerCase()),
    ownPermissions: memberRights.data?.permissions ?? [],
    viewAs: viewedRole.value,
    settings: firmSettings.data ?? {},
  }),
);

/** Whether to offer something. The server enforces the same table. */
export const may = (permission: FirmPermission) => holds(roleView.value, permission);

export const mayOpen = (section: string) => canViewNav(roleView.value, section, REPORT_RULES);

export const canImpersonateClientPortal = () => memberRights.data?.canImpersonateClientPortal === true;

export function asAction({ label, form }: CallToAction) {
  return { label: lang(...label), run: () => runPageAction(form) };
}

import { computed, signal } from '@preact/signals';
import { rolesOf } from '#contract/auth/role-access.ts';
import {
  accessOf,
  isRoleOf,
  realRole,
  ROLE_ELSEWHERE,
  type RoleRules,
} from '#contract/manufacturing/shared-mode/mode-access.ts';
import type { Words } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { actor } from '#core/session/session-store.ts';
import type { SharedSettings } from './mode-settings.ts';

/** In the order in which they are offered. */
export type BuiltInRoles = Record<string, { label: Words; work: Words }>;

/** The member's role in one mode, and the role that an administrator is viewing the page as. */
export function createModeRoles(rules: RoleRules, builtIn: BuiltInRoles, settings: SharedSettings) {
  const viewAs = signal('');
  const customRoles = () => settings.resource.data?.customRoles ?? [];
  const own = computed(() => realRole(rules, rolesOf(actor.value), customRoles()));
  /** Empty unless a role that still exists is being viewed as. */
  const viewed = computed(() => (!own.value && isRoleOf(rules, viewAs.value, customRoles()) ? viewAs.value : ''));

  /** Told from the role keys alone, so it starts no read. */
  const roleByKey = () => realRole(rules, rolesOf(actor.value), []);

  function labelOf(key: string): string {
    const label = builtIn[key]?.label;
    if (label) return lang(...label);
    return customRoles().find((role) => role.key === key)?.label || key.replaceAll('_', ' ');
  }

  return {
    rules,
    builtIn,
    settings,
    viewAs,
    viewed,
    customRoles,
    labelOf,
    mayViewAs: () => !own.value,
    access: computed(() => accessOf(rules, viewed.value || own.value, customRoles())),
    hasScopedKey: () => !['', ROLE_ELSEWHERE].includes(roleByKey()),
    /** False for a member whose only roles are those of other modes. */
    mayEnter: () => roleByKey() !== ROLE_ELSEWHERE,
  };
}

export type ModeRoles = ReturnType<typeof createModeRoles>;

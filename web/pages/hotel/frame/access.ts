import { computed } from '@preact/signals';
import { isAdministrator } from '#contract/auth/role-access.ts';
import {
  abilitiesOf,
  type Ability,
  readRolesStore,
  roleOf,
  ROLES_STORE_PREFIX,
  rolesSettingKey,
} from '#contract/hotel/roles.ts';
import { actingUserId, actor, tenantId } from '#core/session/session-store.ts';
import { tenantText } from '#core/storage/tenant-storage.ts';
import { saveTenantSettings, tenantSettings } from '#core/tenant-settings.ts';

/** The session keeps this copy in step with the company's settings. */
const deviceCopy = tenantText(ROLES_STORE_PREFIX);

export const rolesStore = computed(() =>
  readRolesStore(tenantSettings.data?.[rolesSettingKey(tenantId())] ?? deviceCopy.read()),
);

export const myRole = computed(() => roleOf(rolesStore.value, actingUserId()));

export const isAdmin = () => Boolean(actor.value && isAdministrator(actor.value));

/** An administrator who holds a hotel role has that role's tabs, and always the one where it can be taken back. */
export function canAccessTab(tab: string): boolean {
  if (tab === 'roles' && isAdmin()) return true;
  return myRole.value ? myRole.value.tabs.includes(tab) : tab !== 'roles';
}

const abilities = computed(() => abilitiesOf(myRole.value));

export const may = (ability: Ability) => abilities.value.includes(ability);

export const isRoleManager = () => isAdmin() || may('roles.write');

/** Only for a company that is known to have no roles yet: a new device must never replace its assignments. */
export async function seedRoles(): Promise<void> {
  const settings = await tenantSettings.load();
  const key = rolesSettingKey(tenantId());
  if (settings.ok && !settings.data[key] && isAdmin())
    await saveTenantSettings({ [key]: JSON.stringify(rolesStore.value) });
}

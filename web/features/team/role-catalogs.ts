import { normalKey } from '#contract/auth/role-access.ts';
import type { CatalogRole, RoleCatalogReply, TeamRoleSource } from '#contract/team/team-member.ts';
import { follow } from '#core/requests/changes.ts';
import { createRequest, mapResult, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { microfinanceRoles, readableKey } from './role-keys.ts';

export interface CompanyApp {
  key: string;
  label: string;
  teamRoles?: TeamRoleSource | undefined;
}

/** The roles that one app brings. */
export interface RoleCatalog extends TeamRoleSource {
  app: CompanyApp;
  modes: NonNullable<RoleCatalogReply['modes']>;
  /** Of all its modes, each once. */
  roles: CatalogRole[];
}

/** The apps that bring roles, for a server whose module list names no source of them. */
const USUAL_SLOTS: Partial<Record<string, TeamRoleSource['slot']>> = {
  microfinance: 'primary',
  attorneys: 'primary',
  manufacturing: 'specialty',
  tarvolt360: 'specialty',
  teamwork: 'specialty',
  projects: 'specialty',
};

function usualSource(key: string): TeamRoleSource | undefined {
  const slot = USUAL_SLOTS[key];
  return slot && { path: `/tenants/modules/${key}/roles`, slot };
}

/** The apps that are switched on for the company. */
export const companyApps = follow(
  createResource<CompanyApp[]>(async () =>
    mapResult(await companyData.rows('GET /tenants/modules', 'modules'), (modules) => {
      const enabled = modules.filter((entry) => entry.enabled && entry.moduleKey);
      const namesSources = enabled.some(({ teamRoles }) => teamRoles?.path);
      return enabled.map(({ moduleKey, displayName, teamRoles }) => {
        const key = normalKey(moduleKey);
        const label = displayName || readableKey(moduleKey);
        return { key, label, teamRoles: namesSources ? teamRoles : usualSource(key) };
      });
    }),
  ),
  '/tenants/modules',
);

/** The module list says where each app's roles are read, so that path stands in no table. */
const request = createRequest();

async function readCatalog(app: CompanyApp): Promise<RoleCatalog[]> {
  if (!app.teamRoles?.path) return [];
  const reply = await request<RoleCatalogReply>('GET', app.teamRoles.path);
  const served = reply.ok && reply.data.active ? (reply.data.modes ?? []) : [];
  const usesSeed = served.length === 0 && app.key === 'microfinance';
  const modes = usesSeed ? [{ id: app.key, labelEn: app.label, roles: microfinanceRoles() }] : served;
  const roles = modes
    .flatMap((mode) => mode.roles)
    .filter(({ key }, index, all) => key && all.findIndex((other) => other.key === key) === index);
  return roles.length > 0 ? [{ ...app.teamRoles, app, modes, roles }] : [];
}

/** A catalog that cannot be read is left out: its roles are not offered, and whoever holds one keeps it. */
export const roleCatalogs = follow(
  createResource<RoleCatalog[]>(async () => {
    const apps = await companyApps.load();
    return apps.ok ? succeed((await Promise.all(apps.data.map(readCatalog))).flat()) : apps;
  }),
  '/tenants/modules',
);

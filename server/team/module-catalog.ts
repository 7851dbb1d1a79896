import type { ModuleEntry, TeamRoleSource } from '#contract/team/team-member.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readSettings } from '#server/tenants/settings.ts';

const MODULE_NAMES = {
  accounting: 'Accounting',
  payments: 'Payments',
  tra_vfd: 'TRA / VFD',
  reporting: 'Reporting',
  ai: 'AI CPA',
  inventory: 'Inventory',
  pos: 'POS',
  procurement: 'Procurement',
  hr_payroll: 'HR & Payroll',
  teamwork: 'Teamwork',
  filing_pro: 'Dezero Vev',
  crm: 'CRM',
  messaging: 'Bulk SMS',
  social_media: 'Social Media',
  ads_manager: 'Ads Manager',
  ecommerce: 'Ecommerce',
  microfinance: 'Microfinance',
  manufacturing: 'Manufacturing',
  contract_farming: 'Farming',
  tarvolt360: 'Tarvolt 360',
  attorneys: 'Attorneys',
  hotel: 'Hotel',
  solvane: 'Events',
  web_hosting: 'Hosting',
};

/** A bundle has one switch, under the name of its sidebar entry. */
const SWITCHED_WITH: Partial<Record<string, string>> = { crm: 'messaging', ai: 'reporting' };

const roleSources = new Map<string, TeamRoleSource>();

/**
 * Tells team settings where a module serves its own roles, as a `RoleCatalogReply`.
 * @public
 */
export function defineTeamRoles(moduleKey: keyof typeof MODULE_NAMES, source: TeamRoleSource): void {
  roleSources.set(moduleKey, source);
}

export function moduleCatalog(context: TenantContext): ModuleEntry[] {
  const settings = readSettings(context);
  return Object.entries(MODULE_NAMES).map(([moduleKey, displayName]) => ({
    moduleKey,
    displayName,
    enabled: settings[`modules-${SWITCHED_WITH[moduleKey] ?? moduleKey}`] !== false,
    teamRoles: roleSources.get(moduleKey),
  }));
}

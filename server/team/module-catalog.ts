import type { ModuleKey } from '#contract/company/module-keys.ts';
import type { ModuleEntry } from '#contract/team/team-member.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { readSettings } from '#server/tenants/settings.ts';
import { teamRoleSource } from './role-catalog.ts';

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
} satisfies Partial<Record<ModuleKey, string>>;

/** A bundle has one switch, under the name of its sidebar entry. */
const SWITCHED_WITH: Partial<Record<string, ModuleKey>> = { crm: 'messaging', ai: 'reporting' };

export function moduleCatalog(context: TenantContext): ModuleEntry[] {
  const settings = readSettings(context);
  return Object.entries(MODULE_NAMES).map(([moduleKey, displayName]) => ({
    moduleKey,
    displayName,
    enabled: settings[`modules-${SWITCHED_WITH[moduleKey] ?? moduleKey}`] !== false,
    teamRoles: teamRoleSource(moduleKey),
  }));
}

/*
 * Decides from a member's role names which modules they open and whether they may manage the
 * company. Roles that open everything are checked first; the rest are looked up in a table, and
 * the rows that match are joined. Role names are compared whole and case-sensitively.
 */
import type { ModuleKey } from './module-keys.ts';

/** Roles that may manage the company: its settings, its team and its locations. */
export const ADMIN_ROLES = [
  'super_admin',
  'company_admin',
  'owner',
  'admin',
  'tenant_admin',
  'director',
  'mf_director',
  'ceo',
  'mf_ceo',
];

/**
 * These two extra roles open every module, yet `isAdminRole` is false for them, so they do not
 * manage the company.
 */
const EVERY_MODULE_ROLES = [...ADMIN_ROLES, 'attorneys_admin', 'managing_partner'];

/**
 * One row can serve several roles, with their names separated by single spaces, so a role name
 * must not contain a space itself.
 */
const ROLE_MODULES: [roles: string, modules: ModuleKey[]][] = [
  [
    'cpa',
    [
      'dashboard',
      'accounting',
      'manufacturing',
      'contract_farming',
      'reporting',
      'payments',
      'microfinance',
      'ai_cpa',
      'filing_pro',
      'tra_vfd',
      'teamwork',
      'whmcs_connector',
    ],
  ],
  ['accountant accounting accounting_manager', ['accounting', 'payments', 'tra_vfd', 'filing_pro', 'teamwork']],
  ['hr_manager hr_admin', ['hr_payroll', 'teamwork', 'filing_pro', 'tra_vfd']],
  ['procurement_manager procurement_manger procurement inventory_manager', ['procurement', 'inventory', 'teamwork']],
  ['payments_manager', ['payments', 'accounting', 'teamwork']],
  ['pos_manager', ['pos', 'inventory', 'payments', 'teamwork']],
  [
    'sales_ops',
    [
      'inventory',
      'manufacturing',
      'contract_farming',
      'crm',
      'ecommerce',
      'pos',
      'reporting',
      'messaging',
      'teamwork',
      'whmcs_connector',
    ],
  ],
  ['sales', ['pos']],
  ['cashier', ['accounting', 'payments', 'inventory', 'pos', 'microfinance']],
  ['support_admin employee', ['teamwork']],
  ['attorneys_partner', ['attorneys', 'accounting', 'payments', 'teamwork', 'crm', 'messaging']],
  ['attorneys_advocate', ['attorneys', 'teamwork', 'crm', 'messaging']],
  ['attorneys_paralegal attorneys_clerk attorneys_reception', ['attorneys', 'teamwork']],
  ['attorneys_accountant', ['attorneys', 'accounting', 'payments', 'filing_pro', 'teamwork']],
];

export function isAdminRole(role: string): boolean {
  return ADMIN_ROLES.includes(role);
}

export function holdsEveryModule(roles: readonly string[]): boolean {
  return roles.some((role) => EVERY_MODULE_ROLES.includes(role));
}

/** The modules that these roles open, or `undefined` when the table sets them no limit or does not know them. */
export function modulesOfRoles(roles: readonly string[]): ModuleKey[] | undefined {
  // `undefined` means no limit here but an unknown role below; a caller that must tell them apart
  // asks `holdsEveryModule`.
  if (holdsEveryModule(roles)) return undefined;
  // Splitting first keeps `sales` from matching the row of `sales_ops`.
  const rows = ROLE_MODULES.filter(([names]) => names.split(' ').some((name) => roles.includes(name)));
  // The result follows the table's order, not that of `roles`, and may repeat a module: `sales`
  // with `cashier` gives `pos` twice. An unknown role beside a known one adds nothing.
  return rows.length > 0 ? rows.flatMap(([, modules]) => modules) : undefined;
}

import type { Actor } from './session.ts';

const ADMINISTRATOR_ROLES = [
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

const ROLES_WITH_EVERY_MODULE = [...ADMINISTRATOR_ROLES, 'attorneys_admin', 'managing_partner'];

const ACCOUNTING = ['accounting', 'payments', 'tra_vfd', 'filing_pro', 'teamwork'];
const HUMAN_RESOURCES = ['hr_payroll', 'teamwork', 'filing_pro', 'tra_vfd'];
const PROCUREMENT = ['procurement', 'inventory', 'teamwork'];
const LAW_OFFICE = ['attorneys', 'teamwork'];

/** A role that is not listed sets no limit of its own. */
const ROLE_ALLOWED_APPS = new Map(
  Object.entries({
    cpa: [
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
    accountant: ACCOUNTING,
    accounting: ACCOUNTING,
    accounting_manager: ACCOUNTING,
    hr_manager: HUMAN_RESOURCES,
    hr_admin: HUMAN_RESOURCES,
    procurement_manager: PROCUREMENT,
    // Stored members carry this spelling too.
    procurement_manger: PROCUREMENT,
    procurement: PROCUREMENT,
    inventory_manager: ['inventory', 'procurement', 'teamwork'],
    payments_manager: ['payments', 'accounting', 'teamwork'],
    pos_manager: ['pos', 'inventory', 'payments', 'teamwork'],
    sales_ops: [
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
    sales: ['pos'],
    cashier: ['accounting', 'payments', 'inventory', 'pos', 'microfinance'],
    support_admin: ['teamwork'],
    attorneys_advocate: ['attorneys', 'teamwork', 'crm', 'messaging'],
    attorneys_paralegal: LAW_OFFICE,
    attorneys_clerk: LAW_OFFICE,
    attorneys_reception: LAW_OFFICE,
    attorneys_accountant: ['attorneys', 'accounting', 'payments', 'filing_pro', 'teamwork'],
    employee: ['teamwork'],
  }),
);

/** Keys that count together: the Tools group, where the server's `ai` is the page `ai_cpa`. */
const TOOLS_GROUP = ['reporting', 'ai', 'ai_cpa'];

type Member = Pick<Actor, 'roles' | 'moduleAccess'> | null;

/** `*` is every module; null means that nothing is known to restrict the member. */
export type AllowedModules = ReadonlySet<string> | '*' | null;

/** Roles and module keys are compared in one form: `HR-Payroll` is `hr_payroll`. */
export function normalKey(key: string): string {
  return key
    .trim()
    .toLowerCase()
    .replaceAll(/[\s-]+/g, '_');
}

export function rolesOf(member: Member): string[] {
  return Array.isArray(member?.roles) ? member.roles.map(normalKey) : [];
}

export function isAdministrator(member: Member): boolean {
  return rolesOf(member).some((role) => ADMINISTRATOR_ROLES.includes(role));
}

function moduleKeySpellings(raw: string): string[] {
  const key = normalKey(raw);
  if (!key) return [];
  return TOOLS_GROUP.includes(key) ? TOOLS_GROUP : [key];
}

/** The ticks of team settings, where a member has them, replace what the roles would give, even an administrator's. */
export function allowedModules(member: Member): AllowedModules {
  const roles = rolesOf(member);
  if (roles.length === 0) return null;

  const hasEverything = roles.some((role) => ROLES_WITH_EVERY_MODULE.includes(role));
  const byRole = roles.flatMap((role) => ROLE_ALLOWED_APPS.get(role) ?? []);

  if (Array.isArray(member?.moduleAccess)) {
    const ticked = new Set(member.moduleAccess.flatMap(moduleKeySpellings));
    // The dashboard has no tick of its own, so the roles still decide on it.
    if (hasEverything || byRole.length === 0 || byRole.includes('dashboard')) ticked.add('dashboard');
    return ticked;
  }
  if (hasEverything) return '*';
  return byRole.length > 0 ? new Set(byRole) : null;
}

export function allowsModule(allowed: AllowedModules, key: string): boolean {
  return allowed === null || allowed === '*' || allowed.has(key);
}

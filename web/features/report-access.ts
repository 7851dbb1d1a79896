import { rolesOf } from '#contract/auth/role-access.ts';
import { holdsEveryModule } from '#contract/company/role-modules.ts';
import { actor } from '#core/session/session-store.ts';

const ACCOUNTANT_ROLES = new Set(['cpa', 'accountant', 'accounting', 'accounting_manager', 'attorneys_accountant']);

/** Finance reports, and exports of the books, are for administrators and accountants. */
export function canViewReports(_tier: 'finance'): boolean {
  const roles = rolesOf(actor.value);
  return holdsEveryModule(roles) || roles.some((role) => ACCOUNTANT_ROLES.has(role));
}

Object.assign(globalThis, { VexlaReportAccess: { canViewReports } });

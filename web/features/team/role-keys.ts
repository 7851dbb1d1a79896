import { definedPermissions } from '#contract/auth/permissions.ts';
import type { CatalogRole } from '#contract/team/team-member.ts';
import { lang } from '#core/language.ts';
import { vocabulary } from '#ui/vocabulary.ts';

/** The company-wide roles in current use. */
export const platformRoleNames = vocabulary({
  company_admin: ['Company Admin', 'Msimamizi wa Kampuni'],
  cpa: ['CPA / Accountant', 'CPA / Mhasibu'],
  hr_manager: ['HR Manager', 'Meneja Rasilimali Watu'],
  sales_ops: ['Sales Operations', 'Uendeshaji wa Mauzo'],
  cashier: ['Cashier', 'Keshia'],
});

export const PLATFORM_ROLES: readonly string[] = platformRoleNames.values;

/** `loan_officer` reads "Loan Officer". */
export function readableKey(key: string): string {
  return key.replaceAll(/[_-]+/g, ' ').replaceAll(/\b\w/g, (letter) => letter.toUpperCase());
}

const otherRoleNames = vocabulary({
  owner: ['Owner', 'Mmiliki'],
  admin: ['Administrator', 'Msimamizi'],
  manager: ['Manager', 'Meneja'],
  staff: ['Staff', 'Mfanyakazi'],
  employee: ['Employee', 'Mfanyakazi'],
  driver: ['Driver', 'Dereva'],
});

/** The name of a role of the company, in the reader's language. */
export function roleName(key: string): string {
  const lending = microfinanceRoles().find((role) => role.key === key);
  const known = [platformRoleNames, otherRoleNames].find(({ values }) => values.some((value) => value === key));
  return lending?.label ?? known?.label(key) ?? readableKey(key);
}

/** A platform role is primary wherever it stands. Without one, the first role is. */
export function splitRoles(roles: readonly string[]): { primaryRoles: string[]; specialtyRoles: string[] } {
  const keys = [...new Set(roles.map((role) => role.trim()).filter(Boolean))];
  const platformRoles = keys.filter((key) => PLATFORM_ROLES.includes(key));
  const primaryRoles = platformRoles.length > 0 ? platformRoles : keys.slice(0, 1);
  return { primaryRoles, specialtyRoles: keys.filter((key) => !primaryRoles.includes(key)) };
}

/** A role that is only ever held beside a main one, as far as this page knows them. */
export function isModeRole(key: string): boolean {
  return definedPermissions().some(
    ({ slot, roles, customKeyPrefix }) =>
      slot === 'specialty' && (Object.hasOwn(roles, key) || (customKeyPrefix && key.startsWith(customKeyPrefix))),
  );
}

/** A member's whole specialty list, after the roles of one mode have been replaced. */
export function patchModeRoles(
  existingRoles: readonly string[],
  modeRoleKeys: readonly string[],
  nextModeRoles: readonly string[],
): string[] {
  const { primaryRoles, specialtyRoles } = splitRoles(existingRoles);
  // Without a main role, the first of the member's mode roles stands in its place, and must not be lost.
  const kept = [...primaryRoles.filter(isModeRole), ...specialtyRoles].filter((key) => !modeRoleKeys.includes(key));
  return [...new Set([...kept, ...nextModeRoles])].filter((key) => key && !PLATFORM_ROLES.includes(key));
}

/** Stands in for the microfinance catalog while that cannot be read. */
export function microfinanceRoles(): CatalogRole[] {
  return [
    { key: 'director', label: lang('Director', 'Mkurugenzi') },
    { key: 'ceo', label: lang('CEO', 'Afisa Mtendaji Mkuu') },
    { key: 'branch_manager', label: lang('Branch Manager', 'Meneja wa Tawi') },
    { key: 'loan_officer', label: lang('Loan Officer', 'Afisa Mikopo') },
    { key: 'accountant', label: lang('Accountant', 'Mhasibu') },
    { key: 'internal_auditor', label: lang('Internal Auditor', 'Mkaguzi wa Ndani') },
    { key: 'marketing_officer', label: lang('Marketing Officer', 'Afisa Masoko') },
  ];
}

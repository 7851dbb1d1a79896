import { holdsEveryModule } from '../company/role-modules.ts';

export const CUSTOMER_PORTAL = '/portal/customer/';

const CUSTOMER_LOGIN_LINK_ROLES = new Set([
  'cpa',
  'accountant',
  'accounting',
  'accounting_manager',
  'attorneys_accountant',
  'finance_manager',
]);

export interface PortalLink {
  /** It may be a path of the app's own site. */
  magicLinkUrl: string;
  expiresAt: string;
}

/** Whoever holds such a link is signed in as the customer, so a cashier may not make one. */
export function canMintCustomerLoginLink(
  member: { roles?: string[]; primaryRole?: string } | null | undefined,
): boolean {
  const written = [...(member?.roles ?? []), member?.primaryRole ?? ''];
  const roles = written.map((role) =>
    role
      .trim()
      .toLowerCase()
      .replaceAll(/[\s-]+/gu, '_'),
  );
  return holdsEveryModule(roles) || roles.some((role) => CUSTOMER_LOGIN_LINK_ROLES.has(role));
}

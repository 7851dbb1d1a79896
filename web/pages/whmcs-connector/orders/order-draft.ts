/*
 * Turns the state of an order form into the request body that places it, and reduces such a body
 * to a string that tells one order from another. BLANK_ORDER gives the starting values and,
 * through typeof, most of the draft's shape. A draft goes through orderOf first, so a fingerprint
 * taken from the result sees the domain name already trimmed and lower-cased.
 */
import type { OrderInput } from '#contract/hosting/records.ts';

export const BLANK_ORDER = {
  clientId: '',
  clientTin: '',
  /** In which the client is billed. */
  clientCurrency: '',
  companyId: '',
  productId: '',
  billingCycle: 'annually',
  domainType: 'register',
  domainName: '',
  renewedDomainId: '',
  years: 1,
  eppCode: '',
  dnsManagement: false,
  emailForwarding: false,
  idProtection: false,
  bundledWithHosting: true,
  promoCode: '',
  gateway: '',
  customGateway: '',
  markAsPaid: false,
  paidProof: '',
  acceptOrder: false,
};

/**
 * These fields are typed here because a blank null or {} would give typeof nothing useful to
 * infer.
 */
export type OrderDraft = typeof BLANK_ORDER & {
  priceOverride: number | null;
  /** Only what was typed or chosen. What the page fills in is worked out afresh, so it follows the client. */
  configOptions: Record<string, string>;
  customFields: Record<string, string>;
};

export const takesAddons = (domainType: string) => ['register', 'transfer'].includes(domainType);

/**
 * Spreading false adds no key, so fields that don't fit the domain type are absent. A renewal of
 * domain '7' for 2 years sends an empty domainName and domainRenewals of [{ whmcsDomainId: '7',
 * years: 2 }]. A paidProof left over from before markAsPaid was unticked is not sent.
 */
export function orderOf(draft: OrderDraft, paymentMethod: string): OrderInput {
  const { domainType, years, markAsPaid, dnsManagement, emailForwarding, idProtection } = draft;
  const isRenewal = domainType === 'renew';
  return {
    whmcsClientId: draft.clientId,
    productId: draft.productId,
    billingCycle: draft.billingCycle,
    domainName: isRenewal ? '' : draft.domainName.trim().toLowerCase(),
    domainType,
    years,
    ...(isRenewal && { domainRenewals: [{ whmcsDomainId: draft.renewedDomainId, years }] }),
    ...(domainType === 'transfer' && { eppCode: draft.eppCode }),
    ...(takesAddons(domainType) && { dnsManagement, emailForwarding, idProtection }),
    promoCode: draft.promoCode.trim() || undefined,
    priceOverride: draft.priceOverride,
    paymentMethod,
    configOptions: draft.configOptions,
    customFields: draft.customFields,
    markAsPaid,
    paidProof: markAsPaid ? draft.paidProof : undefined,
    acceptOrder: draft.acceptOrder,
    companyTenantId: draft.companyId || undefined,
  };
}

/**
 * Orders that differ only in a field outside this list, such as price or gateway, share a
 * fingerprint. Renewals are sorted so their sequence doesn't matter: client 5 renewing 9 for 1
 * year and 7 for 2 gives '5|||renew|7:2,9:1'.
 */
export function orderPlaceFingerprint({
  whmcsClientId,
  productId,
  domainName,
  domainType,
  domainRenewals = [],
}: OrderInput): string {
  const renewals = domainRenewals.map(({ whmcsDomainId, years }) => `${whmcsDomainId}:${years}`).toSorted();
  return [whmcsClientId, productId, domainName, domainType, renewals.join(',')].join('|');
}

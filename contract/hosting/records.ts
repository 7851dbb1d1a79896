/*
 * Describes the records that the hosting routes send and return: the connection, catalogue,
 * invoices, clients, services, domains, products, orders and statistics. What is read is mostly
 * optional and partly in the lower-case spelling of the billing system, whereas the fields for
 * editing are in camel case and have firmer types. Code between the two has to map names and
 * convert values. `fullName` is the one piece that exists at run time.
 */
import type { Cycle, Id } from './billing.ts';

/**
 * Convert before calculating or comparing: '10' + 5 is '105', and as text '900' is greater than
 * '1000'.
 */
type Amount = string | number;
/**
 * A name that is not in the map reads as `undefined` at run time, although its type says boolean.
 */
export type Settings = Record<string, boolean>;

/**
 * The `has…` flags take the place of the identifier and secrets themselves, so code that shows the
 * connection can tell just whether there is one.
 */
export interface Connection {
  baseUrl?: string;
  defaultCurrencyCode?: string;
  inventoryPublishDefaultCategory?: string;
  tinCustomFieldId?: Id;
  orderProductGroupIds?: Id[];
  hiddenProductIds?: Id[];
  hasApiIdentifier?: boolean;
  hasApiSecret?: boolean;
  hasInboundSharedSecret?: boolean;
  allowedSourceUrls?: string[];
  inboundAllowedIpCidrs?: string[];
  lastSyncAt?: string;
  lastSyncStatus?: string;
}

export interface Capability {
  action: string;
  feature: string;
  required: boolean;
  status: string;
  message?: string;
}

export interface InboundEvent {
  eventId: string;
  occurredAt: string;
  eventType?: string;
  payload?: Partial<Record<string, Id>>;
}

/**
 * An item may carry a product id, a service id or neither as far as the type goes. Publishing
 * takes `itemId`, while `inventoryItemId` is the id on the inventory side.
 */
export interface CatalogItem {
  itemId: string;
  name?: string;
  description?: string;
  whmcsItemId?: Id;
  sourceType?: string;
  whmcsProductId?: Id;
  whmcsServiceId?: Id;
  groupName?: string;
  moduleName?: string;
  status?: string;
  billingCycle?: string;
  recurringAmount?: number;
  setupFee?: number;
  currencyCode?: string;
  inventoryItemId?: string;
}

export interface UnpaidInvoice {
  whmcsInvoiceId: Id;
  invoiceNumber?: string;
  customerName?: string;
  customerEmail?: string;
  dueDate?: string;
  total?: number;
  /** What is still owed after part payments. */
  balance?: number;
  currencyCode?: string;
  alreadyMirroredAsVexlaInvoiceId?: string;
}

/**
 * `balance` is required here but optional in `UnpaidInvoice`, so code that handles both needs a
 * fallback for the latter.
 */
export interface ClientInvoice {
  whmcsInvoiceId: Id;
  date?: string;
  dueDate?: string;
  total?: number;
  balance: number;
  status?: string;
  currencyCode?: string;
}

export interface InvoiceTotals {
  invoiced?: number;
  outstanding?: number;
  currencyCode?: string;
}

/**
 * Only the id is certain. With both names missing `fullName` gives an empty string, so a list
 * needs something else to show, such as the company or the email.
 */
export interface HostingClient {
  whmcsClientId: Id;
  firstName?: string;
  lastName?: string;
  companyName?: string;
  email?: string;
  phoneNumber?: string;
  country?: string;
  status?: string;
  dateCreated?: string;
  currency?: string;
  tin?: string;
}

/**
 * The two name fields are replaced by a single `name`, and `currency` by `currencyCode`, so a row
 * of this kind cannot be passed where those fields of `HostingClient` are read.
 */
export interface HostingClientState extends Omit<HostingClient, 'firstName' | 'lastName' | 'currency' | 'tin'> {
  name: string;
  /**
   * `null` is kept apart from 0, here and in `outstanding`. Falling back with `?? 0` makes the two
   * look alike in sums and sorting.
   */
  unpaidCount: number | null;
  outstanding: number | null;
  maxDaysOverdue?: number;
  /**
   * A plain string, as `ageingBucket` in `billing.ts` also returns. There 0 days gives 'current',
   * 45 days gives index ceil(1.5) - 1 = 1, which is '31-60', and 121 days runs past the list and
   * falls back to '90+'.
   */
  bucket: string;
  currencyCode?: string;
}

/**
 * The route replies with `Partial<Roster>`, so even `clients` may be missing there. In `summary`,
 * a bucket may have no entry at all.
 */
export interface Roster {
  clients: HostingClientState[];
  summary?: { clients: number; withUnpaid: number; outstanding: number; buckets: Partial<Record<string, number>> };
  total?: number;
  generatedAt?: string;
  contactsPending?: number;
}

/**
 * Complete when a client is created, apart from `tin` and `notes`, and sent as a `Partial` when a
 * profile is changed.
 */
export interface ClientProfile {
  firstName: string;
  lastName: string;
  email: string;
  phoneNumber: string;
  companyName: string;
  address1: string;
  city: string;
  state: string;
  postcode: string;
  country: string;
  tin: string;
  notes: string;
}

/**
 * These are the keys as they are read, and `ClientProfile` has the ones that are written:
 * `phonenumber` has to become `phoneNumber`. An object cannot be passed from one to the other
 * without mapping.
 */
type DetailKey =
  | 'firstname'
  | 'lastname'
  | 'email'
  | 'phonenumber'
  | 'companyname'
  | 'address1'
  | 'city'
  | 'state'
  | 'postcode'
  | 'country'
  | 'countrycode'
  | 'tin'
  | 'notes'
  | 'status';
export type ClientDetails = Partial<Record<DetailKey, string>> & { settings?: Settings };

/**
 * Some values have two possible keys, such as `id` and `serviceid`, `orderid` and `orderId`, or
 * `status` and `domainstatus`. All are optional, so a reader has to try both spellings.
 */
export interface HostingService {
  id?: Id;
  serviceid?: Id;
  pid?: Id;
  name?: string;
  productname?: string;
  product?: string;
  domain?: string;
  username?: string;
  password?: string;
  serverhostname?: string;
  serverHostname?: string;
  status?: string;
  domainstatus?: string;
  orderid?: Id;
  orderId?: Id;
  recurringamount?: Amount;
  firstpaymentamount?: Amount;
  billingcycle?: string;
  nextduedate?: string;
  regdate?: string;
  paymentmethod?: string;
  notes?: string;
  /** Megabytes. */
  diskusage?: Amount;
  disklimit?: Amount;
}

export interface HostingDomain {
  id: Id;
  domainname?: string;
  domain?: string;
  status?: string;
  expirydate?: string;
  regdate?: string;
  nextduedate?: string;
  orderid?: Id;
  orderId?: Id;
  registrar?: string;
  recurringamount?: Amount;
  regperiod?: Amount;
  paymentmethod?: string;
  notes?: string;
  nameservers?: string[];
  /**
   * This flag and the three below may be a boolean, a number or text. Do not test them by
   * truthiness: the text '0' counts as true in JavaScript.
   */
  dnsmanagement?: boolean | Id;
  emailforwarding?: boolean | Id;
  idprotection?: boolean | Id;
  donotrenew?: boolean | Id;
}

/**
 * Sent as a `Partial`, so a caller can pass just the fields that changed. Amounts must be numbers
 * here, although `HostingService` may have delivered them as text.
 */
export interface ServiceFields {
  domain: string;
  username: string;
  status: string;
  billingCycle: string;
  recurringAmount: number;
  firstPaymentAmount: number;
  nextDueDate: string;
  paymentMethod: string;
  notes: string;
  terminationDate: string;
}

export interface DomainFields {
  registrar: string;
  status: string;
  expiryDate: string;
  nextDueDate: string;
  recurringAmount: number;
  registrationPeriod: number;
  paymentMethod: string;
  notes: string;
  /**
   * Nameservers are read as one list of any length but written as four separate fields, so a list
   * has to be spread over `ns1` to `ns4`.
   */
  ns1: string;
  ns2: string;
  ns3: string;
  ns4: string;
  dnsManagement: boolean;
  emailForwarding: boolean;
  idProtection: boolean;
  doNotRenew: boolean;
}

export interface ClientLogin {
  userId: Id;
  email?: string;
  firstName?: string;
  lastName?: string;
  isOwner?: boolean;
}

export interface ClientDetail {
  details?: ClientDetails;
  services?: HostingService[];
  domains?: HostingDomain[];
  invoices?: ClientInvoice[];
  invoiceTotals?: InvoiceTotals;
  users?: ClientLogin[];
  /**
   * Tells a server that cannot list users from a client who has none: an empty or missing `users`
   * alone does not show which it is.
   */
  usersSupported?: boolean;
}

/** Sizes are in bytes. */
export interface HostingMailbox {
  email: string;
  diskUsed?: number;
  diskQuota?: number;
}

export interface HostingProduct {
  whmcsProductId: Id;
  name: string;
  groupName?: string;
  currency?: string;
  /**
   * A cycle without a price has no key, and 0 is a price, so test for `undefined`. A written name
   * has to pass through `cycleOf` first: 'Semi-Annually' becomes 'semiannually'.
   */
  pricingByCycle?: Partial<Record<Cycle, number>>;
  configOptions?: { id: Id; name?: string; type?: string; choices?: { id: Id; name: string }[] }[];
  customFields?: { id: Id; name?: string }[];
}

export interface PackageQuote {
  direction?: string;
  dueNow?: number;
  message?: string;
  upgradeInProgress?: boolean;
  daysLeft?: number;
  newRecurringAmount?: number;
}

/**
 * The bill and the hosting module are reported apart: an invoice can be present while
 * `moduleChanged` is false, with the reason in `moduleMessage`.
 */
export interface PackageChange {
  mode: string;
  invoiceId?: Id;
  amountDueNow?: number;
  currentProductName?: string;
  newProductId?: Id;
  newRecurringAmount?: number;
  effectiveFrom?: string;
  priceWarning?: string;
  moduleChanged?: boolean;
  moduleMessage?: string;
  staleUnpaidInvoiceIds?: Id[];
}

export interface ModuleOutcome {
  verifiedAfterError?: boolean;
  statusAfter?: string;
  message?: string;
  pushedVia?: string;
}

export interface RecentOrder {
  whmcsOrderId: Id;
  status: string;
  clientName?: string;
  whmcsClientId?: Id;
  whmcsInvoiceId?: Id;
  total?: number;
  currency?: string;
  paymentMethod?: string;
  date?: string;
}

export interface OrderInput {
  whmcsClientId: Id;
  productId: Id;
  billingCycle: string;
  domainName: string;
  domainType: string;
  years: number;
  domainRenewals?: { whmcsDomainId: Id; years: number }[];
  eppCode?: string;
  dnsManagement?: boolean;
  emailForwarding?: boolean;
  idProtection?: boolean;
  promoCode?: string;
  /**
   * 0 is a valid number here, so check for `null` and `undefined` and not for truthiness, or a
   * price of 0 is lost.
   */
  priceOverride?: number | null;
  paymentMethod: string;
  configOptions?: Record<string, string>;
  customFields?: Record<string, string>;
  markAsPaid: boolean;
  paidProof?: string;
  acceptOrder: boolean;
  companyTenantId?: string;
}

/**
 * Payment, acceptance and the recurring price each have their own flag and error. The order id is
 * present even when one of them failed, so repeating the whole request is not the way to retry a
 * step.
 */
export interface PlacedOrder {
  whmcsOrderId: Id;
  whmcsInvoiceId?: Id;
  /**
   * One string and not a list, unlike the id arrays elsewhere, and so is `domainIds`.
   */
  productIds?: string;
  domainIds?: string;
  markedPaid?: boolean;
  markedPaidError?: string;
  accepted?: boolean;
  alreadyAccepted?: boolean;
  acceptError?: string;
  recurringPriceApplied?: boolean;
  recurringPriceError?: string;
}

/**
 * Even the ids are optional, and activation, renewal and payment each report their own error, so
 * check every step by itself.
 */
export interface AdoptedDomain {
  whmcsDomainId?: Id;
  whmcsOrderId?: Id;
  registrarAssigned?: string;
  bundledWithHosting?: boolean;
  priceUsed?: number;
  activated?: boolean;
  activateError?: string;
  renewed?: boolean;
  renewError?: string;
  markedPaid?: boolean;
  markedPaidError?: string;
}

/**
 * `id` belongs to a service or a domain depending on `kind`. Service 12 and domain 12 can stand in
 * the same list, so a unique key needs both fields.
 */
export interface Renewal {
  kind: 'service' | 'domain';
  id: Id;
  name: string;
  whmcsClientId: Id;
  clientName: string;
  dueDate: string;
  amount: number;
  currencyCode: string;
}

/** Sums are in shillings. Each series has one figure for each of `months`. */
export interface HostingStats {
  computedAt?: string;
  refreshing?: boolean;
  revenueMtd?: number;
  revenueYtd?: number;
  pendingInvoices?: number;
  unpaidBalance?: number;
  activeClients?: number;
  renewals?: Renewal[];
  months?: string[];
  series?: Partial<Record<'main' | 'clients' | 'invoices', number[]>>;
}

export interface TenantLink {
  whmcsClientId: Id;
  tenantId: string;
  companyName?: string;
}

/**
 * Any of these keys may be absent, including both ids, so a caller has to fall back from one to
 * the next.
 */
export type ListedTenant = Partial<
  Record<'tenantId' | 'id' | 'companyName' | 'tenantName' | 'name' | 'businessName' | 'displayName' | 'tin', string>
>;

/**
 * `trim` removes the space that a missing part leaves: with only a last name, ' Smith' becomes
 * 'Smith', and with neither the result is an empty string.
 */
export const fullName = (person: { firstName?: string; lastName?: string }) =>
  `${person.firstName ?? ''} ${person.lastName ?? ''}`.trim();

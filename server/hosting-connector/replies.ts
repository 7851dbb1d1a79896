// The sandbox's records under the billing system's own field names. None carries a password.
import type {
  ClientDetails,
  HostingClient as ClientReply,
  HostingDomain,
  HostingService,
} from '#contract/hosting/records.ts';
import type { HostedDomain, HostedService, HostingClient } from '#server/outside/hosting/provider.ts';

/**
 * Fills a due or expiry date that the record lacks. It is applied with `||`, so an empty string
 * gets it as well as undefined.
 */
const NO_DAY = '0000-00-00';

/**
 * The id goes out as a number, so '12' becomes 12. TZS steps in only where the record has no
 * currency at all.
 */
export function clientReply({
  clientId,
  firstName,
  lastName,
  companyName,
  email,
  phoneNumber,
  country,
  since,
  currency = 'TZS',
  tin,
}: HostingClient): ClientReply {
  return {
    whmcsClientId: Number(clientId),
    firstName,
    lastName,
    companyName,
    email,
    phoneNumber,
    country,
    status: 'Active',
    dateCreated: since,
    currency,
    tin,
  };
}

/**
 * The keys are lower case, unlike those of clientReply, so each name field is mapped by hand:
 * `firstName` goes out as `firstname`. The reply has no client id.
 */
export function detailsReply(client: HostingClient): ClientDetails {
  const { email, address1, city, state, postcode, tin, notes, settings } = client;
  return {
    firstname: client.firstName,
    lastname: client.lastName,
    companyname: client.companyName,
    phonenumber: client.phoneNumber,
    countrycode: client.country,
    email,
    address1,
    city,
    state,
    postcode,
    tin,
    notes,
    settings,
    status: 'Active',
  };
}

/**
 * Only the first entry of `domains` goes out, so the order of that list matters: index 0 is the
 * main domain, and an empty list leaves `domain` undefined. fullService adds the password and the
 * disk figures to this.
 */
export function serviceReply(service: HostedService): HostingService {
  const { name, username, status, notes } = service;
  return {
    id: Number(service.serviceId),
    pid: service.productId,
    domain: service.domains[0],
    serverhostname: 'server1.hosting.test',
    orderid: service.orderId,
    recurringamount: service.recurringAmount,
    firstpaymentamount: service.firstPaymentAmount,
    billingcycle: service.billingCycle,
    nextduedate: service.nextDueDate || NO_DAY,
    regdate: service.since,
    paymentmethod: service.paymentMethod,
    name,
    username,
    status,
    notes,
  };
}

/**
 * `nameservers` has four entries whatever the record holds, so a position always means the same
 * server. With only `ns1` and `ns2` set, the last two entries are empty strings.
 */
export function domainReply(domain: HostedDomain): HostingDomain {
  const { status, registrar, notes, ns1 = '', ns2 = '', ns3 = '', ns4 = '' } = domain;
  return {
    id: domain.domainId,
    domainname: domain.domain,
    expirydate: domain.expiryDate || NO_DAY,
    nextduedate: domain.nextDueDate || NO_DAY,
    regdate: domain.since,
    orderid: domain.orderId,
    recurringamount: domain.recurringAmount,
    regperiod: domain.registrationPeriod,
    paymentmethod: domain.paymentMethod,
    dnsmanagement: domain.dnsManagement,
    emailforwarding: domain.emailForwarding,
    idprotection: domain.idProtection,
    donotrenew: domain.doNotRenew,
    nameservers: [ns1, ns2, ns3, ns4],
    status,
    registrar,
    notes,
  };
}

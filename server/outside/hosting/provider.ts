// A sandbox that plays the hosting provider: its clients, their logins, hosting services and domains.
import { randomBytes } from 'node:crypto';
import { today } from '#contract/calendar-day.ts';
import type { ClientProfile, DomainFields, ServiceFields, Settings } from '#contract/hosting/records.ts';
import { mailboxKey } from '#contract/mail/account.ts';
import type { Words } from '#contract/wording.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection, type Draft } from '#server/platform/store/collection.ts';
import { nextCount } from '#server/platform/store/counters.ts';

export interface HostingClient extends Partial<ClientProfile> {
  clientId: string;
  /** Signs in to mail as the administrator. */
  email: string;
  name: string;
  currency?: string;
  since?: string;
  settings?: Settings;
  /** The last client-area password that was set from here. */
  sealedPassword?: string;
}

export interface HostedService extends Partial<Omit<ServiceFields, 'domain'>> {
  /** A number, as the provider's ids are. */
  serviceId: string;
  clientId: string;
  name: string;
  /** The main domain first, then those added to the package. */
  domains: string[];
  status: string;
  productId?: string;
  orderId?: string;
  since?: string;
  sealedPassword?: string;
}

export interface HostedDomain extends Partial<DomainFields> {
  domainId: string;
  clientId: string;
  domain: string;
  status: string;
  expiryDate: string;
  orderId?: string;
  since?: string;
}

/** One login may manage several clients. It owns the first. */
interface HostingLogin {
  userId: string;
  email: string;
  firstName?: string;
  lastName?: string;
  clientIds: string[];
}

const IDS_START = 1000;

/** What an outside service holds is no part of a company's backup. */
export const OUTSIDE = { module: 'mail', inBackups: false } as const;

export const hostingClients = defineCollection<HostingClient, 'clientId'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-clients',
  noun: 'client',
  idField: 'clientId',
  indexes: ['email'],
});

export const hostedServices = defineCollection<HostedService, 'serviceId'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-services',
  noun: 'service',
  idField: 'serviceId',
});

export const hostedDomains = defineCollection<HostedDomain, 'domainId'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-domains',
  noun: 'domain',
  idField: 'domainId',
});

export const hostingLogins = defineCollection<HostingLogin, 'userId'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-logins',
  noun: 'login',
  idField: 'userId',
});

/** What the sandbox was told to refuse: an action, on one record or on any. */
export const plannedRefusals = defineCollection<{ refusalId: string; action: string; recordId?: string }, 'refusalId'>({
  ...OUTSIDE,
  name: 'hosting-sandbox-refusals',
  noun: 'refusal',
  idField: 'refusalId',
});

export function refuseAction(action: string, [english, swahili]: Words): never {
  const code = `whmcs_api_error:${action}`;
  refuse(422, 'whmcs_api_error', [`${code}:${english}`, `${code}:${swahili}`]);
}

export function obeyRefusals(context: TenantContext, action: string, id?: string): void {
  const isRefused = plannedRefusals.list(context, { action }).some(({ recordId }) => !recordId || recordId === id);
  if (isRefused)
    refuseAction(action, ['The sandbox was told to refuse this.', 'Mfumo wa majaribio umeagizwa kukataa hili.']);
}

/** A number is never given twice, so that nothing points at a deleted record's successor. */
export function nextId(
  context: TenantContext,
  records: { name: string; find(context: TenantContext, id: string): unknown },
): string {
  const id = String(IDS_START + nextCount(context, records.name));
  return records.find(context, id) ? nextId(context, records) : id;
}

export const mintPassword = () => randomBytes(12).toString('base64url');

export function addHostingClient(context: TenantContext, client: Omit<HostingClient, 'clientId'>) {
  const clientId = nextId(context, hostingClients);
  const { firstName = client.name, lastName } = client;
  const email = mailboxKey(client.email);
  hostingLogins.insert(context, {
    userId: nextId(context, hostingLogins),
    email,
    firstName,
    lastName,
    clientIds: [clientId],
  });
  return hostingClients.insert(context, { since: today(), ...client, clientId, firstName, email });
}

export function addHostedService(context: TenantContext, service: Draft<HostedService, 'serviceId'>) {
  const serviceId = nextId(context, hostedServices);
  const username = (service.domains[0] ?? 'user').replaceAll(/[^a-z]/g, '').slice(0, 6) + serviceId;
  const sealedPassword = context.secrets.seal(mintPassword());
  return hostedServices.insert(context, { username, sealedPassword, since: today(), ...service, serviceId });
}

export function addHostedDomain(context: TenantContext, domain: Draft<HostedDomain, 'domainId'>) {
  const nameservers = { ns1: 'ns1.hosting.test', ns2: 'ns2.hosting.test' };
  return hostedDomains.insert(context, {
    since: today(),
    ...nameservers,
    ...domain,
    domainId: nextId(context, hostedDomains),
  });
}

export function loginsOf(context: TenantContext, clientId: string) {
  return hostingLogins.list(context).filter(({ clientIds }) => clientIds.includes(clientId));
}

// A sandbox that plays the hosting provider: its clients, their hosting services and their domains.
import { mailboxKey } from '#contract/mail/account.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection, type Draft } from '#server/platform/store/collection.ts';

export interface HostingClient {
  clientId: string;
  /** Signs in to mail as the administrator. */
  email: string;
  name: string;
}

export interface HostedService {
  /** A number, as the provider's ids are. */
  serviceId: string;
  clientId: string;
  name: string;
  /** The main domain first, then those added to the package. */
  domains: string[];
  status: string;
  nextDueDate?: string;
}

interface HostedDomain {
  domainId: string;
  clientId: string;
  domain: string;
  status: string;
  expiryDate: string;
}

const FIRST_ID = 1001;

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

const idAfter = (last: string | undefined) => String(last ? Number(last) + 1 : FIRST_ID);

export function addHostingClient(context: TenantContext, { email, name }: Omit<HostingClient, 'clientId'>) {
  const clientId = idAfter(hostingClients.latest(context, 1)[0]?.clientId);
  return hostingClients.insert(context, { clientId, email: mailboxKey(email), name });
}

export function addHostedService(context: TenantContext, service: Draft<HostedService, 'serviceId'>) {
  const serviceId = idAfter(hostedServices.latest(context, 1)[0]?.serviceId);
  return hostedServices.insert(context, { ...service, serviceId });
}

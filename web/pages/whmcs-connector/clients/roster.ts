import { signal } from '@preact/signals';
import { fullName, type HostingClient, type HostingClientState, type Roster } from '#contract/hosting/records.ts';
import { plainLetters } from '#contract/search-text.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { connector, createSnapshot } from '../frame/connector.ts';

export const nameOf = (client: HostingClient) => fullName(client) || client.email || `#${client.whmcsClientId}`;

function withoutBilling(client: HostingClient): HostingClientState {
  return {
    ...client,
    name: nameOf(client),
    status: client.status || 'Unknown',
    unpaidCount: null,
    outstanding: null,
    maxDaysOverdue: 0,
    bucket: 'current',
    currencyCode: client.currency,
  };
}

const mostOverdueFirst = (one: HostingClientState, other: HostingClientState) =>
  (other.maxDaysOverdue ?? 0) - (one.maxDaysOverdue ?? 0);

/** What is typed in the list's search box. */
export const rosterQuery = signal('');

/** A server without the roster still lists its clients: the first of them, or of those searched for. */
async function readRoster(query: { refresh?: true }): Promise<Result<Roster>> {
  const states = await connector.call('GET /whmcs-connector/client-states', { query });
  if (states.status !== 404)
    return mapResult(states, ({ clients = [], ...reply }) => ({
      ...reply,
      clients: clients.toSorted(mostOverdueFirst),
    }));
  const plain = await connector.call('GET /whmcs-connector/clients', {
    query: { limit: 200, search: rosterQuery.value.trim() },
  });
  return mapResult(plain, ({ clients = [], total }) => ({ clients: clients.map(withoutBilling), total }));
}

export const roster = createSnapshot(readRoster);

/** In lower case, as a search of the list expects it. */
export const clientSearchText = (client: HostingClientState) =>
  plainLetters([client.name, client.email, client.companyName, client.phoneNumber, client.whmcsClientId].join(' '));

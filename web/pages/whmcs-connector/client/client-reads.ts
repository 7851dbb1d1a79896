import type { ClientDetail } from '#contract/hosting/records.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { connector } from '../frame/connector.ts';

const readClient = (clientId: string) =>
  worded(connector.call('GET /whmcs-connector/clients/:clientId', { params: { clientId } }));

/** Nothing where the billing system cannot list them. */
async function readLogins(clientId: string) {
  const reply = await connector.call('GET /whmcs-connector/clients/:clientId/users', { params: { clientId } });
  return reply.ok && reply.data.supported !== false ? reply.data.users : undefined;
}

/** Requests are limited for each address, so the logins are asked for only when the reply lacks them. */
export async function readClientWithLogins(clientId: string) {
  const reply = await readClient(clientId);
  if (!reply.ok) return reply;
  const { users, usersSupported } = reply.data;
  const data: ClientDetail = {
    ...reply.data,
    users: usersSupported === false ? undefined : (users ?? (await readLogins(clientId))),
  };
  return { ...reply, data };
}

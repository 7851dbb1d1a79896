/*
 * Holds the accounts, pages and lead form that the sandbox offers, and turns a sign-in into stored
 * records. `grantConnection` comes first, because `pullAccounts` copies the platform, connection
 * and client from its result. Both look for an existing record before they insert, so repeating
 * them adds no duplicates.
 */
import type { MetaPage } from '#contract/ads-manager/account.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { type Account, accounts, type Connection, connections, trackingObjects } from './records.ts';

type Offered = Pick<Account, 'name' | 'currency' | 'canAdvertise' | 'statusNote'> & { externalAccountId: string };

/**
 * Keyed by platform; callers fall back to an empty list for one that is not here. An entry with a
 * `statusNote` is passed over by `sampleAccount`, so for google it takes 'Sandbox Google TZS' and
 * not the manager account.
 */
export const OFFERED_ACCOUNTS: Partial<Record<string, Offered[]>> = {
  meta: [
    { name: 'Sandbox Meta TZS', currency: 'TZS', externalAccountId: 'act_1001' },
    { name: 'Sandbox Meta USD', currency: 'USD', externalAccountId: 'act_1002' },
  ],
  google: [
    {
      name: 'Sandbox Google Manager',
      currency: 'TZS',
      externalAccountId: '200-000-0001',
      canAdvertise: false,
      statusNote: 'manager',
    },
    { name: 'Sandbox Google TZS', currency: 'TZS', externalAccountId: '200-000-0002' },
  ],
  x: [{ name: 'Sandbox X TZS', currency: 'TZS', externalAccountId: '18ce3001' }],
  linkedin: [{ name: 'Sandbox LinkedIn USD', currency: 'USD', externalAccountId: '504001' }],
};

export const SANDBOX_PAGES = [
  {
    pageId: '1100001',
    name: 'Sandbox Shop',
    category: 'Shopping & retail',
    followersCount: 8400,
    instagram: { igUserId: '1780001', username: 'sandbox.shop', followersCount: 6150, mediaCount: 214, reach7d: 3920 },
  },
  { pageId: '1100002', name: 'Sandbox Wholesale', category: 'Wholesale & supply', followersCount: 1260 },
] satisfies MetaPage[];

export const LEAD_FORM = { formId: '3300001', formName: 'Request a quote (sandbox)' };

/** Signing in again renews the connection, and makes no twin. */
export function grantConnection(context: TenantContext, platform: string, clientId?: string): Connection {
  // The client is part of the match: two clients on one platform get a connection each, and a
  // sign-in without a client renews only a connection without one.
  const known = connections.list(context, { platform }).find((connection) => connection.clientId === clientId);
  const live = { status: 'connected', health: 'ok' };
  return known
    ? connections.update(context, known.connectionId, live)
    : connections.insert(context, {
        ...live,
        platform,
        clientId,
        displayName: 'Sandbox user',
        accountHandle: 'sandbox',
      });
}

function addAccount(
  context: TenantContext,
  { platform, connectionId, clientId }: Connection,
  offered: Offered,
): Account {
  const account = accounts.insert(context, { ...offered, platform, connectionId, clientId, fundingOk: true });
  // Of the two Meta accounts only the TZS one gets a pixel. `tagState` therefore answers 'ok' for
  // act_1001 and, with no other pixels, 'other_account' for act_1002.
  if (platform === 'meta' && account.currency === 'TZS') {
    const { adAccountId } = account;
    trackingObjects.insert(context, {
      platform,
      adAccountId,
      kind: 'pixel',
      name: 'Sandbox pixel',
      externalId: '2200001',
      status: 'verified',
    });
  }
  return account;
}

/** Every account of the sign-in. One that is known already stays with the client who has it. */
export function pullAccounts(context: TenantContext, connection: Connection): Account[] {
  // The lookup goes by external id alone, so an account first pulled through another connection
  // comes back with the connection and client it already has.
  return (OFFERED_ACCOUNTS[connection.platform] ?? []).map(
    (offered) =>
      accounts.findBy(context, { externalAccountId: offered.externalAccountId }) ??
      addAccount(context, connection, offered),
  );
}

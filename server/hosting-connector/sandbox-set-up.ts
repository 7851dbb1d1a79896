// For the demo and the tests: a company connected to the sandbox, and a move from an old host.
import { mintPassword } from '#server/outside/hosting/provider.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

export const CONNECTOR_API = '/api/whmcs-connector';
export const BILLING_URL = 'https://billing.hosting.test';

/**
 * The default secret is minted here and not returned, so a caller that has to present it later
 * must pass its own.
 */
export async function connectToSandbox({ api }: SignedIn, inboundSharedSecret = mintPassword()): Promise<void> {
  await api.put(`${CONNECTOR_API}/connection`, {
    baseUrl: BILLING_URL,
    defaultCurrencyCode: 'TZS',
    apiIdentifier: mintPassword(),
    apiSecret: mintPassword(),
    accessKey: '',
    inboundSharedSecret,
    inventoryPublishDefaultCategory: 'Hosting',
    tinCustomFieldId: '1',
    additionalAllowedSourceUrls: [],
    inboundAllowedIpCidrs: [],
    orderProductGroupIds: [],
    hiddenProductIds: [],
  });
  // Awaited after the connection is saved, so a failure there leaves the destination unset. The
  // host is the same name that serviceReply gives as `serverhostname`.
  await api.put(`${CONNECTOR_API}/migrations/destination`, {
    host: 'server1.hosting.test',
    username: 'root',
    apiToken: mintPassword(),
    port: null,
    verifyCertificate: true,
  });
}

export function emailJobOf(account: { domain: string; username: string; password: string }, localParts: string[]) {
  const addresses = localParts.map((localPart) => `${localPart}@${account.domain}`);
  return {
    label: '',
    source: { ...account, apiToken: '' },
    whmcsClientId: '',
    rewriteFromDomain: '',
    rewriteToDomain: '',
    destinationCpanelUser: '',
    mailboxes: addresses.map((address) => ({ sourceEmail: address, sourcePassword: '', destinationEmail: address })),
    options: {
      skipFolders: [],
      skipAllMailFolder: true,
      onlySince: '',
      maxMessageBytes: 0,
      concurrency: 2,
      provisionDestinationMailboxes: true,
      copyQuotas: true,
      resetExistingDestinationPasswords: false,
      resetSourceMailboxPasswords: false,
    },
  };
}

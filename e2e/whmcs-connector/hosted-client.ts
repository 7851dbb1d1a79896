import { CONNECTOR_API, connectToSandbox } from '#server/hosting-connector/sandbox-set-up.ts';
import { addHostingClient } from '#server/outside/hosting/provider.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';

/** The sandbox gives this to the first record of each kind. */
export const ID = '1001';

/** Connects the company and gives it a client. Answers a domain name that nobody holds. */
export async function hostAsha(company: SignedIn): Promise<string> {
  const domain = `duka-${crypto.randomUUID().slice(0, 8)}.test`;
  await connectToSandbox(company);
  addHostingClient(company.context, {
    name: 'Asha Mrisho',
    firstName: 'Asha',
    lastName: 'Mrisho',
    email: `asha@home-${domain}`,
    phoneNumber: '+255754000111',
  });
  return domain;
}

export function order({ api }: SignedIn, domainName: string, { markAsPaid = true } = {}) {
  return api.post(`${CONNECTOR_API}/orders`, {
    whmcsClientId: ID,
    productId: 1,
    billingCycle: 'annually',
    domainName,
    domainType: 'register',
    years: 1,
    paymentMethod: 'banktransfer',
    markAsPaid,
    acceptOrder: true,
  });
}

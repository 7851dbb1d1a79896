/*
 * Sets up a hosting client, its service and two mailboxes in a tenant for tests, and makes mail
 * tokens directly, without the codes and passwords of the sign-in routes.
 */
import { randomUUID } from 'node:crypto';
import { addHostMailbox } from '#server/outside/hosting/mailboxes.ts';
import { addHostedService, addHostingClient } from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { saveProfile } from '../account-routes.ts';
import { type MailPerson, mailPortal, personFor } from '../mail-people.ts';
import { savePassword } from '../seats.ts';

export const MAILBOX_PASSWORD = 'mailbox-password-1';

export function mailTokenOf(context: TenantContext, address: string, role: MailPerson['role']): string {
  return mailPortal.signIn(context, personFor(context, address, role).personId).token;
}

/** Gives a company a hosting service on a domain of its own, with the connected mailboxes `accounts` and `info`. */
export function hostedCompany(context: TenantContext) {
  // The random part keeps companies made by separate calls apart. The owner's address is on a
  // `home-` domain, so it is not one of the service's mailboxes.
  const domain = `shop-${randomUUID().slice(0, 8)}.test`;
  const { clientId, email: admin } = addHostingClient(context, { email: `owner@home-${domain}`, name: 'Asha Mrisho' });
  const service = addHostedService(context, {
    clientId,
    name: 'Business Hosting',
    domains: [domain],
    status: 'Active',
  });

  function addMailbox(localPart: string, senderName: string) {
    const address = `${localPart}@${domain}`;
    addHostMailbox(context, { address, serviceId: service.serviceId, password: MAILBOX_PASSWORD });
    // The host and the saved copy get the same password, which is what makes the mailbox
    // connected. A test that then changes the host's password sees the saved one refused.
    savePassword(context, address, MAILBOX_PASSWORD);
    saveProfile(context, { emailAddress: address, senderName });
    return address;
  }

  return {
    domain,
    admin,
    whmcsServiceId: Number(service.serviceId),
    accounts: addMailbox('accounts', 'Shop Accounts'),
    info: addMailbox('info', 'Shop Info'),
    // The owner's address alone gives an admin token; every other address gives a user token.
    tokenOf: (address: string) => mailTokenOf(context, address, address === admin ? 'admin' : 'user'),
  };
}

/*
 * Holds the company's sending domain as one shared resource, along with the steps that change it.
 * Setup and validation write their answer straight into the resource, while removal has it
 * reloaded, so whatever draws from it follows without fetching for itself.
 */
import type { SendingDomain } from '#contract/notifications/senders.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { saveOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { couldNotRemove } from '#features/connection-card.tsx';
import { runRequest } from '#ui/actions/run-request.ts';

/** The company's authenticated domain, or the one on its way there; null when it has none. */
export const sendingDomain = createResource(async () =>
  mapResult(await companyData.call('GET /domain-auth'), ({ domains }) => domains?.[0] ?? null),
);

/** DKIM is the delivery service's own affair, and takes no part. */
export const isAuthenticated = ({ spfStatus, dmarcStatus }: SendingDomain) =>
  spfStatus === 'verified' && dmarcStatus === 'verified';

/**
 * `step` completes the endpoint path, and both steps answer with the full domain record.
 */
export async function sendDomainStep(step: 'setup' | 'validate', domain: string): Promise<Result<SendingDomain>> {
  const result = await saveOnce(() => companyData.call(`POST /domain-auth/${step}`, { body: { domain } }));
  // Only a success replaces the shared record; after a failure the last known one stays. The
  // caller gets the result either way and does the telling.
  if (result.ok) sendingDomain.update(() => result.data);
  return result;
}

/**
 * Asks first, naming the address that emails will come from afterwards. Passing `sendingDomain` as
 * `reload` lets the card find out that the record is gone.
 */
export function removeDomainAuth(domain: string): Promise<boolean> {
  const { noReplyAddress } = deployment;
  return runRequest({
    confirm: lang(
      `Remove domain authentication for ${domain}? Email authentication will stop and emails will be sent from ${noReplyAddress}.`,
      `Ondoa uthibitisho wa kikoa ${domain}? Uthibitisho utasimama na barua pepe zitatumwa kutoka ${noReplyAddress}.`,
    ),
    request: () => companyData.call('DELETE /domain-auth/:domain', { params: { domain } }),
    success: lang('Domain authentication removed.', 'Uthibitisho wa kikoa umeondolewa.'),
    failure: couldNotRemove,
    reload: sendingDomain,
  });
}

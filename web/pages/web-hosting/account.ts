/*
 * Holds the hosting data of the company, together with the words, links and table settings built
 * on it. Services, domains and invoices are read through heldList, which turns the status of a
 * reply into two shared signals, one for a missing account and one for a member without access.
 * emptyText and buyAction read the first, so their words change once a list has been answered.
 */
import { signal } from '@preact/signals';
import type { AccountInvoice } from '#contract/hosting/account-requests.ts';
import { hasStatus } from '#contract/hosting/billing.ts';
import type { HostingService } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { showSection } from '#core/page-navigation.ts';
import { follow } from '#core/requests/changes.ts';
import { createModuleData } from '#core/requests/module-data.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { actingUserId, tenantId } from '#core/session/session-store.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { textColumn } from '#ui/table/columns.tsx';
import { isClosedToMember } from './hosting-access.ts';

export const hosting = createModuleData({
  supplies: () => ({ tenantId: tenantId() }),
  alwaysInQuery: true,
  mayBeEmpty: true,
  worded,
  changes: { '/web-hosting/sso': [] },
});

/**
 * Reads the company and the acting user at the time of the call, so the result should not be kept
 * across a change of either.
 */
export const byMember = () => ({ tenantId: tenantId(), userId: actingUserId() });

/**
 * The three held lists all write this, so it reflects whichever of them was answered last.
 */
export const isAccountMissing = signal(false);

/** A 409 says that the company has no hosting account yet, and so holds nothing. */
function heldList<Entry>(read: () => Promise<Result<Entry[]>>) {
  const resource = createResource(async () => {
    const result = await worded(read());
    // Both signals are set on each reply and not only on a refusal, so a later success clears them
    // again.
    isAccountMissing.value = result.status === 409;
    isClosedToMember.value = result.status === 403;
    // Without this a company that has yet to buy would see a failed list in place of an empty one.
    // A 403 is passed on as the failure it is.
    return result.status === 409 ? succeed<Entry[]>([]) : result;
  });
  return follow(resource, '/web-hosting');
}

/**
 * Read without heldList, so a 409 here stays a failure and leaves both signals alone.
 */
export const account = hosting.resource('GET /web-hosting/account');
export const services = heldList(() => hosting.rows('GET /web-hosting/services', 'services?'));
export const domains = heldList(() => hosting.rows('GET /web-hosting/domains', 'domains?'));
export const invoices = heldList(() => hosting.rows('GET /web-hosting/invoices', 'invoices?'));

/** For a list that may be empty because the company has yet to buy. */
export const emptyText = (usual: string, firstStep = '') =>
  isAccountMissing.value
    ? lang("Your hosting account isn't set up yet.", 'Akaunti yako ya hosting bado haijaundwa.') + firstStep
    : usual;

export const buyAction = () => ({
  label: isAccountMissing.value
    ? lang('Buy your first package →', 'Nunua kifurushi cha kwanza →')
    : lang('Buy hosting →', 'Nunua hosting →'),
  run: () => showSection('buy'),
});

/**
 * A draft can be paid too, not only an invoice that is unpaid or overdue.
 */
export const isPayable = (invoice: AccountInvoice) => hasStatus(invoice, 'unpaid', 'overdue', 'draft');
export const serviceName = (service: HostingService) => service.name || service.product || lang('Hosting', 'Hosting');
/**
 * An all-zero date stands for no date and becomes an empty text; undefined is passed through.
 */
export const dayOf = (day?: string) => (day === '0000-00-00' ? '' : day);

/**
 * The cPanel and mailbox links fall back on the server's host name when the service has no domain,
 * but webmail needs the domain itself. A link that cannot be built is left falsy, which linkAction
 * turns into no action.
 */
export function panelLinks({ domain, serverhostname }: HostingService) {
  const host = domain || serverhostname;
  return {
    cpanel: host && `https://${host}/cpanel`,
    webmail: domain && `https://${domain}/webmail`,
    mailboxes: host && `https://${host}:2083/frontend/jupiter/email_accounts/index.html`,
  };
}

/**
 * Gives false where there is no address, so the result must be filtered or tested before it is
 * used as an action.
 */
export const linkAction = (label: string, address: string | undefined) =>
  Boolean(address) && { label, run: () => openExternal(address) };

export const serviceColumn = () =>
  textColumn(lang('Service', 'Huduma'), serviceName, { strong: true, detail: (service) => service.domain });

/**
 * A function because its texts depend on isAccountMissing; built once as a constant, they would
 * keep the words of the first moment.
 */
export const serviceListProps = () => ({
  source: services,
  rowKey: (service: HostingService) => String(service.id),
  failed: lang('Could not load services', 'Imeshindwa kupakia huduma'),
  empty: emptyText(lang('No active services.', 'Hakuna huduma hai.')),
  emptyAction: buyAction(),
});

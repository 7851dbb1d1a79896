import type { MailDiscovery, SendingDomain } from '#contract/notifications/senders.ts';

// The local server asks no name server, and its answers say so.

/** The names that most hosting companies give a domain's mail servers. */
export function discoverMailServers(domain: string): MailDiscovery {
  const host = `mail.${domain}`;
  return {
    smtpHost: host,
    smtpPort: 465,
    secure: true,
    imapHost: host,
    imapPort: 993,
    reachable: false,
    detail: 'These are the usual server names. The local server cannot try them.',
  };
}

/** Domains ending in `.test` exist nowhere, so the sandbox may play their records as published. */
export function checkMailRecords(domain: string): Omit<SendingDomain, 'domain'> {
  return domain.endsWith('.test')
    ? {
        spfStatus: 'verified',
        dmarcStatus: 'verified',
        detail: 'Sandbox: the records of a .test domain count as published.',
      }
    : {
        spfStatus: 'pending',
        dmarcStatus: 'pending',
        detail: 'Sandbox: the local server cannot read public DNS records.',
      };
}

/** A `.test` domain points at the storefront, unless its name holds "missing" or "wrong". */
export function checkStoreDomain(domain: string): { status: 'ok' | 'not_found' | 'misconfigured'; message: string } {
  if (!domain.endsWith('.test')) {
    return { status: 'not_found', message: 'Sandbox: the local server cannot read public DNS records.' };
  }
  if (domain.includes('missing')) return { status: 'not_found', message: `Sandbox: ${domain} has no DNS record yet.` };
  return domain.includes('wrong')
    ? { status: 'misconfigured', message: `Sandbox: ${domain} points at another server.` }
    : { status: 'ok', message: `Sandbox: ${domain} points at the storefront.` };
}

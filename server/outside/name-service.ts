import { inBoth } from '#contract/both-languages.ts';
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
    detail: inBoth([
      'These are the usual server names. The local server cannot try them.',
      'Haya ni majina ya kawaida ya seva. Seva ya ndani haiwezi kuyajaribu.',
    ]),
  };
}

/** Domains ending in `.test` exist nowhere, so the sandbox may play their records as published. */
export function checkMailRecords(domain: string): Omit<SendingDomain, 'domain'> {
  return domain.endsWith('.test')
    ? {
        spfStatus: 'verified',
        dmarcStatus: 'verified',
        detail: inBoth([
          'Sandbox: the records of a .test domain count as published.',
          'Majaribio: rekodi za kikoa cha .test huhesabiwa kuwa zimechapishwa.',
        ]),
      }
    : {
        spfStatus: 'pending',
        dmarcStatus: 'pending',
        detail: inBoth([
          'Sandbox: the local server cannot read public DNS records.',
          'Majaribio: seva ya ndani haiwezi kusoma rekodi za DNS za umma.',
        ]),
      };
}

/** A `.test` domain points at the storefront, unless its name holds "missing" or "wrong". */
export function checkStoreDomain(domain: string): { status: 'ok' | 'not_found' | 'misconfigured'; message: string } {
  if (!domain.endsWith('.test')) {
    return {
      status: 'not_found',
      message: inBoth([
        'Sandbox: the local server cannot read public DNS records.',
        'Majaribio: seva ya ndani haiwezi kusoma rekodi za DNS za umma.',
      ]),
    };
  }
  if (domain.includes('missing'))
    return {
      status: 'not_found',
      message: inBoth([`Sandbox: ${domain} has no DNS record yet.`, `Majaribio: ${domain} bado haina rekodi ya DNS.`]),
    };
  return domain.includes('wrong')
    ? {
        status: 'misconfigured',
        message: inBoth([
          `Sandbox: ${domain} points at another server.`,
          `Majaribio: ${domain} inaelekeza kwenye seva nyingine.`,
        ]),
      }
    : {
        status: 'ok',
        message: inBoth([
          `Sandbox: ${domain} points at the storefront.`,
          `Majaribio: ${domain} inaelekeza kwenye duka.`,
        ]),
      };
}

import type { MailboxMove, OldAccount } from '#contract/hosting/migration-requests.ts';
import { domainOf } from '#contract/mail/account.ts';

export const BYTES_PER_MB = 1_048_576;

export type Source = OldAccount & { host: string };

export interface QueueRow extends MailboxMove {
  note: string;
  isReady?: boolean;
  /** A job has had it. */
  isStarted?: boolean;
}

export const bareDomain = (typed: string) =>
  typed
    .trim()
    .toLowerCase()
    .replace(/^https?:\/\//, '')
    .replace(/^www\./, '')
    .replace(/[/:].*/, '');

function sourceOf(first: Source, second: Source): Source {
  return {
    domain: first.domain || second.domain,
    username: first.username || second.username,
    password: first.password || second.password,
    apiToken: first.apiToken || second.apiToken,
    host: first.host || second.host,
  };
}

const namesOtherDomain = (one: Source, other: Source) =>
  Boolean(one.domain && other.domain) && bareDomain(one.domain) !== bareDomain(other.domain);

/** The transfer section's account comes first, but one domain's login is never sent to another's host. */
export function jobSource(own: 'transfer' | 'email', sections: Record<'transfer' | 'email', Source>): Source {
  return namesOtherDomain(sections.transfer, sections.email)
    ? sections[own]
    : sourceOf(sections.transfer, sections.email);
}

export function rowOf(address: string, rest: Partial<QueueRow>): QueueRow {
  const email = address.trim().toLowerCase();
  return {
    sourceEmail: email,
    destinationEmail: email,
    sourcePassword: '',
    destinationPassword: '',
    note: '',
    ...rest,
  };
}

export function parseMailboxList(text: string, note: string): QueueRow[] {
  return text.split(/\r?\n/).flatMap((line) => {
    const [address = '', sourcePassword = ''] = line.split(/[,;\t]/).map((field) => field.trim());
    return domainOf(address) && !address.startsWith('#')
      ? [rowOf(address, { sourcePassword, note, isStarted: false })]
      : [];
  });
}

/**
 * A mailbox that is queued already takes what the new row knows. One that was started goes once more when it was pasted
 * again or has another password, but not when it was only looked up.
 */
export function withQueued(queue: QueueRow[], rows: QueueRow[]): QueueRow[] {
  const byAddress = new Map(queue.map((row) => [row.sourceEmail, row]));
  for (const row of rows) {
    const known = Object.fromEntries(Object.entries(row).filter(([, value]) => value));
    const held = byAddress.get(row.sourceEmail) ?? row;
    const next = { ...held, ...known };
    const hasNewPassword =
      next.sourcePassword !== held.sourcePassword || next.destinationPassword !== held.destinationPassword;
    byAddress.set(row.sourceEmail, {
      ...next,
      isStarted: held.isStarted && row.isStarted !== false && !hasNewPassword,
    });
  }
  return [...byAddress.values()];
}

/*
 * Holds the recipients of the email being written, and what is known of each address. Adding
 * merges people into the list and starts a check in the background; its verdicts land in a
 * separate map keyed by lower-case address. Removing a recipient leaves the verdict in place, so
 * adding the address again needs no new check.
 */
import { signal } from '@preact/signals';
import { isEmailAddress } from '#contract/email-address.ts';
import { messagingChecks } from '#features/messaging-data.ts';
import { type Recipient, withRecipients } from './recipient-rules.ts';

const MOST_CHECKED = 500;

/** `unchecked` is an address whose check failed: it is sent to, but nothing is known of it. */
interface Verdict {
  state: 'deliverable' | 'undeliverable' | 'unchecked';
  reason?: string | undefined;
}

export const emailRecipients = signal<Recipient[]>([]);
/**
 * A count and not a flag, since a second check can start before the first has answered.
 */
export const checksOut = signal(0);
const verdicts = signal<ReadonlyMap<string, Verdict>>(new Map());

export const verdictOn = ({ email }: Recipient) => verdicts.value.get(email.toLowerCase());

/**
 * An address without a verdict passes as long as it is well formed.
 */
export function cannotReceive(recipient: Recipient): boolean {
  return verdictOn(recipient)?.state === 'undeliverable' || !isEmailAddress(recipient.email);
}

export async function runDeliverabilityCheck(): Promise<void> {
  const pending = emailRecipients.value.filter((recipient) => isEmailAddress(recipient.email) && !verdictOn(recipient));
  if (pending.length === 0) return;
  checksOut.value += 1;
  // Addresses beyond the first 500 get no verdict from an answered check, so they are still
  // pending at the next one.
  const emails = pending.slice(0, MOST_CHECKED).map(({ email }) => email);
  const reply = await messagingChecks.call('POST /email/validate-addresses', { body: { emails }, bare: true });
  checksOut.value -= 1;
  const results = reply.ok ? reply.data.results : undefined;

  // Copied after the reply, not before the call, so that verdicts from a check that ended
  // meanwhile are kept. A new map is needed because a signal does not notice changes inside the
  // old one.
  const next = new Map(verdicts.value);
  for (const { email, ok, reason } of results ?? [])
    next.set(email.toLowerCase(), { state: ok ? 'deliverable' : 'undeliverable', reason });
  // A send is never held back because the checker is down.
  for (const recipient of results ? [] : pending)
    next.set(recipient.email.toLowerCase(), verdictOn(recipient) ?? { state: 'unchecked' });
  verdicts.value = next;
}

/** Answers how many were new. */
export function addRecipients(people: Recipient[]): number {
  const before = emailRecipients.value.length;
  emailRecipients.value = withRecipients(emailRecipients.value, people);
  void runDeliverabilityCheck();
  return emailRecipients.value.length - before;
}

/**
 * False for an address already listed, even if this call filled in its name or phone.
 */
export function addEmailRecipient(email: string, name?: string, phone?: string): boolean {
  return addRecipients([{ email, name, phone }]) > 0;
}

/** Answers how many went. */
export function removeRecipients(isToGo: (recipient: Recipient) => boolean): number {
  const before = emailRecipients.value;
  emailRecipients.value = before.filter((recipient) => !isToGo(recipient));
  return before.length - emailRecipients.value.length;
}

// Whether the server can open each address.
import { type HostedMailbox, mailboxKey, sameMailbox, type Seat } from '#contract/mail/account.ts';
import { me, sessionSignal } from '../session/mail-session.ts';
import { addressOf, externalAccountFor, isDisconnectedMailbox, isGranted, serviceIdForMailbox } from './mailboxes.ts';

/** What has been learnt since the account was read, which goes before the account's own seats. */
const learntSeats = sessionSignal<ReadonlyMap<string, Seat>>(new Map());

export function ingestSeats(rows: Seat[]): void {
  // A row without a badge or an address is dropped, so it cannot hide what is already known of a
  // mailbox.
  const seats = rows
    .filter((row) => row.badge && addressOf(row))
    .map((row) => [mailboxKey(addressOf(row)), row] as const);
  // A new map is assigned because the signal notices a changed reference, not a change inside the
  // map. Later rows replace earlier ones under the same key.
  learntSeats.value = new Map([...learntSeats.value, ...seats]);
}

export function seatFor(address: string): Seat | undefined {
  return (
    learntSeats.value.get(mailboxKey(address)) ?? me.value?.seats?.find((seat) => sameMailbox(addressOf(seat), address))
  );
}

/**
 * A known seat settles the answer, even when it says no. Without one, an external account counts
 * unless it is disconnected, and the account's own list of connected mailboxes comes last.
 */
export function isImapConnected(address: string): boolean {
  const seat = seatFor(address);
  if (seat) return seat.inboxAction === 'open';
  if (externalAccountFor(address) && !isDisconnectedMailbox(address)) return true;
  return !!me.value?.connectedMailboxes?.some((connected) => sameMailbox(connected, address));
}

export function markImapConnected(address: string, isConnected: boolean): void {
  const isExternal = !!externalAccountFor(address);
  // Applies to hosted mailboxes only: a connected one gets 'show', while an external one is
  // 'hidden' in either state.
  const hostedReveal = isConnected ? 'show' : 'connect_or_reset';
  ingestSeats([
    {
      email: address,
      origin: isExternal ? 'external' : 'hosted',
      badge: isConnected ? 'connected' : 'not_connected',
      revealAction: isExternal ? 'hidden' : hostedReveal,
      inboxAction: isConnected ? 'open' : 'connect',
      serviceId: serviceIdForMailbox(address),
    },
  ]);
}

export function ingestMailboxRows(rows: HostedMailbox[]): void {
  ingestSeats(rows);
  for (const row of rows.filter(({ badge }) => !badge)) {
    // For rows without a badge, inboxAction outranks imapConnected. When neither is given the
    // result is undefined, and what was known stays as it is.
    const isConnected = row.inboxAction ? row.inboxAction === 'open' : row.imapConnected;
    if (isConnected !== undefined) markImapConnected(addressOf(row), isConnected);
  }
}

export function needsPassword(address: string): boolean {
  if (externalAccountFor(address) || isDisconnectedMailbox(address)) return false;
  const seat = seatFor(address);
  // Either sign is enough: a seat whose inbox action is 'open' still needs a password if its
  // reveal action is 'connect_or_reset'.
  if (seat) return seat.inboxAction === 'connect' || seat.revealAction === 'connect_or_reset';
  return !isImapConnected(address) && isGranted(address);
}

/*
 * Works out which mailboxes to watch for new letters, and keeps the stored list of used mailboxes
 * that feeds into it. Session accounts, the open mailbox and that list are pooled, then cut down
 * to the addresses that are still connected.
 */
import { computed } from '@preact/signals';
import { readStoredJson, writeStoredJson } from '#core/storage/storage.ts';
import { isDisconnectedMailbox, mailboxList, preferredMailbox, primaryMailbox } from '../accounts/mailboxes.ts';
import { isImapConnected } from '../accounts/seats.ts';
import { distinctMailboxes } from '../alerts/alert-rules.ts';
import { USED_MAILBOXES_KEY } from '../cache/device-storage.ts';
import { openMailbox } from '../inbox/inbox-state.ts';
import { isOrgAdmin } from '../services/hosting.ts';
import { me } from '../session/mail-session.ts';

/** Most recent first. */
export function usedMailboxes(): string[] {
  const stored = readStoredJson<unknown>(USED_MAILBOXES_KEY);
  // A stored value that is no array counts as an empty list.
  return Array.isArray(stored) ? distinctMailboxes(stored.map(String)) : [];
}

export function rememberUsedMailbox(address: string): void {
  // The address goes in front of the old list, which keeps the newest first.
  writeStoredJson(USED_MAILBOXES_KEY, distinctMailboxes([address, ...usedMailboxes()]));
}

/** The mailboxes whose new letters are announced. An administrator's are not the whole organisation's. */
export const watchedMailboxes = computed(() => {
  // Without a session both lists are empty, so the spreads below still work.
  const { grants = [], externalAccounts = [] } = me.value ?? {};
  const candidates = [
    openMailbox.value,
    preferredMailbox(),
    primaryMailbox(),
    ...[...grants, ...externalAccounts].map(({ emailAddress }) => emailAddress),
    ...usedMailboxes(),
    ...(isOrgAdmin() ? [] : mailboxList.value),
  ];
  return distinctMailboxes(candidates.filter((address) => !isDisconnectedMailbox(address) && isImapConnected(address)));
});

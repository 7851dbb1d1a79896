/*
 * Keeps the sender name and picture of each mailbox within the signed-in account and answers
 * lookups by address. Loading and saving both end in ingestProfiles, which merges what arrived
 * into the account; the computed map is then rebuilt, and whatever reads it while rendering
 * follows.
 */
import { computed } from '@preact/signals';
import { localPartOf, type MailboxProfile, mailboxKey } from '#contract/mail/account.ts';
import { mergeProfiles, profileKey } from '../session/known-profiles.ts';
import { mailCall } from '../session/mail-call.ts';
import { changeAccount, me } from '../session/mail-session.ts';

const SAFE_PICTURE = /^(data:image\/(png|jpe?g);base64,[\w+/=]+|https:\/\/[^\s<>"']+)$/i;

/**
 * Without an account or profiles the map is empty, so lookups need no check of their own.
 */
const profiles = computed(() => new Map(me.value?.profiles?.map((profile) => [profileKey(profile), profile])));

export function ingestProfiles(arrived: MailboxProfile[]): void {
  // Peeking keeps an effect that calls this from subscribing to the account it is changing.
  changeAccount({ profiles: mergeProfiles(me.peek()?.profiles, arrived) });
}

export const senderNameFor = (address: string) => profiles.value.get(mailboxKey(address))?.senderName?.trim() ?? '';

export const mailboxName = (address: string) => senderNameFor(address) || localPartOf(address) || address;

export function avatarUrlFor(address: string): string | undefined {
  const picture = profiles.value.get(mailboxKey(address))?.avatarUrl?.trim() ?? '';
  return SAFE_PICTURE.test(picture) ? picture : undefined;
}

/** Profiles only dress the page, so a failure is passed over. */
export async function loadProfiles(addresses: string[]): Promise<void> {
  const emails = [...new Set(addresses.map(mailboxKey).filter(Boolean))].join(',');
  if (!emails) return;
  const result = await mailCall('GET /mail/mailbox-profiles', { query: { emails } });
  if (result.ok) ingestProfiles(result.data.profiles ?? []);
}

export async function saveSenderName(email: string, senderName: string) {
  const result = await mailCall('POST /mail/mailbox-profiles', { body: { email, senderName } });
  // If the reply carries no profile, the values just sent stand in for it.
  if (result.ok) ingestProfiles([result.data.profile ?? { emailAddress: email, senderName }]);
  return result;
}

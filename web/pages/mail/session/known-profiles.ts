import { type MailboxProfile, mailboxKey } from '#contract/mail/account.ts';

export const profileKey = ({ emailAddress, email }: MailboxProfile) => mailboxKey(emailAddress || email);

/** No reply holds every address, so what it leaves out stays known, and so does a picture that it does not mention. */
export function mergeProfiles(known: MailboxProfile[] = [], arrived: MailboxProfile[] = []): MailboxProfile[] {
  const merged = new Map(known.map((profile) => [profileKey(profile), profile]));
  for (const profile of arrived.filter(profileKey)) {
    const key = profileKey(profile);
    merged.set(key, { ...profile, avatarUrl: profile.avatarUrl ?? merged.get(key)?.avatarUrl });
  }
  return [...merged.values()];
}

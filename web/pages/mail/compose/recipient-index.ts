/*
 * Collects the addresses that can be suggested while a recipient is typed. They come from the
 * letters loaded in the inbox state and from one reading of the Sent folder, which
 * warmRecipientIndex puts into a session signal. The merge reads both signals by value, so a
 * computed built on it is renewed when either changes.
 */
import { mailboxKey, sameMailbox } from '#contract/mail/account.ts';
import { parseAddress, type ParsedAddress, splitAddressField } from '#contract/mail/addresses.ts';
import type { MailMessage } from '#contract/mail/letter.ts';
import { currentMailbox } from '../accounts/mailboxes.ts';
import { folderModel } from '../inbox/folder-model.ts';
import { messages } from '../inbox/inbox-state.ts';
import { mailCall } from '../session/mail-call.ts';
import { sessionSignal } from '../session/mail-session.ts';

type Sighting = ParsedAddress & { lastSeen: number };

/** Undefined until the one reading of Sent has been started. */
const sentRecipients = sessionSignal<Sighting[] | undefined>(undefined);

/**
 * Gives one entry for each address in each field, and drops pieces without an @. A missing or
 * unreadable date counts as 0, which sorts last.
 */
function sightings({ date = '' }: MailMessage, ...fields: (string | undefined)[]): Sighting[] {
  const parties = fields.flatMap((field) => splitAddressField(field)).map((piece) => parseAddress(piece));
  return parties
    .filter(({ email }) => email.includes('@'))
    .map((party) => ({ ...party, lastSeen: Date.parse(date) || 0 }));
}

/** After a failure the suggestions come from the loaded letters alone. */
export async function warmRecipientIndex(): Promise<void> {
  if (sentRecipients.peek()) return;
  // Set before the request, so a second call during the wait sends nothing. It also stays after a
  // failure, and Sent is not asked again.
  sentRecipients.value = [];
  const folder = folderModel.value.find(({ kind }) => kind === 'sent')?.name ?? 'Sent';
  const result = await mailCall('GET /mail/messenger/messages', { query: { mailbox: currentMailbox(), folder } });
  if (result.ok) sentRecipients.value = (result.data.messages ?? []).flatMap((letter) => sightings(letter, letter.to));
}

/** The people that the writer deals with, the most recently seen first. */
export function recipientSuggestIndex(): Sighting[] {
  const mailbox = currentMailbox();
  const listed = messages.value.flatMap((letter) => sightings(letter, letter.from, letter.to));
  const known = new Map<string, Sighting>();
  // The own address is taken out of the loaded letters only. Someone who has written to himself
  // still finds it through Sent.
  for (const seen of [...listed.filter(({ email }) => !sameMailbox(email, mailbox)), ...(sentRecipients.value ?? [])]) {
    const { email, name, lastSeen } = known.get(mailboxKey(seen.email)) ?? seen;
    known.set(mailboxKey(email), { email, name: name || seen.name, lastSeen: Math.max(lastSeen, seen.lastSeen) });
  }
  return [...known.values()].toSorted((one, other) => other.lastSeen - one.lastSeen);
}

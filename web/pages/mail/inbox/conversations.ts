import { mailboxKey } from '#contract/mail/account.ts';
import { parseAddress, splitAddressField } from '#contract/mail/addresses.ts';
import { isSeen, type MailMessage, patchFlags, SEEN } from '#contract/mail/letter.ts';

const REPLY_PREFIXES = /^(\s*(re|fwd?|jibu)\s*(\[\d+\])?\s*:)+/i;
const FORWARDED = /^\s*fwd?\s*(\[\d+\])?\s*:/i;

interface ThreadFacts {
  /** The subject without its reply and forward prefixes. */
  subjectKey: string;
  isReply: boolean;
  isForwarded: boolean;
  ids: string[];
  sender: string;
  recipient: string;
  time: number;
}

export interface ConversationRow extends MailMessage {
  threadCount: number;
}

const addressOf = (party?: string) => mailboxKey(parseAddress(party).email);

const knownFacts = new WeakMap<MailMessage, ThreadFacts>();

export const timeOf = ({ date = '' }: MailMessage) => Date.parse(date) || 0;

function factsOf(letter: MailMessage): ThreadFacts {
  const { subject = '', messageId, inReplyTo, references = [] } = letter;
  const isForwarded = FORWARDED.test(subject);
  const facts = knownFacts.get(letter) ?? {
    subjectKey: subject.replace(REPLY_PREFIXES, '').replaceAll(/\s+/g, ' ').trim().toLowerCase(),
    isReply: !isForwarded && REPLY_PREFIXES.test(subject),
    isForwarded,
    ids: [messageId, inReplyTo, ...references].flatMap((id) => id?.replaceAll(/[<>\s]/g, '') || []),
    sender: addressOf(letter.from),
    recipient: addressOf(splitAddressField(letter.to)[0]),
    time: timeOf(letter),
  };
  knownFacts.set(letter, facts);
  return facts;
}

/** Letters that may belong together, found by their header ids. */
function indexGroup(letters: readonly MailMessage[], ownAddress: string) {
  const byId = new Map<string, MailMessage[]>();
  for (const letter of letters) {
    for (const id of factsOf(letter).ids) {
      const holders = byId.get(id) ?? [];
      holders.push(letter);
      byId.set(id, holders);
    }
  }
  /** Whom the mailbox writes with. What a colleague forwards is somebody else's letter, and a matter of its own. */
  const partnerOf = (letter: MailMessage) => {
    const { isForwarded, sender, recipient } = factsOf(letter);
    if (isForwarded) return letter.uid;
    return sender === ownAddress ? recipient : sender;
  };
  const byPartner = Map.groupBy(letters, partnerOf);
  /** It answers a letter that it doesn't name, or that lies elsewhere. */
  const isStray = (letter: MailMessage) =>
    factsOf(letter).isReply && factsOf(letter).ids.every((id) => byId.get(id)?.every((holder) => holder === letter));
  const withStrays = new Set(letters.filter(isStray).map(partnerOf));
  return {
    /** Ten customers who write or answer "Quotation" share its subject, but are ten conversations. */
    alike: (letter: MailMessage) =>
      factsOf(letter).isReply || withStrays.has(partnerOf(letter)) ? (byPartner.get(partnerOf(letter)) ?? []) : [],
    sharing: (ids: string[]) => [...new Set([...new Set(ids)].flatMap((id) => byId.get(id) ?? []))],
  };
}

/**
 * Answers a function that gives a letter's conversation within the list, oldest first. Header ids join only letters
 * of one subject, since some senders stamp a fixed id on unrelated mail. A subject alone joins only what one person wrote,
 * and only for the sake of a reply that has no other tie. What was sent from the `mailbox` itself counts as its recipient's.
 */
export function indexConversations(list: readonly MailMessage[], mailbox = ''): (letter: MailMessage) => MailMessage[] {
  const ownAddress = mailboxKey(mailbox);
  const bySubject = Map.groupBy(list, (letter) => factsOf(letter).subjectKey);
  const groups = new Map<string, ReturnType<typeof indexGroup>>();

  return (letter) => {
    const { subjectKey, ids } = factsOf(letter);
    const group =
      groups.get(subjectKey) ?? indexGroup(subjectKey ? (bySubject.get(subjectKey) ?? []) : list, ownAddress);
    groups.set(subjectKey, group);

    const linked = group.sharing([...ids, ...group.sharing(ids).flatMap((near) => factsOf(near).ids)]);
    const isAlone = linked.every(({ uid }) => uid === letter.uid);
    const peers = isAlone && subjectKey ? group.alike(letter) : linked;
    const whole = peers.some(({ uid }) => uid === letter.uid) ? peers : [...peers, letter];
    return whole.toSorted((one, other) => factsOf(one).time - factsOf(other).time || one.uid - other.uid);
  };
}

interface Conversation {
  letters: MailMessage[];
  row: ConversationRow;
  time: number;
}

function asConversation(letters: MailMessage[], newest: MailMessage): Conversation {
  const flags = letters.every(isSeen) ? newest.flags : patchFlags(newest.flags ?? [], { add: [], remove: [SEEN] });
  return { letters, row: { ...newest, flags, threadCount: letters.length }, time: factsOf(newest).time };
}

/** The list's conversations, newest first. A row is unread while any of its letters is. */
export function groupThreads(
  list: readonly MailMessage[],
  conversationOf: (letter: MailMessage) => MailMessage[],
): Conversation[] {
  const placed = new Set<number>();
  const conversations: Conversation[] = [];
  for (const letter of list) {
    if (placed.has(letter.uid)) continue;
    const peers = conversationOf(letter).filter(({ uid }) => !placed.has(uid));
    for (const { uid } of peers) placed.add(uid);
    conversations.push(asConversation(peers, peers.at(-1) ?? letter));
  }
  return conversations.toSorted((one, other) => other.time - one.time);
}

/** One row for each conversation with a letter that passes, standing for those letters. Nothing is grouped again. */
export function rowsMatching(
  conversations: Conversation[],
  passes: (letter: MailMessage) => boolean,
): ConversationRow[] {
  const narrowed = conversations
    .filter(({ letters }) => letters.some(passes))
    .map((whole) => {
      const letters = whole.letters.filter(passes);
      return letters.length === whole.letters.length ? whole : asConversation(letters, letters.at(-1) ?? whole.row);
    });
  return narrowed.toSorted((one, other) => other.time - one.time).map(({ row }) => row);
}

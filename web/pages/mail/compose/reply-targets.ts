/*
 * Works out the addressing of an answer from the headers of the letter: recipients, message ids
 * and subject. Addresses are pulled out of the raw header text and compared by mailbox key, so
 * names are dropped and spellings of one mailbox count once.
 */
import { mailboxKey, sameMailbox } from '#contract/mail/account.ts';
import type { MailMessage } from '#contract/mail/letter.ts';

/** The local part takes every character that an address may hold, such as the apostrophe of kids'club@. */
const ADDRESS = /[\p{L}\d_][\p{L}\d.!#$%&'*+/=?^_`{|}~-]*@[\p{L}\d.-]+\.\p{L}{2,}/gu;

function extractHeaderEmails(header = ''): string[] {
  return [...Map.groupBy(header.match(ADDRESS) ?? [], mailboxKey).values()].flatMap((spellings) =>
    spellings.slice(0, 1),
  );
}

function replyAddressList({ from, to, replyTo, mailReplyTo }: MailMessage, mailbox: string): string[] {
  const [senders, recipients, asked] = [
    extractHeaderEmails(from),
    extractHeaderEmails(to),
    extractHeaderEmails(mailReplyTo || replyTo),
  ];
  // Mail-Reply-To goes before Reply-To, and both before From.
  const authors = asked.length > 0 ? asked : senders;
  const isHere = (address: string) => sameMailbox(address, mailbox);
  // The first choice with an address other than the own one wins. For a letter sent from here,
  // that is its recipients. If only the own address turns up, as in a note to oneself, the authors
  // are taken as they are.
  const choices = [senders.some(isHere) ? recipients : [], authors, senders, recipients];
  return (
    choices.map((choice) => choice.filter((address) => !isHere(address))).find(({ length }) => length > 0) ?? authors
  );
}

/** Whom Reply all reaches. A plain reply goes to `to` alone. */
export function replyAllTargets(letter: MailMessage, mailbox: string): { to: string; cc: string } {
  const to = replyAddressList(letter, mailbox);
  const taken = new Set([mailbox, ...to].map(mailboxKey));
  const others = extractHeaderEmails([letter.to, letter.cc].join(', ')).filter(
    (address) => !taken.has(mailboxKey(address)),
  );
  return { to: to.join(', '), cc: others.join(', ') };
}

export function replyIdentification({ messageId = '', inReplyTo = '', references = [] }: MailMessage) {
  const ids = [...references, inReplyTo, messageId].map((id) => id.trim()).filter(Boolean);
  // A set keeps the first place of each id, so references 1, 2, 1 with reply id 2 and message id 3
  // become 1, 2, 3.
  return { inReplyTo: messageId.trim(), references: [...new Set(ids)] };
}

export function prefixed(prefix: 'Re:' | 'Fwd:', subject = ''): string {
  // The comparison ignores case, so "RE: Order" does not get a second prefix.
  return subject.toLowerCase().startsWith(prefix.toLowerCase()) ? subject : `${prefix} ${subject}`;
}

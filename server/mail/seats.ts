// Which mailboxes are the caller's, and whether the server can open them.
import { type ExternalAccount, mailboxKey, type Seat } from '#contract/mail/account.ts';
import { INBOX } from '#contract/mail/letter.ts';
import type { MailPlace } from '#contract/mail/messenger-requests.ts';
import { folderOf, type HostMailbox, hostMailboxes, isTruePassword } from '#server/outside/hosting/mailboxes.ts';
import { hostedServices } from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { callersClient, type MailContext } from './mail-people.ts';

/**
 * Spread into the three collections below, so that grants and both kinds of sealed password carry
 * the same backup setting.
 */
const PRIVATE = { module: 'mail', inBackups: false } as const;

/** A mailbox that the administrator has assigned to whoever signs in with `userEmail`. */
export const mailGrants = defineCollection<{ grantId: string; userEmail: string; address: string }, 'grantId'>({
  ...PRIVATE,
  name: 'mail-grants',
  noun: 'grant',
  idField: 'grantId',
});

/** The password that the server was last given for a hosted mailbox. The true one may have changed since. */
const savedPasswords = defineCollection<{ address: string; sealed: string }, 'address'>({
  ...PRIVATE,
  name: 'mail-saved-passwords',
  noun: 'saved password',
  idField: 'address',
});

/**
 * One person's tie to a mailbox that has no hosting service. The sealed password sits in the link
 * itself, so two people linked to the same address each keep their own.
 */
interface ExternalLink {
  linkId: string;
  personId: string;
  address: string;
  account: ExternalAccount;
  sealed: string;
}

export const externalLinks = defineCollection<ExternalLink, 'linkId'>({
  ...PRIVATE,
  name: 'mail-external-accounts',
  noun: 'account',
  idField: 'linkId',
});

/**
 * Inserts or overwrites, so an address has one saved password in a tenant. The address is stored
 * as given: pass the form that the mailbox record has, or savedPassword will not find it.
 */
export function savePassword(context: TenantContext, address: string, password: string): void {
  const sealed = context.secrets.seal(password);
  if (savedPasswords.find(context, address)) savedPasswords.update(context, address, { sealed });
  else savedPasswords.insert(context, { address, sealed });
}

/**
 * Matches on the person as well as the address, so one person's link never opens for another.
 */
export const callersLink = (context: MailContext, address: string) =>
  externalLinks.findBy(context, { personId: context.subject.personId, address: mailboxKey(address) });

/**
 * A mailbox with a serviceId reads the password shared by everyone who may use that address, and
 * one without reads the caller's own link. The result is undefined when nothing is saved, and
 * nothing here checks that the password still works.
 */
export function savedPassword(context: MailContext, { address, serviceId }: HostMailbox): string | undefined {
  const saved = serviceId ? savedPasswords.find(context, address) : callersLink(context, address);
  return saved && context.secrets.open(saved.sealed);
}

/**
 * A caller who is not a hosting client has no services, which gives an empty list and not a
 * refusal.
 */
export function callersServices(context: MailContext) {
  const client = callersClient(context);
  return client ? hostedServices.list(context, { clientId: client.clientId }) : [];
}

/** A user's own mailbox first, then those assigned to them. */
export function grantedMailboxes(context: MailContext): HostMailbox[] {
  const { role, email } = context.subject;
  if (role !== 'user') return [];
  const assigned = mailGrants.list(context, { userEmail: email }).map(({ address }) => address);
  return [...new Set([email, ...assigned])].flatMap((address) => hostMailboxes.find(context, address) ?? []);
}

/**
 * This list decides what the caller may reach, since ownMailbox searches nothing else. It joins
 * the mailboxes of the caller's services, then their own and assigned ones, then the linked ones.
 */
export function callersMailboxes(context: MailContext): HostMailbox[] {
  const links = externalLinks.list(context, { personId: context.subject.personId });
  return [
    ...callersServices(context).flatMap(({ serviceId }) => hostMailboxes.list(context, { serviceId })),
    ...grantedMailboxes(context),
    ...links.flatMap(({ address }) => hostMailboxes.find(context, address) ?? []),
  ];
}

/** Another person's mailbox is answered like one that does not exist. */
export function ownMailbox(context: MailContext, address: string | undefined): HostMailbox {
  // The typed address is brought to its key form before the comparison, so the stored addresses
  // must be in that form too.
  const mailbox = callersMailboxes(context).find((own) => own.address === mailboxKey(address));
  return (
    mailbox ?? refuse(404, 'mailbox_not_found', ['The mailbox was not found.', 'Sanduku la barua halikupatikana.'])
  );
}

/**
 * Stowing is a preference of the person. It leaves the saved password in place, so the badge and
 * openMailbox have to ask for it separately.
 */
const isStowed = ({ subject }: MailContext, address: string) =>
  !!subject.prefs.disconnectedMailboxes?.includes(address);

/**
 * A hosted mailbox with serviceId `12` and a saved password gets the badge connected, show, open
 * and the number 12. Stowing it changes the badge alone. An external mailbox has its reveal action
 * hidden whether or not a password is saved.
 */
export function seatOf(context: MailContext, mailbox: HostMailbox): Seat {
  const { address, serviceId } = mailbox;
  const isSaved = savedPassword(context, mailbox) !== undefined;
  const connection = isSaved ? 'connected' : 'not_connected';
  const hostedReveal = isSaved ? 'show' : 'connect_or_reset';
  return {
    email: address,
    origin: serviceId ? 'hosted' : 'external',
    badge: isStowed(context, address) ? 'stowed' : connection,
    revealAction: serviceId ? hostedReveal : 'hidden',
    inboxAction: isSaved ? 'open' : 'connect',
    serviceId: serviceId ? Number(serviceId) : null,
  };
}

/**
 * Keeps two cases apart by their error code: no password was ever saved, or the saved one is no
 * longer the true one. Both answer 409.
 */
export function requireWorkingPassword(context: MailContext, mailbox: HostMailbox): void {
  const password = savedPassword(context, mailbox);
  if (password === undefined)
    refuse(409, 'mailbox_password_required', [
      'This mailbox needs its password.',
      'Sanduku hili la barua linahitaji nenosiri lake.',
    ]);
  if (!isTruePassword(context, mailbox, password)) {
    refuse(409, 'mailbox_login_failed', [
      'The mail server refused the saved password.',
      'Seva ya barua imekataa nenosiri lililohifadhiwa.',
    ]);
  }
}

/** The caller's mailbox, logged in to with its saved password. */
export function openMailbox(context: MailContext, address: string | undefined): HostMailbox {
  // Ownership is settled first, so another person's address ends in 404 before its password is
  // looked at.
  const mailbox = ownMailbox(context, address);
  if (isStowed(context, mailbox.address))
    refuse(409, 'mailbox_stowed', ['This mailbox is disconnected.', 'Sanduku hili limetenganishwa.']);
  requireWorkingPassword(context, mailbox);
  return mailbox;
}

/**
 * Answers with the mailbox's stored address and the folder's own name, not with what the request
 * typed. A request that names no folder gets the inbox.
 */
export function openFolder(context: MailContext, { mailbox: address, folder = INBOX }: Partial<MailPlace>): MailPlace {
  const mailbox = openMailbox(context, address);
  return { mailbox: mailbox.address, folder: folderOf(mailbox, folder).name };
}

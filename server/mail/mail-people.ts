import { mailboxKey, type MailPrefs } from '#contract/mail/account.ts';
import { hostingClients } from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { definePortal, type PortalContext } from '#server/platform/portal.ts';
import { refuse } from '#server/platform/refuse.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/** Someone who has signed in to mail: a hosting client by a code, or the user of a mailbox by its password. */
export interface MailPerson {
  personId: string;
  email: string;
  role: 'admin' | 'user';
  prefs: MailPrefs;
}

export type MailContext = PortalContext<MailPerson>;

export const mailPeople = defineCollection<MailPerson, 'personId'>({
  name: 'mail-people',
  module: 'mail',
  noun: 'person',
  idField: 'personId',
});

export const mailPortal = definePortal({ kind: 'mail', subjects: mailPeople });
export const mailRoute = mailPortal.portalRoute;

export function personFor(context: TenantContext, address: string, role: MailPerson['role']): MailPerson {
  const identity = { email: mailboxKey(address), role };
  return mailPeople.findBy(context, identity) ?? mailPeople.insert(context, { ...identity, prefs: {} });
}

/** The hosting client whose administrator is calling. */
export function callersClient(context: MailContext) {
  const { role, email } = context.subject;
  return role === 'admin' ? hostingClients.findBy(context, { email }) : undefined;
}

export function requireAdministrator(context: MailContext) {
  return (
    callersClient(context) ??
    refuse(403, 'admin_only', ['Only the administrator may do this.', 'Ni msimamizi pekee anayeweza kufanya hivi.'])
  );
}

/** Whoever knew a mailbox's old password is signed out, unless it is they who changed it. */
export function signOutFormerUser(context: MailContext, address: string): void {
  const user = mailPeople.findBy(context, { email: address, role: 'user' });
  if (user && user.personId !== context.subject.personId) mailPortal.signOutEverywhere(context, user.personId);
}

export function savePrefs(context: MailContext, changes: MailPrefs): MailPrefs {
  const { personId, prefs } = mailPeople.get(context, context.subject.personId);
  return mailPeople.update(context, personId, { prefs: { ...prefs, ...changes } }).prefs;
}

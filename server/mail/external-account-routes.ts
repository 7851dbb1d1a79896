/*
 * Connects mail accounts from other providers to the signed-in person, within a sandbox that
 * accepts only names ending in .test. Detection suggests server settings, connecting checks them
 * and the password before it stores a link, and removal deletes that link. No outside server is
 * contacted: the account is a mailbox in the local host, made on the first attempt to connect.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { shortText, wholeNumber } from '#contract/field-shapes.ts';
import { domainOf } from '#contract/mail/account.ts';
import { deliverLetter } from '#server/outside/hosting/letters.ts';
import { addHostMailbox, findHostedMailbox, hostMailboxes } from '#server/outside/hosting/mailboxes.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { saveProfile, senderNameInput } from './account-routes.ts';
import { mailRoute } from './mail-people.ts';
import { tryPassword } from './password-attempts.ts';
import { callersLink, externalLinks } from './seats.ts';
import { requireAddress } from './sign-in-routes.ts';

const isInSandbox = (name: string) => name.toLowerCase().endsWith('.test');

const detect = mailRoute(
  'POST /mail/external-accounts/detect',
  { body: v.object({ email: v.string() }) },
  (context) => {
    const email = requireAddress(context.body.email);
    const hosts = isInSandbox(email) && { imapHost: `imap.${domainOf(email)}`, smtpHost: `smtp.${domainOf(email)}` };
    return { endpoints: { email, imapPort: 993, smtpPort: 465, ...hosts } };
  },
);

/** The sandbox has every outside address, with the password that it is first given. */
function outsideMailbox(context: TenantContext, address: string, password: string) {
  // A known mailbox comes back unchanged and the password given now is ignored here. The caller
  // then tries it against the stored one, so a later attempt must use the password of the first.
  const known = hostMailboxes.find(context, address);
  if (known) return known;
  const mailbox = addHostMailbox(context, { address, password });
  deliverLetter(context, address, {
    from: 'Mail sandbox <postmaster@sandbox.test>',
    subject: 'This account is a sandbox',
    bodyText: 'No outside mail server was reached. The letters of this account stay on this machine.',
  });
  return mailbox;
}

const port = wholeNumber(0, 65_535);

const accountInput = v.object({
  email: v.string(),
  password: v.pipe(v.string(), v.nonEmpty(), v.maxLength(1024)),
  senderName: senderNameInput,
  imapHost: shortText,
  imapPort: port,
  smtpHost: shortText,
  smtpPort: port,
});

const connect = mailRoute('POST /mail/external-accounts', { body: accountInput }, (context) => {
  // The password is split from the settings because the settings are stored as the account, which
  // GET /mail/me returns as it stands.
  const { email, password, ...settings } = context.body;
  const address = requireAddress(email);
  if (![address, settings.imapHost, settings.smtpHost].every(isInSandbox)) {
    refuse(400, 'sandbox_only', [
      'The local server connects only addresses and servers that end in .test.',
      'Seva ya ndani huunganisha anwani na seva zinazoishia na .test pekee.',
    ]);
  }
  // The schema lets port 0 through, and here it gives the same answer as a server that cannot be
  // reached.
  if (!settings.imapPort || !settings.smtpPort)
    refuse(400, 'imap_connect_failed', ['The mail server did not answer.', 'Seva ya barua haikujibu.']);
  // This must come before outsideMailbox, which would otherwise find the hosted mailbox and let it
  // be linked as an outside one.
  if (findHostedMailbox(context, address))
    refuse(409, 'mailbox_is_hosted', ['This mailbox is hosted here.', 'Sanduku hili la barua liko hapa hapa.']);
  if (!tryPassword(context, outsideMailbox(context, address, password), password)) {
    return reply(400, {
      error: 'external_login_failed',
      message: inBoth(['The mail server refused this password.', 'Seva ya barua imekataa nenosiri hili.']),
    });
  }

  // Connecting again replaces the caller's earlier link, so new settings take over and the account
  // is not listed twice. It happens only after the password is accepted, so a failed attempt
  // leaves the old link in place.
  const earlier = callersLink(context, address);
  if (earlier) externalLinks.remove(context, earlier.linkId);
  const account = { ...settings, emailAddress: address };
  const { personId } = context.subject;
  externalLinks.insert(context, { personId, address, account, sealed: context.secrets.seal(password) });
  // An empty name leaves the name already in the profile alone.
  if (settings.senderName) saveProfile(context, { emailAddress: address, senderName: settings.senderName });
  return { sandbox: true };
});

const remove = mailRoute('DELETE /mail/external-accounts', (context) => {
  // Only the caller's own link is looked up. The mailbox behind it is not touched here, so
  // connecting again still needs its first password.
  const link = callersLink(context, context.query.email ?? '') ?? refuseAsMissing('account');
  externalLinks.remove(context, link.linkId);
  return { ok: true };
});

export const externalAccountRoutes = [detect, connect, remove];

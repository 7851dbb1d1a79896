/*
 * Lets people manage hosted mailboxes and the services and domains they belong to. Administrators
 * work on the services of their client record, while other users reach only what their mailboxes
 * give them. Handlers settle who may act before they change anything. A mailbox password lives in
 * two places, the true one at the mail host and a saved copy, and the routes that create a mailbox
 * or change its password write both.
 */
import * as v from 'valibot';
import { SHORTEST_PASSWORD } from '#contract/auth/registration.ts';
import { inBoth } from '#contract/both-languages.ts';
import { trimmedText, wholeNumber } from '#contract/field-shapes.ts';
import { signOnAddress } from '#server/outside/hosting/hosting-sandbox-area.ts';
import { bytesUsedBy } from '#server/outside/hosting/letters.ts';
import { addHostMailbox, hostMailboxes, setTruePassword } from '#server/outside/hosting/mailboxes.ts';
import { hostedDomains, hostedServices } from '#server/outside/hosting/provider.ts';
import { refuse } from '#server/platform/refuse.ts';
import { reply } from '#server/platform/route.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { callersClient, type MailContext, mailRoute, requireAdministrator, signOutFormerUser } from './mail-people.ts';
import { tryPassword } from './password-attempts.ts';
import {
  callersMailboxes,
  callersServices,
  mailGrants,
  ownMailbox,
  requireWorkingPassword,
  savedPassword,
  savePassword,
  seatOf,
} from './seats.ts';
import { requireAddress } from './sign-in-routes.ts';

/**
 * One to 64 characters in parts joined by single dots, so neema.k passes while .neema and neema..k
 * do not. Capitals are not matched, because the input is lowered before the test.
 */
const LOCAL_PART = /^(?=.{1,64}$)[a-z\d_+-]+(\.[a-z\d_+-]+)*$/;
const LARGEST_QUOTA_MB = 1_000_000;

type ServiceId = string | number | null | undefined;

function ownService(context: MailContext, id: ServiceId) {
  requireAdministrator(context);
  // Ids arrive as numbers from bodies and as text from queries, while the store keeps text, so
  // both are compared as text. A null or absent id matches no service and is refused as missing.
  return callersServices(context).find(({ serviceId }) => serviceId === String(id)) ?? refuseAsMissing('service');
}

/** A user reaches the service of their mailbox, but sees nothing else on it. */
function reachableService(context: MailContext, id: ServiceId) {
  const holdsMailbox = callersMailboxes(context).some(({ serviceId }) => serviceId === String(id));
  // A caller with no mailbox on the service falls through to the administrator's check, so an
  // administrator can still open a service that has no mailboxes yet.
  return holdsMailbox ? hostedServices.get(context, String(id)) : ownService(context, id);
}

/**
 * Connected outside accounts also count as the caller's mailboxes but have no service, and their
 * passwords cannot be managed here.
 */
function ownHostedMailbox(context: MailContext, address: string) {
  const mailbox = ownMailbox(context, address);
  return mailbox.serviceId
    ? mailbox
    : refuse(400, 'mailbox_not_hosted', [
        'This account is with another provider.',
        'Akaunti hii iko kwa mtoa huduma mwingine.',
      ]);
}

/**
 * Applied only where a password is chosen. The texts spell out the number 8, so they must change
 * together with SHORTEST_PASSWORD.
 */
function requireStrong(password: string): void {
  if (password.length < SHORTEST_PASSWORD)
    refuse(400, 'weak_password', [
      'Use a password of at least 8 characters.',
      'Tumia nenosiri lenye angalau herufi 8.',
    ]);
}

const listServices = mailRoute('GET /mail/services', (context) => {
  const client = callersClient(context);
  // Domains belong to the client record, so a user without one gets an empty list. Each service
  // below shows only its first domain.
  const domains = client ? hostedDomains.list(context, { clientId: client.clientId }) : [];
  return {
    services: callersServices(context).map(({ serviceId, domains: [domain], name, status, nextDueDate }) => ({
      id: Number(serviceId),
      domain,
      name,
      status,
      nextDueDate,
    })),
    domains: domains.map(({ domain, status, expiryDate }) => ({ domain, status, expiryDate })),
    sandbox: true,
  };
});

const listMailboxes = mailRoute('GET /mail/mailboxes', (context) => {
  // The service is checked first, then the list is cut down to the caller's own mailboxes on it,
  // so a user does not see those of others.
  const { serviceId } = reachableService(context, context.query.whmcsServiceId);
  return {
    mailboxes: callersMailboxes(context)
      .filter((mailbox) => mailbox.serviceId === serviceId)
      .map((mailbox) => ({
        ...seatOf(context, mailbox),
        quotaMb: mailbox.quotaMb,
        usedBytes: bytesUsedBy(context, mailbox.address),
      })),
  };
});

const listDomains = mailRoute('GET /mail/mailboxes/domains', (context) => ({
  domains: reachableService(context, context.query.whmcsServiceId).domains,
}));

/**
 * There is no minimum here, because the verify route must also accept an existing password that is
 * shorter than the rule for new ones.
 */
const password = v.pipe(v.string(), v.maxLength(1024));
const lowerCase = v.pipe(trimmedText, v.toLowerCase());

const mailboxInput = v.object({
  whmcsServiceId: v.nullable(v.number()),
  localPart: lowerCase,
  domain: lowerCase,
  password,
  quotaMb: wholeNumber(0, LARGEST_QUOTA_MB),
  assignUserEmail: v.optional(v.string()),
});

const createMailbox = mailRoute('POST /mail/mailboxes', { body: mailboxInput }, (context) => {
  const { whmcsServiceId, localPart, domain, quotaMb, assignUserEmail, password: chosen } = context.body;
  // The domain is checked against this service's own list below, so a domain on another service of
  // the same client is refused.
  const { serviceId, domains } = ownService(context, whmcsServiceId);
  if (!LOCAL_PART.test(localPart))
    refuse(400, 'invalid_local_part', [
      'This name cannot be used in an address.',
      'Jina hili haliwezi kutumika kwenye anwani.',
    ]);
  if (!domains.includes(domain))
    refuse(400, 'invalid_domain', ['This domain is not on the service.', 'Kikoa hiki hakipo kwenye huduma.']);
  requireStrong(chosen);

  const { address } = addHostMailbox(context, {
    address: `${localPart}@${domain}`,
    serviceId,
    quotaMb,
    password: chosen,
  });
  // Saves the copy that the reveal route can show later.
  savePassword(context, address, chosen);
  if (assignUserEmail) {
    const userEmail = requireAddress(assignUserEmail);
    // The teammate must have a hosted mailbox. An outside account is found too but has no service,
    // so it does not count.
    if (!hostMailboxes.find(context, userEmail)?.serviceId) {
      refuse(400, 'teammate_not_found', [
        'The teammate needs a mailbox to sign in with.',
        'Mwenzako anahitaji sanduku la barua ili kuingia.',
      ]);
    }
    mailGrants.insert(context, { userEmail, address });
  }
  return { email: address, sandbox: true };
});

const passwordInput = v.object({ email: v.string(), password });

/**
 * Stores a password the mailbox already has, for instance after it was changed elsewhere. The
 * password is tried first, so a wrong one never replaces the saved copy, and the true password
 * stays as it is.
 */
const keepPassword = mailRoute('POST /mail/mailboxes/password/verify', { body: passwordInput }, (context) => {
  const mailbox = ownHostedMailbox(context, context.body.email);
  if (!tryPassword(context, mailbox, context.body.password)) {
    return reply(400, {
      error: 'mailbox_login_failed',
      message: inBoth(['The mail server refused this password.', 'Seva ya barua imekataa nenosiri hili.']),
    });
  }
  savePassword(context, mailbox.address, context.body.password);
  return { ok: true };
});

const setPassword = mailRoute('POST /mail/mailboxes/password', { body: passwordInput }, (context) => {
  const mailbox = ownHostedMailbox(context, context.body.email);
  // A user who was shut out by a change of password must not get back in by choosing another.
  if (!callersClient(context)) requireWorkingPassword(context, mailbox);
  requireStrong(context.body.password);
  // The true password changes first, then the saved copy follows it, and last the mailbox's former
  // user is signed out. Without the second step the saved copy would still hold the old password.
  setTruePassword(context, mailbox.address, context.body.password);
  savePassword(context, mailbox.address, context.body.password);
  signOutFormerUser(context, mailbox.address);
  return { ok: true };
});

const revealInput = v.object({ email: v.string() });

const revealPassword = mailRoute('POST /mail/mailboxes/password/reveal', { body: revealInput }, (context) => {
  // Holding the mailbox is not enough to see its password. The administrator's check comes before
  // the lookup.
  requireAdministrator(context);
  const saved = savedPassword(context, ownHostedMailbox(context, context.body.email));
  // A password that was never saved is a normal outcome and not an error, so the caller can be
  // asked to enter it.
  return saved === undefined ? { outcome: 'not_saved' } : { outcome: 'shown', password: saved };
});

const panelInput = v.object({ whmcsServiceId: v.number(), service: v.picklist(['webmaild', 'cpaneld']) });

const openPanel = mailRoute('POST /mail/panel/login', { body: panelInput }, (context) => {
  const isWebmail = context.body.service === 'webmaild';
  // Webmail is open to whoever holds a mailbox on the service, but the control panel covers the
  // whole service and so needs an administrator who owns it.
  const { name, domains } = (isWebmail ? reachableService : ownService)(context, context.body.whmcsServiceId);
  const facts = { 'Signed in as': context.subject.email, Service: name, Domains: domains.join(', ') };
  return { redirectUrl: signOnAddress(context, context.request, isWebmail ? 'Webmail' : 'Control panel', facts) };
});

const openClientArea = mailRoute('POST /mail/sso', (context) => {
  // The client area belongs to the client record and not to a service, so the record returned by
  // the check supplies the name and address.
  const { name, email } = requireAdministrator(context);
  return { redirectUrl: signOnAddress(context, context.request, 'Client area', { Client: name, Email: email }) };
});

export const hostingRoutes = [
  listServices,
  listMailboxes,
  listDomains,
  createMailbox,
  keepPassword,
  setPassword,
  revealPassword,
  openPanel,
  openClientArea,
];

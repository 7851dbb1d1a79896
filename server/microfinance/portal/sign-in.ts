/*
 * Signs borrowers in by phone and password, and lets staff set a password or open the portal as a
 * client. One phone may have accounts at several lenders, so signIn tries the password at each and
 * then opens a session or offers a choice. Switch tokens and one-time codes are looked up as
 * grants and end in openGranted. Sign-in and password change share one count of tries for each
 * client.
 */
import * as v from 'valibot';
import { MINUTE_MS } from '#contract/durations.ts';
import { shortText } from '#contract/field-shapes.ts';
import { type Client, clientDisplayName } from '#contract/microfinance/clients/client.ts';
import { tanzanianPhone } from '#contract/microfinance/clients/identity.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import type { LenderChoice } from '#contract/microfinance/portal/borrower-portal-requests.ts';
import type { PortalLoginResult, PortalProvider } from '#contract/microfinance/portal/borrower-portal.ts';
import { isPassword } from '#server/auth/passwords.ts';
import { forgetTries, hasTries, requireTries, spendTry } from '#server/auth/tries.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import { can } from '#server/platform/company/rights.ts';
import { findGrant, issueToken, revokeToken } from '#server/platform/company/tokens.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve, servePublic } from '#server/platform/serve.ts';
import { logChange } from '../change-log.ts';
import { institutionName } from '../client-messages.ts';
import { clients } from '../records.ts';
import {
  asAuthor,
  borrowers,
  HAND_OVER_CODE,
  openSession,
  portalPassword,
  SESSION_MS,
  setPortalPassword,
  SWITCH_TOKEN,
} from './borrowers.ts';
import { lenderOfLink } from './sign-up.ts';

const STAFF_VIEW_MS = 30 * MINUTE_MS;

/**
 * The phone is put into one form here, so that it can be matched with the stored numbers. The
 * password reset builds its inputs on the same entries.
 */
export const byPhone = v.object({
  phone: v.pipe(shortText, v.transform(tanzanianPhone)),
  tenantAlias: v.optional(shortText),
  tenantId: v.optional(shortText),
});

const credentials = v.object({ ...byPhone.entries, password: portalPassword });
/**
 * The limit on length also bounds the lookups, as each part between dots is searched for as a
 * token.
 */
const lenderSwitch = v.object({ tenantId: v.string(), switchToken: v.pipe(v.string(), v.maxLength(4096)) });
const passwordChange = v.object({ currentPassword: portalPassword, newPassword: portalPassword });
const settingPassword = {
  permission: lending.right('manage_clients'),
  body: v.object({ clientId: v.string(), password: portalPassword }),
};

/** A client at one lender. */
interface Account {
  lender: TenantContext;
  client: Client;
}

/**
 * An alias wins over an id. If the alias is unknown the result is undefined, with no falling back
 * to the id, and signIn then finds no account.
 */
export function chosenTenantId(services: Services, { tenantAlias, tenantId }: LenderChoice): string | undefined {
  return tenantAlias ? lenderOfLink(services, { alias: tenantAlias })?.tenantId : tenantId;
}

const triedAs = ({ clientId }: Client) => `borrower:${clientId}`;

/**
 * Tries are counted for each account, so that knowing the password at one lender buys no guesses at another. The sixth
 * wrong one in ten minutes is not even compared.
 */
function tryPassword({ lender, client }: Account, password: string): 'right' | 'wrong' | 'locked' {
  const account = triedAs(client);
  if (!hasTries(lender, account)) return 'locked';
  // The try is spent before the comparison, so a wrong password needs no further step to be
  // counted. A right one clears the count: after four wrong and one right, five tries are free
  // again.
  spendTry(lender, account);
  if (!isPassword(lender, client.clientId, password)) return 'wrong';
  forgetTries(lender, account);
  return 'right';
}

function accountsOf(services: Services, phoneNumber: string): Account[] {
  // Each client is paired with a context for its own lender, since tries, passwords and tokens are
  // kept there.
  return clients
    .acrossTenants(services, { phoneNumber })
    .map((client) => ({ client, lender: forTenant(services, client.tenantId) }));
}

function asProvider({ lender, client }: Account): PortalProvider {
  return {
    tenantId: lender.tenantId,
    institutionName: institutionName(lender),
    clientName: clientDisplayName(client),
    status: client.status,
  };
}

/** The switch token is one token for each lender, so that a new password at one of them ends only that part. */
function choiceAmong(accounts: Account[]): PortalLoginResult {
  const options = { kind: SWITCH_TOKEN, lifetimeMs: SESSION_MS };
  const tokens = accounts.map(({ lender, client }) => issueToken(lender, client.clientId, options).token);
  // Three lenders give three tokens joined by two dots. The switch route splits on the dot, so a
  // single token must not contain one.
  return { providers: accounts.map(asProvider), switchToken: tokens.join('.') };
}

/** A lender's own page opens that lender alone. A remembered one is only preferred: the device may be shared. */
function signIn(services: Services, input: v.InferOutput<typeof credentials>) {
  const tenantId = chosenTenantId(services, input);
  const isChosen = ({ lender }: Account) => lender.tenantId === tenantId;
  // With an alias, accounts at other lenders are dropped before the password is tried, so they
  // lose no tries.
  const accounts = accountsOf(services, input.phone).filter((account) => !input.tenantAlias || isChosen(account));
  // Grouping runs tryPassword once on each account, and so spends or clears its tries. One
  // password may be right at one lender, wrong at another and locked at a third.
  const { right: opened = [], locked = [] } = Object.groupBy(accounts, (account) =>
    tryPassword(account, input.password),
  );
  const [first] = opened;
  if (!first) {
    // Locked accounts matter only when none opened. The first of them then answers 429 in place of
    // the 401 for a wrong password.
    for (const { lender, client } of locked) requireTries(lender, triedAs(client));
    refuse(401, 'invalid_credentials', ['Wrong phone number or password.', 'Namba ya simu au nenosiri si sahihi.']);
  }
  // A single match opens at once, without a list or a switch token.
  if (opened.length === 1) return openSession(first.lender, first.client);
  const choice = choiceAmong(opened);
  const wanted = opened.find(isChosen);
  // With several matches, the remembered lender is opened and the list is sent along for
  // switching. If it is not among them, no session is given and the borrower must choose.
  return wanted
    ? { ...choice, ...openSession(wanted.lender, wanted.client) }
    : { ...choice, requiresProviderSelection: true };
}

function openGranted(
  services: Services,
  { tenantId, subjectId }: { tenantId: string; subjectId: string },
): PortalLoginResult {
  const lender = forTenant(services, tenantId);
  return openSession(lender, clients.get(lender, subjectId));
}

export const signInRoutes = [
  servePublic('POST /mf/client-portal/login', { body: credentials }, (context) => signIn(context, context.body)),

  servePublic('POST /mf/client-portal/switch-provider', { body: lenderSwitch }, (context) => {
    // A part that has expired or been revoked finds no grant and is passed over, so the other
    // lenders can still be opened.
    const grants = context.body.switchToken.split('.').map((token) => findGrant(context, token, SWITCH_TOKEN));
    const grant = grants.find((one) => one?.tenantId === context.body.tenantId);
    return grant
      ? openGranted(context, grant)
      : refuse(403, 'invalid_switch_token', [
          'Sign in again to open that lender.',
          'Ingia tena ili kufungua taasisi hiyo.',
        ]);
  }),

  servePublic('POST /mf/client-portal/consume-sso', { body: v.object({ code: v.string() }) }, (context) => {
    const grant =
      findGrant(context, context.body.code, HAND_OVER_CODE) ??
      refuse(400, 'invalid_code', [
        'This link has been used or has expired.',
        'Kiungo hiki kimeshatumika au muda wake umeisha.',
      ]);
    // Revoked before the session is opened, so that the code cannot be used twice.
    revokeToken(forTenant(context, grant.tenantId), grant);
    return openGranted(context, grant);
  }),

  // A wrong current password is a 400, since a 401 would sign the borrower out.
  borrowers.portalRoute('POST /mf/client-portal/change-password', { body: passwordChange }, (context) => {
    const { subject, body } = context;
    // Refuses a locked account with its own answer. Without it, the test below would report a lock
    // as a wrong password.
    requireTries(context, triedAs(subject));
    if (tryPassword({ lender: context, client: subject }, body.currentPassword) !== 'right')
      refuse(400, 'wrong_password', ['The current password is wrong.', 'Nenosiri la sasa si sahihi.']);
    // The hash of the session in use is passed along here, unlike in the reset and staff routes,
    // which have no borrower session to name.
    setPortalPassword(asAuthor(context), subject, body.newPassword, context.grant.tokenHash);
    return { ok: true };
  }),

  serve('POST /mf/client-portal/set-password', settingPassword, (context) => {
    setPortalPassword(context, getInScope(context, clients, context.body.clientId), context.body.password);
    return { ok: true };
  }),

  serve(
    'POST /mf/client-portal/impersonate',
    { permission: lending.right('open:clients'), body: v.object({ clientId: v.string() }) },
    (context) => {
      const client = getInScope(context, clients, context.body.clientId);
      // Opening the portal changes nothing in the client, so before and after are the same record.
      // The entry is there to show who looked, and is written before the session is handed out.
      logChange(context, clients, { action: 'portal_opened_as_client', before: client, after: client });
      // Staff without the right to manage clients get a read-only session. It carries their user
      // id and lasts 30 minutes.
      return borrowers.signIn(context, client.clientId, {
        lifetimeMs: STAFF_VIEW_MS,
        readOnly: !can(context, lending.right('manage_clients')),
        openedBy: context.userId,
      });
    },
  ),
];

import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { today } from '#contract/calendar-day.ts';
import { emailAddress, requiredText, shortText, wholeNumber } from '#contract/field-shapes.ts';
import type { Destination } from '#contract/hosting/migration-requests.ts';
import { domainOf } from '#contract/mail/account.ts';
import { sumBy } from '#contract/money.ts';
import { signOnAddress } from '#server/outside/hosting/hosting-sandbox-area.ts';
import { addHostMailbox, hostMailboxes } from '#server/outside/hosting/mailboxes.ts';
import { letterSize, oldMailboxes, openOldAccount, opensWith } from '#server/outside/hosting/old-hosts.ts';
import { hostedServices, mintPassword } from '#server/outside/hosting/provider.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { CONNECTOR } from '../connection.ts';
import { BYTES_PER_MB } from '../service-routes.ts';

const destinations = defineCollection<Destination & { destinationId: string; sealedToken?: string }, 'destinationId'>({
  ...CONNECTOR,
  name: 'hosting-migration-destinations',
  noun: 'destination',
  idField: 'destinationId',
});

export const secretText = v.pipe(v.string(), v.maxLength(1024));
export const addressInput = v.pipe(emailAddress, v.toLowerCase());
export const oldAccountInput = v.object({
  domain: shortText,
  username: shortText,
  password: secretText,
  apiToken: secretText,
});

const destinationInput = v.object({
  host: requiredText(),
  username: shortText,
  apiToken: secretText,
  port: v.nullable(wholeNumber(1, 65_535)),
  verifyCertificate: v.boolean(),
});

function savedDestination(context: TenantContext): Destination | undefined {
  const [saved] = destinations.latest(context, 1);
  return (
    saved && {
      host: saved.host,
      username: saved.username,
      port: saved.port,
      verifyCertificate: saved.verifyCertificate,
    }
  );
}

export function requireDestination(context: TenantContext): void {
  const [saved] = destinations.latest(context, 1);
  if (!saved?.sealedToken || !saved.host.endsWith('.test'))
    refuse(409, 'migration_destination_not_configured', [
      'Save the new server and its token first.',
      'Hifadhi kwanza seva mpya na tokeni yake.',
    ]);
}

/** Our account that holds the address's domain; where a user is named, it must be that one. */
export function accountFor(context: TenantContext, address: string, user = '') {
  return hostedServices
    .list(context)
    .find(({ domains, username }) => domains.includes(domainOf(address)) && (!user || username === user));
}

function adviceOn(opens: boolean, hasAccount: boolean, exists: boolean): string {
  if (!opens)
    return inBoth([
      'The old mailbox does not open with this password.',
      'Sanduku la zamani halifunguki kwa nenosiri hili.',
    ]);
  if (!hasAccount)
    return inBoth([
      'Our server has no account for this domain. Order or transfer one first.',
      'Seva yetu haina akaunti ya kikoa hiki. Agiza au hamisha kimoja kwanza.',
    ]);
  return exists
    ? inBoth(['Both sides are ready.', 'Pande zote mbili ziko tayari.'])
    : inBoth([
        'Create the mailbox on our server, then start the migration.',
        'Unda sanduku la barua kwenye seva yetu, kisha anza kuhamisha.',
      ]);
}

export const destinationRoutes = [
  serve('GET /whmcs-connector/migrations/destination', (context) => ({ destination: savedDestination(context) })),

  serve('PUT /whmcs-connector/migrations/destination', { body: destinationInput, admin: true }, (context) => {
    const { apiToken, ...fields } = context.body;
    const [before] = destinations.latest(context, 1);
    const draft = { ...fields, sealedToken: apiToken ? context.secrets.seal(apiToken) : before?.sealedToken };
    if (before) destinations.update(context, before.destinationId, draft);
    else destinations.insert(context, draft);
    return { destination: savedDestination(context) };
  }),

  serve('POST /whmcs-connector/migrations/destination/test', (context) => {
    requireDestination(context);
    const verdict = { ok: true, detail: 'Sandbox' };
    return {
      controlPanel: verdict,
      imap: verdict,
      checks: [
        inBoth(['List accounts', 'Kuorodhesha akaunti']),
        inBoth(['Create mailboxes', 'Kuunda masanduku ya barua']),
        inBoth(['Restore backups', 'Kurejesha nakala rudufu']),
      ].map((name) => ({ name, ...verdict })),
    };
  }),

  serve(
    'POST /whmcs-connector/migrations/destination/login-url',
    { body: v.object({ user: requiredText(), service: shortText }) },
    (context) => {
      requireDestination(context);
      const { domains } = hostedServices.findBy(context, { username: context.body.user }) ?? refuseAsMissing('account');
      const panel = context.body.service === 'webmaild' ? 'Webmail' : 'Control panel';
      return {
        url: signOnAddress(context, context.request, panel, {
          Account: context.body.user,
          Domains: domains.join(', '),
        }),
      };
    },
  ),

  serve('POST /whmcs-connector/migrations/source/account', { body: oldAccountInput }, (context) => {
    const { username } = openOldAccount(context, context.body);
    const name = `backup-${today()}_${username}.tar.gz`;
    return { username, backups: [{ name, path: `/home/${username}/${name}`, sizeBytes: 412 * BYTES_PER_MB }] };
  }),

  serve('POST /whmcs-connector/migrations/source/mailboxes', { body: oldAccountInput }, (context) => ({
    mailboxes: oldMailboxes
      .list(context, { domain: openOldAccount(context, context.body).domain })
      .map(({ address, letters }) => ({
        email: address,
        diskUsed: sumBy(letters, letterSize),
        diskQuota: 1024 * BYTES_PER_MB,
      })),
  })),

  serve(
    'POST /whmcs-connector/migrations/prepare/mailbox',
    {
      body: v.object({
        email: addressInput,
        password: secretText,
        destination: v.object({ user: shortText, apiToken: secretText }),
      }),
    },
    (context) => {
      requireDestination(context);
      const { email, password, destination } = context.body;
      const ok = opensWith(context, oldMailboxes.find(context, email), password);
      const account = accountFor(context, email, destination.apiToken && destination.user);
      const mailboxExists = Boolean(account && hostMailboxes.find(context, email));
      return {
        domain: domainOf(email),
        advice: adviceOn(ok, Boolean(account), mailboxExists),
        source: { ok },
        destinationAccount: account && { user: account.username },
        mailboxExists,
      };
    },
  ),

  serve(
    'POST /whmcs-connector/migrations/mailboxes/create',
    { body: v.object({ user: shortText, mailboxes: v.array(v.object({ email: addressInput })) }) },
    (context) => {
      requireDestination(context);
      const results = context.body.mailboxes.map(({ email: address }) => {
        const account = accountFor(context, address, context.body.user);
        if (!account)
          return {
            status: 'failed',
            detail: inBoth(['The account does not hold this domain.', 'Akaunti haina kikoa hiki.']),
          };
        if (hostMailboxes.find(context, address)) return { status: 'exists' };
        const password = mintPassword();
        addHostMailbox(context, { address, password, serviceId: account.serviceId });
        return { status: 'created', password };
      });
      return { results };
    },
  ),
];

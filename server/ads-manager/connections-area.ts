/*
 * Connects a company to the ad platforms and serves what comes with a connection: accounts, pages,
 * feature checks and leads. A sign-in starts with an intent and is finished by the confirm route;
 * the connection it gives is then named when accounts or leads are synced. X needs a second
 * sign-in before its accounts can be pulled. When a client is chosen, connections are narrowed to
 * those that client may see, and accounts to those in its scope.
 */
import * as v from 'valibot';
import { type MetaFeatureCheck, platformLabel, PLATFORMS } from '#contract/ads-manager/account.ts';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { optionalText, trimmedText } from '#contract/field-shapes.ts';
import { sandboxLink } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import { serve } from '#server/platform/serve.ts';
import { logActivity } from './activity-log.ts';
import { pullLeads, syncedLeads } from './leads.ts';
import { accounts, agency, campaigns, type Connection, connections, trackingObjects } from './records.ts';
import { pullAccounts, SANDBOX_PAGES } from './sandbox-platforms.ts';
import { type AdsContext, chosenClientId, getInScope, inScope, onlyScope, refuseAds, scopedBody } from './scope.ts';
import { finishSignIn, startSignIn } from './sign-ins.ts';

/**
 * Shared by the two routes that start a sign-in. Here client means the app that asks, such as
 * 'desktop', and not a client of the agency.
 */
const origin = { client: optionalText, appLink: v.optional(v.boolean()) };
const intentBody = scopedBody({ ...origin, platform: v.pipe(v.string(), v.values(PLATFORMS)) });
const ofConnection = { body: scopedBody({ connectionId: trimmedText }) };

/** A client sees its own sign-ins, and those through which it was given an account. */
function visibleConnections(context: AdsContext) {
  // Without a chosen client the filter below lets every connection through.
  const clientId = chosenClientId(context);
  // Collected from the accounts in scope, because an account can be assigned to a client while the
  // connection it came through carries another clientId or none.
  const used = new Set(inScope(context, accounts.list(context)).map(({ connectionId }) => connectionId));
  return connections
    .list(context)
    .filter((connection) => !clientId || connection.clientId === clientId || used.has(connection.connectionId))
    .map((connection) => ({
      ...connection,
      sandboxUrl: sandboxLink(`/api/ads-manager/sandbox/platform/${connection.connectionId}`),
    }));
}

/**
 * Looks in the visible list first, so a connection reached through an assigned account is found
 * whatever its own clientId is. An id that is not there is left to getInScope. A match from the
 * list also carries sandboxUrl.
 */
function visibleConnection(context: AdsContext, id = ''): Connection {
  return (
    visibleConnections(context).find(({ connectionId }) => connectionId === id) ?? getInScope(context, connections, id)
  );
}

function featureChecks(context: AdsContext, { connectionId }: Connection, adAccountId?: string): MetaFeatureCheck[] {
  // Undefined and 0 mean different things here: undefined gives 'skipped', as no account was
  // chosen, 0 gives 'empty', and 1 or more gives 'ok'.
  const probe = (key: string, label: string, count?: number): MetaFeatureCheck =>
    count === undefined
      ? {
          key,
          label,
          status: 'skipped',
          message: inBoth(['Choose an ad account to check this.', 'Chagua akaunti ya matangazo ili kukagua hili.']),
        }
      : {
          key,
          label,
          count,
          status: count > 0 ? 'ok' : 'empty',
          message: inBoth(['Answered by the sandbox.', 'Imejibiwa na mfumo wa majaribio.']),
        };
  // Cut down to adAccountId once getInScope has accepted the account, so the object can be used
  // directly as the filter of the counts below.
  const account = adAccountId ? { adAccountId: getInScope(context, accounts, adAccountId).adAccountId } : undefined;
  // With no account chosen, the && hands undefined to the campaign and pixel probes, which are
  // then skipped. Pages and Instagram accounts are counted from the fixed sandbox pages and lead
  // forms get a constant 1, so these three come out the same for any connection.
  return [
    probe(
      'ad_accounts',
      inBoth(['Ad accounts', 'Akaunti za matangazo']),
      inScope(context, accounts.list(context, { connectionId })).length,
    ),
    probe('pages', inBoth(['Pages', 'Kurasa']), SANDBOX_PAGES.length),
    probe(
      'instagram',
      inBoth(['Instagram accounts', 'Akaunti za Instagram']),
      SANDBOX_PAGES.filter(({ instagram }) => instagram).length,
    ),
    probe('lead_forms', inBoth(['Lead forms', 'Fomu za watarajiwa']), 1),
    probe('campaigns', inBoth(['Campaigns', 'Kampeni']), account && campaigns.count(context, account)),
    probe(
      'pixels',
      inBoth(['Pixels', 'Pixel']),
      account && trackingObjects.count(context, { ...account, kind: 'pixel' }),
    ),
  ];
}

export const adsConnectionsArea = defineArea({
  modules: ['ads_manager'],
  routes: [
    serve('GET /ads-manager/platforms', () => ({ platforms: [...PLATFORMS] })),
    serve('GET /ads-manager/connections', (context) => ({ connections: visibleConnections(context) })),
    serve('POST /ads-manager/connections/check', onlyScope, (context) => ({
      connections: visibleConnections(context),
    })),

    serve('POST /ads-manager/connection-intents', { body: intentBody }, (context) =>
      startSignIn(context, context.body.platform, context.body),
    ),
    serve('POST /ads-manager/x/ads-authorize', { body: scopedBody(origin) }, (context) =>
      startSignIn(context, 'x', context.body, true),
    ),
    serve(
      'POST /ads-manager/connections/confirm',
      { body: scopedBody({ confirm: optionalText, code: optionalText }) },
      (context) => finishSignIn(context, context.body.confirm ?? context.body.code ?? ''),
    ),

    serve('GET /ads-manager/accounts', (context) => ({ accounts: inScope(context, accounts.list(context)) })),

    serve('POST /ads-manager/accounts/sync', ofConnection, (context) => {
      const connection = visibleConnection(context, context.body.connectionId);
      const { platform, clientId } = connection;
      // Checked before pullAccounts, so no accounts are pulled for an X connection that has only
      // been through its first sign-in.
      if (platform === 'x' && !connection.hasAdsAccess) {
        refuseAds(409, 'x_ads_needs_authorization', [
          'X asks for a second sign-in for its Ads interface.',
          'X inahitaji uingie mara ya pili kwa ajili ya matangazo yake.',
        ]);
      }
      const pulled = pullAccounts(context, connection);
      // The pull can bring accounts that lie outside the chosen client's scope. Those are reported
      // as a number only: of 5 pulled with 3 in scope, elsewhere is 2.
      const own = inScope(context, pulled);
      logActivity(context, 'Accounts synced', { name: platformLabel(platform), platform, clientId });
      return { accounts: own, elsewhere: pulled.length - own.length };
    }),

    serve(
      'POST /ads-manager/accounts/:adAccountId/client',
      { body: scopedBody({ assignTo: trimmedText }) },
      (context) => {
        const account = getInScope(context, accounts, context.params.adAccountId);
        // An empty assignTo picks no client; clientId is then passed as undefined and the log
        // speaks of an unassigned account.
        const client = context.body.assignTo ? agency.clients.get(context, context.body.assignTo) : undefined;
        logActivity(context, client ? `Account assigned to ${client.name}` : 'Account unassigned', account);
        return accounts.update(context, account.adAccountId, { clientId: client?.clientId });
      },
    ),

    serve('GET /ads-manager/meta/features', (context) => ({
      apiVersion: 'sandbox',
      generatedAt: now().toISOString(),
      checks: featureChecks(context, visibleConnection(context, context.query.connectionId), context.query.adAccountId),
    })),

    serve('GET /ads-manager/meta/identity', (context) => ({
      pages: visibleConnection(context, context.query.connectionId).platform === 'meta' ? SANDBOX_PAGES : [],
    })),

    serve('GET /ads-manager/leads', (context) => ({ leads: syncedLeads(context) })),
    serve('POST /ads-manager/leads/sync', ofConnection, (context) =>
      pullLeads(context, visibleConnection(context, context.body.connectionId)),
    ),
  ],
});

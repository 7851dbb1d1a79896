/*
 * Stores the link to the billing system and decides whether it can be used. findConnection only
 * looks, while requireConnection refuses with a reason that the user can act on. serveConnected
 * builds routes that run that check before their handler, so handlers made with it can count on a
 * connection.
 */
import * as v from 'valibot';
import type { Connection } from '#contract/hosting/records.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { memberContext, requireGrant } from '#server/platform/company/authenticate.ts';
import { SESSION } from '#server/platform/company/tokens.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { routeMaker } from '#server/platform/route.ts';
import { typedRoutes } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export type SecretName = 'apiIdentifier' | 'apiSecret' | 'accessKey' | 'inboundSharedSecret';

interface StoredConnection extends Connection {
  connectionId: string;
  baseUrl: string;
  /**
   * Holds the output of context.secrets.seal, by name. A key is absent until its secret is first
   * saved.
   */
  sealed: Partial<Record<SecretName, string>>;
}

/**
 * Shared settings for collections that should stay out of backups; spread them into a definition,
 * as below.
 */
export const CONNECTOR = { module: 'whmcs_connector', inBackups: false } as const;

export const connections = defineCollection<StoredConnection, 'connectionId'>({
  ...CONNECTOR,
  name: 'hosting-connections',
  noun: 'connection',
  idField: 'connectionId',
});

/** One of the billing system's numbers. */
export const idInput = v.pipe(v.union([v.string(), v.number()]), v.transform(String));

/**
 * Gives undefined when nothing has been saved yet.
 */
export const findConnection = (context: TenantContext) => connections.latest(context, 1)[0];

/** Only a `.test` address reaches the sandbox; the local server talks to no other billing system. */
export function requireConnection(context: TenantContext) {
  const connection = findConnection(context);
  if (!connection) refuseAsNotConfigured('WHMCS');
  if (!connection.sealed.apiSecret)
    refuse(409, 'api_secret_missing', [
      'Save the API secret of your WHMCS first.',
      'Hifadhi kwanza siri ya API ya WHMCS yako.',
    ]);
  if (!URL.parse(connection.baseUrl)?.hostname.endsWith('.test'))
    refuse(409, 'not_configured', [
      'This server reaches only its sandbox. Use an address such as https://billing.example.test.',
      'Seva hii hufikia mfumo wake wa majaribio pekee. Tumia anwani kama https://billing.example.test.',
    ]);
  return connection;
}

/**
 * Reads through findConnection, so it works while the connection is still incomplete. Callers get
 * an empty string rather than a refusal when no secret is saved.
 */
export function inboundSecretOf(context: TenantContext): string {
  const sealed = findConnection(context)?.sealed.inboundSharedSecret;
  return sealed ? context.secrets.open(sealed) : '';
}

/** Serves an entry that needs the billing system. */
export const serveConnected = typedRoutes(
  routeMaker<MemberContext>(SESSION, (services, request) => {
    // The session and grant are checked first, so a caller without them is turned away before the
    // state of the connection comes into play.
    const context = memberContext(services, requireGrant(services, request, SESSION), request.headers);
    requireConnection(context);
    return context;
  }),
);

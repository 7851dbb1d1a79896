/*
 * Serves the routes for a company's social accounts: listing and checking them, starting a sandbox
 * sign-in, disabling them, linking a WhatsApp number by hand and keeping channel groups. Accounts
 * are read and changed through the collection in connections.ts, and pass through withoutSecret
 * before they are sent out. A sign-in takes two steps: an intent is stored here, and the accounts
 * are granted later, on the consent page that the returned link opens.
 */
import * as v from 'valibot';
import { requiredText } from '#contract/field-shapes.ts';
import { isConnected, PROVIDERS, type SocialConnection } from '#contract/social-media/connection.ts';
import { refuseAsNotConfigured } from '#server/outside/not-configured.ts';
import { sandboxLink } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import {
  type Account,
  channelInScope,
  channelsInScope,
  connections,
  connectLine,
  lineCredentials,
  lineLabel,
} from './connections.ts';
import { connectionIntents, TIKTOK_CREATOR } from './sandbox-networks.ts';

/**
 * WhatsApp is left out because its numbers are linked through the connect-manual route and not
 * through a consent page. A body that names it fails validation, so no intent is stored.
 */
const intentBody = v.object({
  provider: v.pipe(v.string(), v.values(PROVIDERS.filter((provider) => provider !== 'whatsapp'))),
  appRedirectUrl: v.string(),
});
/**
 * The key is a fixed literal, so the route can store channel groups and no other preference.
 */
const groupsBody = v.object({
  key: v.literal('channel_groups'),
  value: v.array(v.object({ name: requiredText(), connectionIds: v.array(v.string()) })),
});

const preferences = defineCompanyValue<Pick<v.InferOutput<typeof groupsBody>, 'value'>>(
  'social-channel-groups',
  { value: [] },
  { module: 'social_media' },
);

/**
 * Picks the outgoing fields by name, so sealedSecret, nextRefusal and whatever is added to Account
 * later stay on the server until listed here. A phoneNumberId marks the account as a WhatsApp
 * number: '123456789' is shown as 'WhatsApp 6789 (sandbox)', also serves as the external account
 * id, and turns the link towards whatsapp/sandbox.
 */
function withoutSecret(account: Account): SocialConnection {
  const { connectionId, provider, status, updatedAt, displayName, accountHandle, clientId, xPremium, phoneNumberId } =
    account;
  return {
    connectionId,
    provider,
    status,
    updatedAt,
    displayName: phoneNumberId ? lineLabel(phoneNumberId) : displayName,
    accountHandle,
    externalAccountId: phoneNumberId ?? account.externalAccountId,
    clientId,
    xPremium,
    sandboxUrl: sandboxLink(
      `/api/social-media/${phoneNumberId ? 'whatsapp/sandbox' : 'sandbox/accounts'}/${connectionId}`,
    ),
  };
}

/**
 * The record stays, so posts and inbox items that hold its connectionId still point at something.
 * The secret is cleared in the same update as the status, so a disabled account does not keep one.
 */
const disable = (context: TenantContext, connectionId: string) =>
  withoutSecret(connections.update(context, connectionId, { status: 'disabled', sealedSecret: undefined }));

export const socialConnectionsArea = defineArea({
  modules: ['social_media'],
  routes: [
    serve('GET /social-media/connections', { modules: 'any-member' }, (context) => ({
      connections: channelsInScope(context, context.query).map(withoutSecret),
    })),

    serve('GET /social-media/connections/check', (context) => ({
      results: channelsInScope(context, context.query).map((account) => ({
        ...withoutSecret(account),
        healthy: isConnected(account),
        error: isConnected(account) ? undefined : 'token_expired',
      })),
    })),

    serve('POST /social-media/connection-intents', { body: intentBody }, (context) => {
      // The intent holds the provider and the return address until the consent page is answered.
      // That page has only this id to find it by.
      const { intentId } = connectionIntents.insert(context, context.body);
      return {
        authorization: {
          readyForOAuth: true,
          authorizationUrl: sandboxLink(`/api/social-media/sandbox/consent/${intentId}`),
        },
      };
    }),

    serve('POST /social-media/connections/:connectionId/disconnect', (context) =>
      disable(context, context.params.connectionId),
    ),

    serve(
      'POST /social-media/connections/:connectionId/disable',
      { admin: true, modules: 'any-member' },
      (context) => ({
        connection: disable(context, context.params.connectionId),
      }),
    ),

    serve('GET /social-media/connections/:connectionId/tiktok-creator', (context) => {
      // Called for its refusal only: an account that is disabled or belongs to another client
      // stops the request before the fixed creator data is returned.
      channelInScope(context, context.params.connectionId, context.query);
      return TIKTOK_CREATOR;
    }),

    // Messages go to the outbox here, so the number is taken on trust and Meta is never asked.
    serve(
      'POST /social-media/whatsapp/connect-manual',
      { admin: true, modules: 'any-member', body: lineCredentials },
      (context) => {
        const { phoneNumberId } = context.body;
        // A number that is already stored is updated, so the reply then carries the connectionId
        // it had before.
        const saved = connectLine(context, context.body);
        return {
          success: true,
          connection: withoutSecret(saved),
          phoneNumberId,
          phoneDisplay: lineLabel(phoneNumberId),
        };
      },
    ),

    serve('POST /social-media/whatsapp/embedded-signup', { admin: true, modules: 'any-member' }, () =>
      refuseAsNotConfigured('WhatsApp sign-up'),
    ),

    serve('GET /social-media/preferences', (context) => preferences.read(context)),

    serve('PUT /social-media/preferences', { body: groupsBody }, (context) =>
      preferences.merge(context, { value: context.body.value }),
    ),
  ],
});

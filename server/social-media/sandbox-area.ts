import * as v from 'valibot';
import { longText, shortText } from '#contract/field-shapes.ts';
import { connectionName, isConnected, providerLabel } from '#contract/social-media/connection.ts';
import { consentRoutes } from '#server/outside/consent-page.ts';
import { returnFromSandbox, sandboxPage } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { type Account, connections } from './connections.ts';
import { receiveItem } from './inbox-items.ts';
import { connectionIntents, grantAccounts, offeredAccounts } from './sandbox-networks.ts';

const visitBody = v.object({
  decision: v.picklist(['comment', 'dm', 'mention', 'lapse', 'rate-limit', 'unreachable', 'refuse']),
  name: v.optional(shortText, ''),
  text: v.optional(longText, ''),
});

function openIntent(services: Services, intentId: string) {
  const intent = connectionIntents.acrossTenants(services, { intentId })[0] ?? refuseAsMissing('connection request');
  return { intent, company: forTenant(services, intent.tenantId) };
}

/** This page has no session either: the unguessable id in its address names the company. */
function openAccount(services: Services, connectionId: string) {
  const [account] = connections.acrossTenants(services, { connectionId });
  if (!account || account.status === 'disabled' || account.provider === 'whatsapp') refuseAsMissing('connection');
  return { account, company: forTenant(services, account.tenantId) };
}

function play(
  company: TenantContext,
  account: Account,
  { decision, name, text }: v.InferOutput<typeof visitBody>,
): unknown {
  const failed = `social_${account.provider}_publish_failed`;
  const change = (changes: Partial<Account>) => connections.update(company, account.connectionId, changes);
  if (decision === 'lapse') return change({ status: 'reauth_required' });
  if (decision === 'rate-limit') return change({ nextRefusal: `${failed}:429:{}` });
  if (decision === 'unreachable') return change({ nextRefusal: `${failed}:network` });
  if (decision === 'refuse') return change({ nextRefusal: text || failed });
  if (!name || !text) refuse(400, 'invalid_request', ['Give a name and a text.', 'Weka jina na maandishi.']);
  return receiveItem(company, account, { type: decision, fromName: name, body: text });
}

export const socialSandboxArea = defineArea({
  modules: [],
  routes: [
    ...consentRoutes({
      path: '/social-media/sandbox/consent',
      open: openIntent,
      title: ({ intent }) => `Connect ${providerLabel(intent.provider)}`,
      facts: ({ intent, company }) =>
        offeredAccounts(company, intent.provider).map(({ displayName }) => ['Account', displayName]),
      decide({ intent, company }, isAllowed) {
        connectionIntents.remove(company, intent.intentId);
        const outcome: Record<string, string> = isAllowed
          ? {
              socialConnectStatus: 'connected',
              socialConnectedCount: String(grantAccounts(company, intent.provider).length),
            }
          : {
              socialConnectStatus: 'failed',
              socialConnectError: 'access_denied',
              socialConnectMessage: 'Access was not granted.',
            };
        return returnFromSandbox(intent.appRedirectUrl, { ...outcome, socialProvider: intent.provider });
      },
    }),

    servePublic('GET /social-media/sandbox/accounts/:connectionId', (context) => {
      const { account } = openAccount(context, context.params.connectionId);
      return sandboxPage({
        title: `${providerLabel(account.provider)}: ${connectionName(account)}`,
        facts: [
          ['Grant', isConnected(account) ? 'In force' : 'Lapsed'],
          ['Next post', account.nextRefusal ? 'Will be refused' : 'Will be accepted'],
          ['Last action', context.query.done ? 'Done' : 'None yet'],
        ],
        inputs: [
          ['name', 'Your name'],
          ['text', 'Text'],
        ],
        buttons: [
          ['comment', 'Comment'],
          ['dm', 'Send a message'],
          ['mention', 'Mention'],
          ['lapse', 'Lapse the grant', 'without-inputs'],
          ['rate-limit', 'Refuse the next post with 429', 'without-inputs'],
          ['unreachable', 'Be unreachable for the next post', 'without-inputs'],
          ['refuse', 'Refuse the next post with this text', 'without-inputs'],
        ],
      });
    }),

    servePublic('POST /social-media/sandbox/accounts/:connectionId', { body: visitBody }, (context) => {
      const { account, company } = openAccount(context, context.params.connectionId);
      play(company, account, context.body);
      return returnFromSandbox(context.request.url, { done: '1' });
    }),
  ],
});

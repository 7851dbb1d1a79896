/*
 * Plays the social networks in the sandbox: a consent page that grants accounts, and a page for
 * each account where a visitor acts as the public or makes the network fail. Neither page has a
 * session, so openIntent and openAccount find their record by id across companies and build a
 * tenant context from its tenantId, which the later reads and writes use. A refusal chosen on the
 * page is kept on the account until a post is published.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { longText, shortText } from '#contract/field-shapes.ts';
import { connectionName, isConnected, providerLabel } from '#contract/social-media/connection.ts';
import { consentRoutes } from '#server/outside/consent-page.ts';
import { returnFromSandbox, sandboxPage } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { type Account, connections } from './connections.ts';
import { receiveItem } from './inbox-items.ts';
import { connectionIntents, grantAccounts, offeredAccounts } from './sandbox-networks.ts';

/**
 * Name and text fall back to '' so that a failure can be chosen without filling them in. play asks
 * for both when the decision creates an inbox item.
 */
const visitBody = v.object({
  decision: v.picklist(['comment', 'dm', 'mention', 'lapse', 'rate-limit', 'unreachable', 'refuse']),
  name: v.optional(shortText, ''),
  text: v.optional(longText, ''),
});

function openIntent(services: Services, intentId: string) {
  // An intent is removed once it is answered, so opening its page again is refused as missing.
  const intent = connectionIntents.acrossTenants(services, { intentId })[0] ?? refuseAsMissing('connection request');
  return { intent, company: forTenant(services, intent.tenantId) };
}

/** This page has no session either: the unguessable id in its address names the company. */
function openAccount(services: Services, connectionId: string) {
  const [account] = connections.acrossTenants(services, { connectionId });
  // WhatsApp numbers are turned away because withoutSecret links them to a sandbox page of their
  // own. A lapsed account still opens, so that the page can show its grant as lapsed.
  if (!account || account.status === 'disabled' || account.provider === 'whatsapp') refuseAsMissing('connection');
  return { account, company: forTenant(services, account.tenantId) };
}

/**
 * Four decisions change the account and return early. Only 'comment', 'dm' and 'mention' get past
 * them, and these are item types as they stand, so the decision can be passed on as the type.
 */
function play(
  company: TenantContext,
  account: Account,
  { decision, name, text }: v.InferOutput<typeof visitBody>,
): unknown {
  // For the provider 'x' this is 'social_x_publish_failed', and the rate limit makes it
  // 'social_x_publish_failed:429:{}'.
  const failed = `social_${account.provider}_publish_failed`;
  const change = (changes: Partial<Account>) => connections.update(company, account.connectionId, changes);
  // Changes the status and not nextRefusal, so the account counts as expired from now on and not
  // just for one post.
  if (decision === 'lapse') return change({ status: 'reauth_required' });
  if (decision === 'rate-limit') return change({ nextRefusal: `${failed}:429:{}` });
  if (decision === 'unreachable') return change({ nextRefusal: `${failed}:network` });
  // An empty text falls back to the plain code, because an empty nextRefusal would read as no
  // refusal at all.
  if (decision === 'refuse') return change({ nextRefusal: text || failed });
  // Stands after the failure decisions, which need no name, and before the item is stored.
  if (!name || !text) refuse(400, 'invalid_request', ['Give a name and a text.', 'Weka jina na maandishi.']);
  // The sender is matched in lower case, so direct messages from 'Asha' and 'asha' to one account
  // join the same conversation.
  return receiveItem(company, account, { type: decision, fromName: name, body: text });
}

export const socialSandboxArea = defineArea({
  modules: [],
  routes: [
    ...consentRoutes({
      path: '/social-media/sandbox/consent',
      open: openIntent,
      title: ({ intent }) =>
        inBoth([`Connect ${providerLabel(intent.provider)}`, `Unganisha ${providerLabel(intent.provider)}`]),
      facts: ({ intent, company }) =>
        offeredAccounts(company, intent.provider).map(({ displayName }) => [
          inBoth(['Account', 'Akaunti']),
          displayName,
        ]),
      decide({ intent, company }, isAllowed) {
        // Removed before the answer is acted on, for a yes and a no alike, so that an intent is
        // used once.
        connectionIntents.remove(company, intent.intentId);
        // The values have to be strings, so the count is converted: three granted accounts give
        // '3'. Accounts are granted only on the allowed branch.
        const outcome: Record<string, string> = isAllowed
          ? {
              socialConnectStatus: 'connected',
              socialConnectedCount: String(grantAccounts(company, intent.provider).length),
            }
          : {
              socialConnectStatus: 'failed',
              socialConnectError: 'access_denied',
              socialConnectMessage: say(['Access was not granted.', 'Ruhusa haikutolewa.']),
            };
        // The provider is added to both outcomes, so the receiving page can tell which network was
        // accepted or denied.
        return returnFromSandbox(intent.appRedirectUrl, { ...outcome, socialProvider: intent.provider });
      },
    }),

    servePublic('GET /social-media/sandbox/accounts/:connectionId', (context) => {
      const { account } = openAccount(context, context.params.connectionId);
      // The grant and the next post are read from the stored account on each visit. The last
      // action is not stored: it comes from the done parameter that the POST route sends along.
      return sandboxPage({
        title: `${providerLabel(account.provider)}: ${connectionName(account)}`,
        facts: [
          [
            inBoth(['Grant', 'Ruhusa']),
            isConnected(account) ? inBoth(['In force', 'Inatumika']) : inBoth(['Lapsed', 'Imeisha']),
          ],
          [
            inBoth(['Next post', 'Chapisho lijalo']),
            account.nextRefusal
              ? inBoth(['Will be refused', 'Litakataliwa'])
              : inBoth(['Will be accepted', 'Litakubaliwa']),
          ],
          [
            inBoth(['Last action', 'Kitendo cha mwisho']),
            context.query.done ? inBoth(['Done', 'Kimefanyika']) : inBoth(['None yet', 'Bado hakuna']),
          ],
        ],
        inputs: [
          ['name', inBoth(['Your name', 'Jina lako'])],
          ['text', inBoth(['Text', 'Maandishi'])],
        ],
        buttons: [
          ['comment', inBoth(['Comment', 'Toa maoni'])],
          ['dm', inBoth(['Send a message', 'Tuma ujumbe'])],
          ['mention', inBoth(['Mention', 'Taja'])],
          ['lapse', inBoth(['Let the permission run out', 'Maliza ruhusa']), 'without-inputs'],
          [
            'rate-limit',
            inBoth(['Refuse the next post as one too many', 'Kataa chapisho lijalo kwa 429']),
            'without-inputs',
          ],
          [
            'unreachable',
            inBoth(['Be unreachable for the next post', 'Usipatikane kwa chapisho lijalo']),
            'without-inputs',
          ],
          [
            'refuse',
            inBoth(['Refuse the next post with this text', 'Kataa chapisho lijalo kwa maandishi haya']),
            'without-inputs',
          ],
        ],
      });
    }),

    servePublic('POST /social-media/sandbox/accounts/:connectionId', { body: visitBody }, (context) => {
      const { account, company } = openAccount(context, context.params.connectionId);
      play(company, account, context.body);
      // The form is posted to the address it is shown at, so the request's own URL leads back to
      // the page, which then shows the changed facts.
      return returnFromSandbox(context.request.url, { done: '1' });
    }),
  ],
});

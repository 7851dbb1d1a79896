/*
 * Serves the pages that play the part of an ad platform: one where a sign-in is agreed to or
 * refused, and one where a connection's accounts are funded, left unpaid, or sent days and leads.
 * Neither has a session, so each request finds its record across all tenants by the id in the
 * path, and `forTenant` then gives the company's context for everything after it. Agreeing yields
 * the proofs that `finishSignIn` takes later; the buttons of the platform page go through `play`
 * and lead back to the same page.
 */
import * as v from 'valibot';
import { platformLabel } from '#contract/ads-manager/account.ts';
import { inBoth } from '#contract/both-languages.ts';
import { shortText } from '#contract/field-shapes.ts';
import { consentRoutes } from '#server/outside/consent-page.ts';
import { REFUSED, returnFromSandbox, sandboxLink, sandboxPage } from '#server/outside/sandbox-page.ts';
import { defineArea } from '#server/platform/area.ts';
import { forTenant, type Services, type TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { servePublic } from '#server/platform/serve.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { playDay, playedDays } from './insights.ts';
import { sendLeadForm } from './leads.ts';
import { accounts, type Connection, connections } from './records.ts';
import { OFFERED_ACCOUNTS } from './sandbox-platforms.ts';
import { agreeToSignIn, signIns } from './sign-ins.ts';

const UNPAID = {
  text: inBoth([
    'The ad account has an unpaid balance. Settle it on the platform.',
    'Akaunti ya matangazo ina deni. Lilipe kwenye jukwaa.',
  ]),
};

/**
 * Only 'lead' needs a name and a phone number, so the schema lets both be left out and `play`
 * checks them itself.
 */
const playBody = v.object({
  decision: v.picklist(['play', 'lead', 'unpaid', 'paid']),
  name: v.optional(shortText, ''),
  phone: v.optional(shortText, ''),
});

/**
 * A sign-in that has proofs was agreed to already. It is refused just as a missing one is, so the
 * consent page cannot be answered twice and replace proofs already handed out.
 */
function openSignIn(services: Services, signInId: string) {
  const [signIn] = signIns.acrossTenants(services, { signInId });
  if (!signIn || signIn.proofs) refuseAsMissing('sign-in');
  return { signIn, company: forTenant(services, signIn.tenantId) };
}

/** This page has no session either: the unguessable id in its address names the company. */
function openConnection(services: Services, connectionId: string) {
  const connection = connections.acrossTenants(services, { connectionId })[0] ?? refuseAsMissing('connection');
  return { connection, company: forTenant(services, connection.tenantId) };
}

/**
 * The buttons differ in reach: 'play' runs a day for the whole company, 'lead' sends one form for
 * this connection, and the two balance buttons change all accounts of this connection.
 */
function play(
  company: TenantContext,
  connection: Connection,
  { decision, name, phone }: v.InferOutput<typeof playBody>,
): void {
  if (decision === 'play') return playDay(company);
  if (decision === 'lead') {
    if (!name || !phone)
      refuse(400, 'invalid_request', ['Give a name and a phone number.', 'Weka jina na namba ya simu.']);
    return sendLeadForm(company, connection, name, phone);
  }
  // Only 'unpaid' and 'paid' get this far. 'unpaid' sets `fundingOk` to false with the `UNPAID`
  // text, 'paid' sets it to true with no delivery issue, so the two fields change together.
  const fundingOk = decision === 'paid';
  for (const { adAccountId } of accounts.list(company, { connectionId: connection.connectionId })) {
    accounts.update(company, adAccountId, { fundingOk, deliveryIssue: fundingOk ? undefined : UNPAID });
  }
}

export const adsSandboxArea = defineArea({
  modules: [],
  routes: [
    ...consentRoutes({
      path: '/ads-manager/sandbox/consent',
      open: openSignIn,
      title: ({ signIn: { platform, isForAds } }) => {
        const name = platformLabel(platform) + (isForAds ? ' Ads' : '');
        return inBoth([`Connect ${name}`, `Unganisha ${name}`]);
      },
      // A platform with no entry in `OFFERED_ACCOUNTS` shows no facts, and the page still opens.
      facts: ({ signIn }) =>
        (OFFERED_ACCOUNTS[signIn.platform] ?? []).map(({ name }) => [
          inBoth(['Ad account', 'Akaunti ya matangazo']),
          name,
        ]),
      // A refusal removes the sign-in, so its link opens nothing afterwards. An agreement keeps
      // it, because `finishSignIn` has yet to find it by its proofs.
      decide({ signIn, company }, isAllowed) {
        const { platform, isDesktop, hasAppLink } = signIn;
        const address = isDesktop ? '/ads-manager/connected/' : '/ads-manager/#accounts';
        if (!isAllowed) {
          signIns.remove(company, signIn.signInId);
          return returnFromSandbox(address, REFUSED);
        }
        const { confirm, code } = agreeToSignIn(company, signIn);
        // The typed code and the app flag go along only for a desktop sign-in; spreading `false`
        // adds no fields. With `hasAppLink` set, `app` is '1'.
        return returnFromSandbox(address, {
          confirm,
          platform,
          ...(isDesktop && { code, app: hasAppLink ? '1' : '0' }),
        });
      },
    }),

    servePublic('GET /ads-manager/sandbox/platform/:connectionId', (context) => {
      const { connection, company } = openConnection(context, context.params.connectionId);
      return sandboxPage({
        title: inBoth([
          `${platformLabel(connection.platform)} ads`,
          `Matangazo ya ${platformLabel(connection.platform)}`,
        ]),
        facts: [
          ...accounts
            .list(company, { connectionId: connection.connectionId })
            .map(({ name, fundingOk }): [string, string] => [
              name,
              fundingOk ? inBoth(['Funded', 'Ina fedha']) : inBoth(['Unpaid', 'Haijalipwa']),
            ]),
          [
            inBoth(['Campaign days not yet synced', 'Siku za kampeni ambazo hazijasawazishwa']),
            String(playedDays.count(company, { isSynced: false })),
          ],
        ],
        inputs: [
          ['name', inBoth(['Name on the lead form', 'Jina kwenye fomu'])],
          ['phone', inBoth(['Phone on the lead form', 'Simu kwenye fomu'])],
        ],
        buttons: [
          ['lead', inBoth(['Send the lead form', 'Tuma fomu'])],
          ['play', inBoth(['Play one day', 'Endesha siku moja']), 'without-inputs'],
          ['unpaid', inBoth(['Make unpaid', 'Weka kuwa haijalipwa']), 'without-inputs'],
          ['paid', inBoth(['Pay the balance', 'Lipa deni']), 'without-inputs'],
        ],
      });
    }),

    servePublic('POST /ads-manager/sandbox/platform/:connectionId', { body: playBody }, (context) => {
      const { connection, company } = openConnection(context, context.params.connectionId);
      // A lead without a name or phone is refused in here, before the redirect below.
      play(company, connection, context.body);
      // Leads back to the page's GET route, which reads the accounts and the count of unsynced
      // days anew.
      return returnFromSandbox(sandboxLink(`/api/ads-manager/sandbox/platform/${connection.connectionId}`));
    }),
  ],
});

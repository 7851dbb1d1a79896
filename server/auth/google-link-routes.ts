/*
 * Links a Google account to the signed-in member by way of a sandbox consent page. The start route
 * answers the page's address, and the member's decision there either stores a link or does not.
 * Both ways lead back to the security tab of the settings.
 */
import { inBoth } from '#contract/both-languages.ts';
import { defineConsent } from '#server/outside/consent-page.ts';
import { REFUSED, returnFromSandbox } from '#server/outside/sandbox-page.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

export const googleLinks = defineCollection<{ googleSub: string; userId: string; email: string }, 'googleSub'>({
  name: 'google-links',
  module: 'auth',
  noun: 'google link',
  idField: 'googleSub',
  idPrefix: 'sandbox',
  inBackups: false,
});

/** The account is always bound to the member who is signed in, since it takes the person to consent. */
const consent = defineConsent('google-link', {
  path: '/auth/link-google/sandbox',
  title: inBoth(['Link a Google account', 'Unganisha akaunti ya Google']),
  facts: ({ member }) => [[inBoth(['Account', 'Akaunti']), member.email]],
  decide({ company, member: { userId, email } }, isAllowed) {
    const account = { userId, email };
    // Consenting twice stores one link. The match is on member and address together, so a member
    // whose address has changed gets a further link.
    if (isAllowed && !googleLinks.findBy(company, account)) googleLinks.insert(company, account);
    return returnFromSandbox('/settings/', { tab: 'security', ...(!isAllowed && REFUSED) });
  },
});

export const googleLinkRoutes = [
  serve('POST /auth/link-google/start', (context) => ({ redirectUrl: consent.addressFor(context), sandbox: true })),
  ...consent.routes,
];

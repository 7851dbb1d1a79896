import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { members } from '#server/platform/company/members.ts';
import { findGrant, issueToken, revokeToken } from '#server/platform/company/tokens.ts';
import { forTenant, type MemberContext, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { publicRoute } from '#server/platform/route.ts';
import { sandboxLink, type SandboxPage, sandboxPage } from './sandbox-page.ts';

interface ConsentPage<Asked> {
  /** Where it stands under `/api`. */
  path: `/${string}`;
  /** It has no session: the unguessable end of the address names the company. */
  open: (services: Services, token: string) => Asked;
  title: (asked: Asked) => string;
  facts: (asked: Asked) => SandboxPage['facts'];
  /** Answers with where the browser goes next. */
  decide: (asked: Asked, isAllowed: boolean) => Response;
}

/** A service's page that asks whether the company may use an account there. */
export function consentRoutes<Asked>({ path, open, title, facts, decide }: ConsentPage<Asked>) {
  return [
    publicRoute(`GET ${path}/:token`, (context) => {
      const asked = open(context, context.params.token);
      return sandboxPage({
        title: title(asked),
        facts: facts(asked),
        buttons: [
          ['allow', inBoth(['Allow', 'Ruhusu'])],
          ['deny', inBoth(['Deny', 'Kataa'])],
        ],
      });
    }),
    publicRoute(`POST ${path}/:token`, { body: v.object({ decision: v.picklist(['allow', 'deny']) }) }, (context) =>
      decide(open(context, context.params.token), context.body.decision === 'allow'),
    ),
  ];
}

type Link = ReturnType<typeof openLink>;

function openLink(services: Services, token: string, kind: string) {
  const grant =
    findGrant(services, token, kind) ??
    refuse(404, 'link_expired', ['This link is no longer valid.', 'Kiungo hiki hakitumiki tena.']);
  const company = forTenant(services, grant.tenantId);
  return { grant, company, member: members.get(company, grant.subjectId), returnUrl: grant.details?.returnUrl ?? '/' };
}

interface Consent extends Pick<ConsentPage<Link>, 'path' | 'facts' | 'decide'> {
  title: string;
}

/** The same for a member who leaves the app for it: a one-time link ties the page to who asked. */
export function defineConsent(kind: string, { path, title, facts, decide }: Consent) {
  return {
    addressFor(context: MemberContext, returnUrl = '/'): string {
      const options = { kind, lifetimeMs: 15 * MINUTE_MS, details: { returnUrl } };
      return sandboxLink(`/api${path}/${issueToken(context, context.userId, options).token}`);
    },
    routes: consentRoutes<Link>({
      path,
      open: (services, token) => openLink(services, token, kind),
      title: () => title,
      facts,
      decide(link, isAllowed) {
        revokeToken(link.company, link.grant);
        return decide(link, isAllowed);
      },
    }),
  };
}

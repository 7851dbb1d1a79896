import * as v from 'valibot';
import { MINUTE_MS } from '#contract/durations.ts';
import { members } from '#server/platform/company/members.ts';
import { findGrant, issueToken, revokeToken } from '#server/platform/company/tokens.ts';
import { forTenant, type MemberContext, type Services } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { publicRoute } from '#server/platform/route.ts';
import { type SandboxPage, sandboxPage } from './sandbox-page.ts';

type Asked = ReturnType<typeof openLink>;

interface Consent {
  /** Where its page stands under `/api`. */
  path: `/${string}`;
  title: string;
  facts: (asked: Asked) => SandboxPage['facts'];
  /** Answers with where the browser goes next. */
  decide: (asked: Asked, isAllowed: boolean) => Response;
}

function openLink(services: Services, token: string, kind: string) {
  const grant = findGrant(services, token, kind) ?? refuse(404, 'link_expired', 'This link is no longer valid.');
  const company = forTenant(services, grant.tenantId);
  return { grant, company, member: members.get(company, grant.subjectId), returnUrl: grant.details?.returnUrl ?? '/' };
}

/** A service's consent page, for which the member leaves the app. A one-time link ties it to who asked. */
export function defineConsent(kind: string, { path, title, facts, decide }: Consent) {
  return {
    addressFor(context: MemberContext, returnUrl = '/'): string {
      const options = { kind, lifetimeMs: 15 * MINUTE_MS, details: { returnUrl } };
      return `/api${path}/${issueToken(context, context.userId, options).token}`;
    },
    routes: [
      publicRoute(`GET ${path}/:token`, (context) =>
        sandboxPage({
          title,
          facts: facts(openLink(context, context.params.token, kind)),
          buttons: [
            ['allow', 'Allow'],
            ['deny', 'Deny'],
          ],
        }),
      ),
      publicRoute(`POST ${path}/:token`, { body: v.object({ decision: v.picklist(['allow', 'deny']) }) }, (context) => {
        const asked = openLink(context, context.params.token, kind);
        revokeToken(asked.company, asked.grant);
        return decide(asked, context.body.decision === 'allow');
      }),
    ],
  };
}

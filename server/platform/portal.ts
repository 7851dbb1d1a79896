import { requireGrant } from './company/authenticate.ts';
import { type IssuedToken, issueToken, type TokenGrant, tokenGrants } from './company/tokens.ts';
import { forTenant, type Services, type TenantContext } from './context.ts';
import { refuse } from './refuse.ts';
import { routeMaker } from './route.ts';
import { typedRoutes } from './serve.ts';
import { type Collection, refuseAsMissing, type Stored } from './store/collection.ts';

/** Work on behalf of someone who signs in apart from staff: a borrower, a customer, a partner. */
export interface PortalContext<Subject> extends TenantContext {
  grant: TokenGrant;
  subject: Stored<Subject>;
  /** A record whose `field` names the subject. Another person's is a 404, like one that does not exist. */
  own<Row, Id extends string>(records: Collection<Row, Id>, id: string, field: keyof Row): Stored<Row>;
}

interface PortalOptions<Subject, Id extends string> {
  /** The one kind of token that opens this portal, and nothing else. */
  kind: string;
  /** The people who may be signed in. A token ends with its record. */
  subjects: Collection<Subject, Id>;
  /** Asked on every request, so that closing someone's access ends their open sessions. */
  admits?: (subject: Stored<Subject>, grant: TokenGrant) => boolean;
  /** Where a request names its token, in the path, the query or the body, in place of a bearer header. */
  tokenField?: string;
  lifetimeMs?: number;
}

type SignInOptions = Pick<TokenGrant, 'readOnly' | 'openedBy' | 'details'> & { lifetimeMs?: number };

export interface Portal {
  kind: string;
  tokenField: string | undefined;
  subjectIds(context: TenantContext): string[];
  signIn(context: TenantContext, subjectId: string, options?: SignInOptions): IssuedToken;
  /** Ends every session of the person, as after a new password. `revokeToken` ends one. */
  signOutEverywhere(context: TenantContext, subjectId: string): void;
}

/**
 * Declares a portal. Its `portalRoute` is used like `serve`, and gives the handler the `subject` of the token.
 * The routes that sign people in are public ones, which end in `signIn`.
 */
export function definePortal<Subject, Id extends keyof Subject & string>(options: PortalOptions<Subject, Id>) {
  const { kind, subjects, admits = () => true, tokenField, lifetimeMs } = options;

  const portal: Portal = {
    kind,
    tokenField,
    subjectIds: (context) => subjects.list(context).map((subject) => String(subject[subjects.idField])),
    signIn: (context, subjectId, own) => issueToken(context, subjectId, { lifetimeMs, ...own, kind }),
    signOutEverywhere(context, subjectId) {
      for (const { tokenHash } of tokenGrants.list(context, { kind, subjectId }))
        tokenGrants.remove(context, tokenHash);
    },
  };

  function identify(services: Services, request: Request): PortalContext<Subject> {
    const grant = requireGrant(services, request, kind);
    const tenant = forTenant(services, grant.tenantId);
    const subject = subjects.find(tenant, grant.subjectId);
    if (!subject || !admits(subject, grant))
      refuse(401, 'unauthorized', ['Sign in to continue.', 'Ingia ili kuendelea.']);
    return {
      ...tenant,
      grant,
      subject,
      own(records, id, field) {
        const record = records.find(tenant, id);
        const owner: unknown = record?.[field];
        return record && owner === grant.subjectId ? record : refuseAsMissing(records.noun);
      },
    };
  }

  return { ...portal, portalRoute: typedRoutes(routeMaker(kind, identify, portal)) };
}

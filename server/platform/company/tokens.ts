import { createHash, randomBytes } from 'node:crypto';
import { DAY_MS } from '#contract/durations.ts';
import type { Services, TenantContext } from '../context.ts';
import { defineCollection, type Stored } from '../store/collection.ts';

/** The kind of token that opens the business app. Portals and one-time links name kinds of their own. */
export const SESSION = 'session';

/** Pages renew a token in its last week, so it must live well over one. */
const SESSION_LIFETIME_MS = 30 * DAY_MS;

/** What a token allows. The token itself is never stored, only its hash. */
export interface TokenGrant {
  tokenHash: string;
  tenantId: string;
  kind: string;
  /** A member's user id for a session; for other kinds whoever the link is for. */
  subjectId: string;
  expiresAt: string;
  readOnly?: boolean;
  /** When given, the token opens only the paths that begin with one of these. */
  paths?: string[];
  /** When given, the token opens only these addresses, such as `POST /api/positions`. */
  routes?: string[];
  /** When given, the token writes only under these, and reads the rest of its paths. */
  writePaths?: string[];
  /** The member who signed in as this person. It ends with the member's own sessions. */
  openedBy?: string | undefined;
  /** Whatever the issuer wants back, such as the device of a session. */
  details?: Record<string, string>;
}

export const tokenGrants = defineCollection<TokenGrant, 'tokenHash'>({
  name: 'tokens',
  module: 'auth',
  noun: 'token',
  idField: 'tokenHash',
  indexes: ['tokenHash'],
  inBackups: false,
});

type TokenOptions = Partial<Omit<TokenGrant, 'tokenHash' | 'tenantId' | 'subjectId' | 'expiresAt'>> & {
  lifetimeMs?: number;
};

export interface IssuedToken {
  token: string;
  expiresAt: string;
}

export const hashOf = (token: string) => createHash('sha256').update(token).digest('hex');

export function issueToken(context: TenantContext, subjectId: string, options: TokenOptions = {}): IssuedToken {
  const { lifetimeMs = SESSION_LIFETIME_MS, kind = SESSION, ...limits } = options;
  const token = randomBytes(32).toString('base64url');
  const expiresAt = new Date(Date.now() + lifetimeMs).toISOString();
  tokenGrants.insert(context, { ...limits, kind, subjectId, expiresAt, tokenHash: hashOf(token) });
  return { token, expiresAt };
}

/** The grant of a token that is known, of this kind and still in time. */
export function findGrant(services: Services, token: string, kind = SESSION): Stored<TokenGrant> | undefined {
  const [grant] = tokenGrants.acrossTenants(services, { tokenHash: hashOf(token), kind });
  return grant && Date.parse(grant.expiresAt) > Date.now() ? grant : undefined;
}

export function revokeToken(context: TenantContext, grant: TokenGrant): void {
  tokenGrants.remove(context, grant.tokenHash);
}

import type { Member } from '#contract/company/member.ts';
import type { Outbox } from '#server/outside/outbox.ts';
import type { TokenGrant } from './company/tokens.ts';
import type { LiveEvents } from './live-events.ts';
import type { Secrets } from './secrets.ts';
import type { Database } from './store/database.ts';

/** What one running server owns. */
export interface Services {
  db: Database;
  outbox: Outbox;
  events: LiveEvents;
  secrets: Secrets;
  /** Where videos and other large uploads are kept. */
  mediaDir: string;
  /** Where the companies' backups are kept, each in a folder of its own. */
  backupsDir: string;
  /** Where web bundles and installers are published; absent when everything is kept in memory. */
  releasesDir?: string | undefined;
}

/** Work inside one company. Collections and ledgers reach no further than its tenant. */
export interface TenantContext extends Services {
  tenantId: string;
  userId?: string;
  /** The branch that new records belong to unless they name another. */
  homeBranchId?: string;
}

/** Work on behalf of a signed-in member. */
export interface MemberContext extends TenantContext {
  userId: string;
  member: Member;
  grant: TokenGrant;
  homeBranchId: string;
  /** The branch chosen in the top bar; absent in the all-branches view. */
  activeBranchId: string | undefined;
  activeWarehouseId: string | undefined;
}

/** For public routes, once a code or a link has shown which company the request is about. */
export function forTenant(services: Services, tenantId: string): TenantContext {
  const { db, outbox, events, secrets, mediaDir, backupsDir } = services;
  return { db, outbox, events, secrets, mediaDir, backupsDir, tenantId };
}

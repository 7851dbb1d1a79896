/*
 * Describes the hosting calls and their replies, and adds them to the shared `Requests` map by
 * declaration merging. Most go through `Read` or `Write`, which put the tenant in the query. The
 * calls that list tenants or link and unlink them spell out their own shapes. Many reply fields
 * are optional, so a caller must handle an empty reply.
 */
import type { OfTenant } from '#contract/requests.ts';
import type { Cycle, Id } from './billing.ts';
import type { HostingClient, HostingDomain, HostingService, ListedTenant, TenantLink } from './records.ts';

export interface AccountInvoice {
  id?: Id;
  invoiceid?: Id;
  status?: string;
  duedate?: string;
  /**
   * May come as text, so convert it before adding: in JavaScript, `'100' + 5` gives `'1005'`.
   */
  total?: string | number;
  /** What is still owed after part payments. */
  balance?: number;
  currencycode?: string;
}

export interface HostingPackage {
  pid?: Id;
  id?: Id;
  name: string;
  type?: string;
  /** Markup, often a list. */
  description?: string;
  /** A price that is not above zero means that the cycle is not offered. */
  pricing?: Partial<Record<Cycle, string | number>>;
}

export interface AccessGrant {
  userId: string;
  grantedByUserId?: string;
  grantedAt?: string;
  role?: string;
}

/**
 * `unknown` as the default adds nothing to the intersection, so the query is then just the
 * tenant's. Removing an access grant uses this shape too, since it sends no body.
 */
type Read<Reply, Query = unknown> = { query: OfTenant & Query; reply: Reply };
/**
 * The tenant goes in both the query and the body, and the body also names a `userId`. In granting
 * access that is a separate field from `targetUserId`, who receives the grant.
 */
type Write<Body, Reply = unknown> = { query: OfTenant; body: OfTenant & { userId: string } & Body; reply: Reply };

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /web-hosting/account': Read<{ client?: HostingClient | null }>;
    'GET /web-hosting/services': Read<{ services?: HostingService[] }>;
    'GET /web-hosting/domains': Read<{ domains?: HostingDomain[] }>;
    'GET /web-hosting/domains/availability': Read<{ status?: string }, { domain: string }>;
    'GET /web-hosting/credentials/:serviceId': Read<{ username?: string; password?: string }>;
    'POST /web-hosting/cpanel/password': Write<{ whmcsServiceId: Id; newPassword: string }>;
    /** Production: `balance` is our own. Without it an unpaid invoice is owed in full. */
    'GET /web-hosting/invoices': Read<{ invoices?: AccountInvoice[] }>;
    'GET /web-hosting/catalog': Read<{ products?: HostingPackage[] }>;
    'POST /web-hosting/orders': Write<
      { productId: number; billingCycle: string; domainName: string; domainType: string },
      { whmcsInvoiceId?: Id }
    > & { own: true };
    'POST /web-hosting/services/upgrade': Write<{ whmcsServiceId: Id; newProductId: number; newBillingCycle: string }>;
    'POST /web-hosting/sso': Write<
      { destination: string; whmcsServiceId?: Id; whmcsInvoiceId?: Id },
      { redirectUrl?: string }
    >;
    'GET /web-hosting/access': Read<{ grants?: AccessGrant[] }>;
    'POST /web-hosting/access': Write<{ targetUserId: string; role: 'admin' }>;
    'DELETE /web-hosting/access/:userId': Read<unknown>;
    'GET /web-hosting/settings/integrations': Read<{ provisioned?: boolean; domains?: { domain: string }[] }>;

    'GET /tenants': { reply: { tenants?: ListedTenant[] } };
    'GET /web-hosting/admin/mappings': Read<{ mappings?: TenantLink[] }>;
    'POST /web-hosting/admin/link': {
      /**
       * Names two tenants, the owner and the target, so it can't use `Write`, which carries one.
       * Unlinking needs the same pair, with the target in the path and the owner in the query.
       */
      body: {
        ownerTenantId: string;
        targetTenantId: string;
        whmcsClientId: number;
        email: string;
        firstName: string;
        lastName: string;
        companyName?: string;
        tin?: string;
      };
      /**
       * Optional, and it has its own `ok`, so a caller should read its outcome separately from
       * that of the link.
       */
      reply: { tinBackfill?: { ok: boolean; reason?: string } };
    };
    'DELETE /web-hosting/admin/link/:targetTenantId': { query: { ownerTenantId: string } };
  }
}

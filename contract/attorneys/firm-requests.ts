/*
 * Types the requests that load a firm's working lists, its settings, the day's summary and the
 * member's permissions, and those that add the firm's own terms. The entries join the shared
 * `Requests` interface by declaration merging. Nearly all reply fields are optional, so a reader
 * has to cope with a missing list.
 */
import type { ListedHearing } from './case-records.ts';
import type { CourtPack, FirmClient, FirmSettings, FirmTerm, Party, ServiceType } from './firm.ts';
import type { Matter, MatterPartyLink } from './matter.ts';

interface ListQuery {
  limit?: number;
  q?: string;
}

/**
 * Even `matterId` may be missing, so check it before using a renewal to open its case.
 */
export interface RenewalDue {
  matterId?: string;
  renewalAt?: string | undefined;
  title?: string;
  matterNo?: string | undefined;
  engagementSubtype?: string | undefined;
  institutions?: string[] | undefined;
}

/**
 * A missing count means that the reply did not give it, which is not the same as zero.
 */
export interface TodaySummary {
  hearingsToday?: ListedHearing[];
  appointmentsToday?: {
    appointmentId: string;
    title?: string | undefined;
    startsAt: string;
    location?: string | undefined;
  }[];
  /** In the next 30 days. */
  renewalsDue?: RenewalDue[];
  openMattersCount?: number;
  unpaidInvoiceCount?: number;
  unpaidInvoiceOutstandingTzs?: number;
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /attorneys/matters': { query: ListQuery & { status?: string }; reply: { matters?: Matter[] } };
    'GET /attorneys/clients': { query: ListQuery; reply: { clients?: FirmClient[] } };
    'GET /attorneys/parties': { query: ListQuery; reply: { parties?: Party[] } };
    'GET /attorneys/matter-parties': { reply: { links?: MatterPartyLink[] } };
    'GET /attorneys/service-types': { reply: { serviceTypes?: ServiceType[] } };
    'GET /attorneys/settings': { reply: FirmSettings };
    'GET /attorneys/today': { reply: TodaySummary };
    'GET /attorneys/rbac/me': {
      /**
       * The two `unknown` types force a reader to narrow these values before using them, while
       * roles and permissions are plain strings that the compiler does not check against a known
       * set.
       */
      reply: { roles?: string[]; permissions?: string[]; canImpersonateClientPortal?: unknown; catalog?: unknown[] };
    };
    'GET /attorneys/court-packs': { reply: { packs?: CourtPack[] }; own: true };
    'GET /attorneys/matter-statuses': { reply: { statuses?: FirmTerm[] } };
    'POST /attorneys/matter-statuses': { body: { label: string; closes: boolean }; reply: FirmTerm };
    'GET /attorneys/proceeding-types': { reply: { types?: FirmTerm[] } };
    'POST /attorneys/proceeding-types': { body: { label: string }; reply: FirmTerm };
    'GET /attorneys/party-roles': { reply: { roles?: FirmTerm[] } };
    'POST /attorneys/party-roles': { body: { label: string }; reply: FirmTerm };
  }
}

/*
 * Types the portal's requests for a customer's projects and for fleet services: clearing jobs,
 * rental search and booking requests. Reads carry the session in the query, and the two posts
 * carry it in the body. `FleetSnapshot` supplies the `clearingJobId` that a clearing link is asked
 * for with. Replies are mostly optional, down to the booking or link that a post returns.
 */
import type { Availability, BookingRequest, RentalSearch } from '../fleet/portal-requests.ts';
import type { ProjectStage } from '../teamwork/project.ts';
import type { OfSession } from './session-requests.ts';

export interface Certificate {
  certificateNo?: string;
  periodStart?: string;
  periodEnd?: string;
  certifiedAt?: string;
  status?: string;
  invoiceId?: string;
  invoiceReference?: string;
  grossThisPeriod?: number;
  retentionAmount?: number;
  vatAmount?: number;
  whtAmount?: number;
  netPayable?: number;
}

export interface Deliverable {
  description?: string;
  quantity?: number;
  quantityDelivered?: number;
  unit?: string;
  /**
   * May be `null` as well as absent; neither is the same as 0 percent.
   */
  percentDelivered?: number | null;
  amount?: number;
}

/**
 * Either the address itself or an object that holds it under one of these names, so a reader has
 * to try them in turn.
 */
export type SitePhoto = string | Partial<Record<'url' | 'fileUrl' | 'src' | 'href' | 'photoUrl', string>>;

export interface ClientProject {
  name?: string;
  code?: string;
  status?: string;
  percentComplete?: number | null;
  contractValue?: number;
  invoiced?: number;
  received?: number;
  stages?: ProjectStage[];
  /** Oldest first. */
  activity?: { kind?: string; title?: string; detail?: string; at?: string }[];
  deliverables?: Deliverable[];
  certificates?: Certificate[];
  openSnags?: Partial<
    Record<'reference' | 'severity' | 'status' | 'description' | 'openedAt' | 'createdAt' | 'reportedAt', string>
  >[];
  /**
   * Apart from `openSnags`, and either may come without the other, so the list's length need not
   * equal this count.
   */
  openSnagCount?: number;
  photos?: SitePhoto[];
}

export interface FleetSnapshot {
  /**
   * The id is the one required member, as `clearing-link` cannot be called without it.
   */
  clearingJobs?: { clearingJobId: string; jobNumber?: string; portPoint?: string; status?: string }[];
  bookings?: { bookingNumber?: string; pickupAt?: string; returnAt?: string; status?: string }[];
}

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /portals/customer/projects': { query: OfSession; reply: { projects?: ClientProject[] } };
    'GET /portals/customer/tarvolt/snapshot': { query: OfSession; reply: FleetSnapshot };
    'GET /portals/customer/tarvolt/rental/availability': { query: OfSession & RentalSearch; reply: Availability };
    'POST /portals/customer/tarvolt/rental/booking-requests': {
      /**
       * The session and the booking's own fields lie side by side in one flat body.
       */
      body: OfSession & BookingRequest;
      reply: { booking?: { bookingNumber?: string } };
    };
    'POST /portals/customer/tarvolt/clearing-link': {
      body: OfSession & { clearingJobId: string };
      /**
       * Both the link and its `url` may be absent, so a success reply alone does not mean there is
       * something to open.
       */
      reply: { portalLink?: { url?: string } };
    };
  }
}

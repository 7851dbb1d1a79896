import type { SessionReply } from '../auth/session.ts';
import type { OfTenant } from '../requests.ts';
import type {
  ActivityEntry,
  Call,
  Claim,
  EventDetails,
  EventSettings,
  EventSummary,
  Expense,
  FamilyEvent,
  Notice,
  PaymentOption,
} from './event.ts';
import type { Guest, ImportResult, ImportRow, Locale, PaymentStatus } from './guest.ts';
import type { Committee, CommitteeMember, EventAdmin, NewCommitteeMember } from './organisers.ts';
import type { Payment, PaymentInput } from './payment.ts';
import type { NewSmsJob, SmsJob } from './sms-job.ts';

/** Every body names the company and, as far as the session knows them, who acts. */
export interface Signature extends OfTenant {
  actorDisplayName?: string;
  actorEmail?: string;
  actorPhone?: string;
}

export type Read<Reply, Query = unknown> = { query: OfTenant & Query; reply: Reply };
export type Write<Body, Reply = unknown> = { query: OfTenant; body: Signature & Body; reply: Reply };
export type Removal = { query: OfTenant };
export type OurPath = { own: true };

export interface GuestInput {
  fullName: string;
  phone: string;
  email: string;
  pledgeAmountTzs: number;
  notes?: string;
  guestGroup: string;
  companionName: string;
  companionPhone: string;
  notifyGuest: boolean;
}

type GuestEdit = GuestInput & { markedPaidFull: boolean; paymentStatus: PaymentStatus; welcomeGuest: boolean };
type GuestMove = { guestGroup: string } & ({ guestIds: string[] } | { onlyNoPledge: true; fromGuestGroup: string });
type NewExpense = { title: string; amountTzs: number; category: string; notes?: string };
type PaymentOptionInput = Omit<PaymentOption, 'id'>;
type Noticed = { notice?: Notice | undefined };

export interface ShareChoices {
  locale: Locale;
  style: string;
  guestGroup: string;
  filter?: string | undefined;
  /** Only with the list style, `orodha`. */
  lineFormat?: string | undefined;
}

export interface TrashedEvent {
  id: string;
  title?: string;
  deletedAt?: string;
}

export interface PublicEvent extends EventDetails {
  paymentOptions?: PaymentOptionInput[];
}

export type NewClaim = Omit<Claim, 'id' | 'status' | 'createdAt'>;

declare module '#contract/requests.ts' {
  interface Requests {
    'POST /auth/register-solvane': {
      body: { name: string; email: string; phone: string; lang: 'sw'; forceNew: boolean };
      reply: SessionReply;
    };
    /** The browser goes there by a link, and is sent on. */
    'GET /auth/google/start': { query: { action: 'login'; module: 'solvane'; redirect: string }; reply: Blob };

    'GET /solvane/events': Read<{ events?: FamilyEvent[] }>;
    'POST /solvane/events': Write<EventDetails, { event: FamilyEvent }> & OurPath;
    'GET /solvane/events/:eventId': Read<{ event: FamilyEvent; summary?: EventSummary }>;
    'PUT /solvane/events/:eventId': Write<{ settings: EventSettings } | EventDetails>;
    'DELETE /solvane/events/:eventId': Removal;
    'GET /solvane/events/:eventId/activity': Read<{ entries?: ActivityEntry[] }, { limit: 200 }>;
    'GET /solvane/events/:eventId/reports/whatsapp-text': Read<{ text?: string; parts?: string[] }, ShareChoices>;

    'GET /solvane/trash': Read<{ entries: TrashedEvent[] }> & OurPath;
    'POST /solvane/trash/empty': Write<unknown>;
    'POST /solvane/trash/:trashId/restore': Write<unknown>;
    'DELETE /solvane/trash/:trashId': Removal;

    'GET /solvane/events/:eventId/guests': Read<{ guests: Guest[] }> & OurPath;
    'POST /solvane/events/:eventId/guests': Write<GuestInput & Pick<Guest, 'ticketType'>, Noticed> & OurPath;
    /**
     * Production: a corrected name or number also reaches the committee members who are this guest. A pledge that was
     * typed by mistake after a finishing payment, and is taken back, leaves the guest finished.
     */
    'PUT /solvane/events/:eventId/guests/:guestId': Write<GuestEdit, Noticed>;
    'DELETE /solvane/events/:eventId/guests/:guestId': Removal;
    'POST /solvane/events/:eventId/guests/apply-min-pledge': Write<
      { guestIds: string[] } | { guestGroup: string },
      { applied?: number; amountTzs: number }
    >;
    'POST /solvane/events/:eventId/guests/move-group': Write<GuestMove, { moved?: number }>;
    /**
     * Production: a row is a known guest only by the name and the number together, as in `same-guest.ts`. A family that
     * shares a phone stays several guests. Of two numbers in one `phone` the first is the guest's, and `notes` keeps the
     * other. A list with the name or number that a guest had before a correction still means that guest, who keeps the
     * corrected one.
     */
    'POST /solvane/events/:eventId/guests/import': Write<{ rows: ImportRow[]; locale: Locale }, ImportResult> & OurPath;
    'GET /solvane/events/:eventId/guests/import-template': Read<Blob, { locale: Locale }>;

    'GET /solvane/events/:eventId/payments': Read<{ payments: Payment[] }> & OurPath;
    /** Production: `markPaidFull` finishes the pledge that the guest has by then. A higher one that comes later is owed. */
    'POST /solvane/events/:eventId/payments': Write<PaymentInput & { markPaidFull: boolean }> & OurPath;
    /** Production: a gift that finished a guest without a pledge still does so once its sum or its guest is corrected. */
    'PATCH /solvane/events/:eventId/payments/:paymentId': Write<PaymentInput & { reason: string }>;
    'DELETE /solvane/events/:eventId/payments/:paymentId': Write<{ reason: string }>;

    'GET /solvane/events/:eventId/calls': Read<{ calls: Call[] }> & OurPath;
    'POST /solvane/events/:eventId/calls': Write<
      Pick<Call, 'guestId' | 'sessionId' | 'sessionFilter'>,
      { call?: Call }
    >;
    'PATCH /solvane/events/:eventId/calls/:callId': Write<{ outcome: string; notes: string }> & OurPath;
    'DELETE /solvane/events/:eventId/calls/:callId': Removal;

    'GET /solvane/events/:eventId/expenses': Read<{ expenses: Expense[]; totalTzs?: number }> & OurPath;
    'POST /solvane/events/:eventId/expenses': Write<NewExpense>;
    'PATCH /solvane/events/:eventId/expenses/:expenseId': Write<Required<NewExpense> & { paidAt?: string }>;
    'DELETE /solvane/events/:eventId/expenses/:expenseId': Removal & OurPath;

    'GET /solvane/events/:eventId/payment-options': Read<{ paymentOptions: PaymentOption[] }> & OurPath;
    'POST /solvane/events/:eventId/payment-options': Write<PaymentOptionInput> & OurPath;
    'PUT /solvane/events/:eventId/payment-options/:optionId': Write<PaymentOptionInput> & OurPath;
    'DELETE /solvane/events/:eventId/payment-options/:optionId': Removal & OurPath;

    'GET /solvane/events/:eventId/committees': Read<{ committees: Committee[]; members: CommitteeMember[] }> & OurPath;
    'POST /solvane/events/:eventId/committees': Write<Omit<Committee, 'id'>>;
    'POST /solvane/events/:eventId/committees/:committeeId/members': Write<NewCommitteeMember>;
    /** The letter x stands for whichever committee the member is in. */
    'DELETE /solvane/events/:eventId/committees/x/members/:memberId': Removal;

    'GET /solvane/events/:eventId/admins': Read<{ members: EventAdmin[] }> & OurPath;
    'POST /solvane/events/:eventId/admins': Write<
      { displayName: string; phone: string; email?: string; role: 'admin' },
      { otpSent?: boolean; message?: string }
    >;
    'DELETE /solvane/events/:eventId/admins/:memberId': Removal;

    'GET /solvane/events/:eventId/claims': Read<{ claims: Claim[] }> & OurPath;
    /**
     * Production: the claim is credited to the guest of that name and number, else to a new one. A pledge that the same
     * person has changed since, with approval, changes nothing.
     */
    'POST /solvane/events/:eventId/claims/:claimId/review': Write<{ decision: 'approved' | 'rejected' }, Noticed>;
    'GET /solvane/public/:token': { reply: { event: PublicEvent } } & OurPath;
    'POST /solvane/public/:token/claims': { body: NewClaim } & OurPath;

    'POST /solvane/events/:eventId/sms/jobs': Write<NewSmsJob, { job?: SmsJob }>;
    'POST /solvane/events/:eventId/sms/jobs/:jobId/cancel': Write<unknown>;
  }
}

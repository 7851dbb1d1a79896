import type { OfTenant, Own, RecordRequests } from '../requests.ts';
import type { Complaint, ComplaintInput, Guest, GuestContact, GuestInput } from './guests.ts';
import type {
  HousekeepingTask,
  MaintenanceTicket,
  RatePlan,
  RatePlanInput,
  Room,
  RoomInput,
  RoomType,
  RoomTypeInput,
  TaskInput,
  TicketInput,
  Usage,
} from './rooms.ts';
import type {
  Allocation,
  Folio,
  FolioSums,
  LineChanges,
  LineInput,
  ListedFolio,
  PaymentInput,
  ReceiptInput,
  Reservation,
  ReservationInput,
} from './stays.ts';

export type NewGuest = GuestContact &
  Pick<GuestInput, 'idDocType' | 'idDocNumber' | 'nationality'> &
  Partial<GuestInput>;
export type ReservationChanges = Omit<ReservationInput, 'roomTypeId' | 'source'>;
export type NewTicket = Omit<TicketInput, 'status' | 'assignedToUserId'>;
export type Metric = 'occupancy' | 'adr' | 'revpar' | 'cancellation-rate' | 'no-show-rate';
export type MetricSeries = { series: { date: string; value: number }[] };

export interface GuestView {
  guest: Guest;
  stays: Reservation[];
  folios: ListedFolio[];
  sums: FolioSums;
  complaints: Complaint[];
  activities: { type: string; note: string; createdAt: string }[];
}

export interface HotelOverview {
  arrivals: Reservation[];
  departures: Reservation[];
  inHouse: Reservation[];
  occupancyPct: number;
  /** Those with a guest who stays tonight. A server need not tell. */
  roomsTaken?: number | undefined;
  roomsInService: number;
  dirtyRooms: number;
  /** The open folios on which money is owed, the largest first. */
  owing: ListedFolio[];
}

export interface Snapshot {
  snapshotDate: string;
  kpis: { occupancyPct: number; reservations: number; cancellations: number; complaints: number };
  sentToAiCpaAt?: string | undefined;
}

export interface Shift {
  shiftId: string;
  openedAt: string;
  closedAt?: string;
  openingCash: number;
  closingCash?: number;
  note: string;
}

export interface AuditEvent {
  auditId: string;
  timestamp: string;
  userName: string;
  action: string;
  entity: string;
  details: string;
}

export interface HandedPayment extends PaymentInput {
  source: 'hotel-deposit' | 'hotel-folio';
  referenceId: string;
  description: string;
}

export interface HandedInvoice {
  source: 'hotel';
  referenceId: string;
  description: string;
  status: 'paid';
}

export interface HandedActivity {
  type: string;
  note: string;
  source: 'hotel';
  /** Ties it to the guest's contact. */
  guestId: string;
}

type Read<Reply, Query = object> = { query: OfTenant & Query; reply: Reply };
type Write<Body = object> = { body: OfTenant & Body };

type Records<
  Path extends `/${string}`,
  Id extends string,
  List extends string,
  Row extends object,
  Body,
  Changes = Body,
  Omitted extends 'read' | 'update' | 'delete' = 'read',
> = RecordRequests<{
  path: Path;
  id: Id;
  list: List;
  row: Row;
  query: OfTenant & { status?: string };
  recordQuery: OfTenant;
  body: OfTenant & Body;
  changes: OfTenant & Changes;
  omit: Omitted;
}>;

type RoomEntries = Records<
  '/hotel/room-types',
  'roomTypeId',
  'roomTypes',
  RoomType,
  RoomTypeInput,
  RoomTypeInput,
  'read' | 'update' | 'delete'
> &
  Records<'/hotel/rate-plans', 'ratePlanId', 'ratePlans', RatePlan, RatePlanInput> &
  Records<'/hotel/rooms', 'roomId', 'rooms', Room, RoomInput> &
  Records<'/hotel/tasks', 'taskId', 'tasks', HousekeepingTask, TaskInput> &
  Records<'/hotel/tickets', 'ticketId', 'tickets', MaintenanceTicket, NewTicket, TicketInput> & {
    'PUT /hotel/room-types/:roomTypeId': Write<RoomTypeInput> & { reply: RoomType };
    'POST /hotel/tasks/:taskId/start': Write;
    'POST /hotel/tasks/:taskId/complete': Write<{ usage: Usage }>;
    /** The task is in progress again, and what it used is back in stock. */
    'POST /hotel/tasks/:taskId/reopen': Write;
    'GET /hotel/staff': Read<{ staff: { userId: string; fullName: string }[] }>;
  };

type GuestEntries = Records<'/hotel/guests', 'guestId', 'guests', Guest, NewGuest, NewGuest, 'update' | 'delete'> & {
  /** Production: a corrected name reaches the invoices and the payments of the guest's stays. */
  'PUT /hotel/guests/:guestId': Write<NewGuest> & { reply: Guest };
  'GET /hotel/guests/:guestId/view': Read<GuestView>;
  'GET /hotel/complaints': Read<{ complaints: Complaint[] }>;
  'POST /hotel/guests/:guestId/complaints': Write<ComplaintInput>;
  'POST /hotel/guests/:guestId/complaints/:complaintId/resolve': Write<{ note: string }>;
  'PUT /hotel/complaints/:complaintId': Write<ComplaintInput>;
  'DELETE /hotel/complaints/:complaintId': { query: OfTenant };
};

interface StayEntries {
  'GET /hotel/reservations': Read<{ reservations: Reservation[] }, { status?: string; guestId?: string }>;
  'GET /hotel/reservations/:reservationId': Read<Reservation>;
  /**
   * Production: a booking keeps its prices until its own dates or plan are changed, and has them again once these are put
   * back. A guest who should have left before today and has not holds the room tonight.
   */
  'POST /hotel/reservations': Write<ReservationInput> & { reply: { reservationId: string } };
  /** Production: a booking that is moved to another guest takes its payments along. */
  'PUT /hotel/reservations/:reservationId': Write<ReservationChanges>;
  'POST /hotel/reservations/:reservationId/check-in': Write;
  'POST /hotel/reservations/:reservationId/cancel': Write;
  'POST /hotel/reservations/:reservationId/no-show': Write;
  /**
   * A stay that was checked in, cancelled or marked as a no-show by mistake is booked again. Its folio is gone, and what
   * was paid is the deposit.
   *
   * Production: nights that the desk has corrected or split keep that at the next check-in, unless the booking is changed.
   */
  'POST /hotel/reservations/:reservationId/restore': Write;
  /**
   * Production: with `isFromCompany`, here and on the folio, the money is not the guest's. Once companies share the bill,
   * it pays for their shares alone, and closing settles their invoices from it.
   */
  'POST /hotel/reservations/:reservationId/deposits': Write<ReceiptInput>;
  /**
   * It gives back what is still held of the guest's money, as an entry of the day in the books, and refuses more than
   * that. Once there is a folio, its payments are meant.
   *
   * Production: what the guest and the company paid beyond their own parts goes back from each. A larger refund corrects
   * one payment: it is the company's money if it overpaid most, or if only its money suffices, and else the guest's.
   */
  'POST /hotel/reservations/:reservationId/refund': Write<PaymentInput>;
  /**
   * Production: a guest who is checked in moves to any free room. The folio goes along, its nights keep their prices, and
   * the room that is left is dirty.
   */
  'POST /hotel/reservations/:reservationId/room': Write<{ roomId: string }>;
  'POST /hotel/reservations/:reservationId/confirmation': Write<{ channel: 'sms' | 'email' }> & { sends: true };
  'GET /hotel/folios': Read<{ folios: ListedFolio[] }, { status?: string; reservationId?: string }>;
  /** Production: a payment counts only with what Accounting still holds of it, or has used on this folio's invoice. */
  'GET /hotel/folios/:folioId': Read<Folio>;
  'POST /hotel/folios/:folioId/lines': Write<LineInput>;
  /**
   * Production: the audit log tells the old and the new quantity and price. A line that was split stays split: each payer
   * has the same part of the new amount.
   */
  'PUT /hotel/folios/:folioId/lines/:lineId': Write<LineChanges>;
  'POST /hotel/folios/:folioId/lines/:lineId/split': Write<{ allocations: Allocation[] }>;
  'POST /hotel/folios/:folioId/payments': Write<ReceiptInput>;
  /**
   * Production: closing raises the guest's paid invoice, and an open one for each company that a line was split with. Each
   * night that a guest stays beyond the booked ones is a line on the folio, at the price of the booking. The invoices are
   * of the day on which the guest left, also when the folio is closed days later or closed again after `reopen`.
   */
  'POST /hotel/folios/:folioId/close': Write;
  /** It voids the folio's invoices, and what was paid is held again. */
  'POST /hotel/folios/:folioId/reopen': Write;
  'POST /hotel/hand-offs/payment': Write<HandedPayment>;
  'POST /hotel/hand-offs/invoice': Write<HandedInvoice>;
  'POST /hotel/hand-offs/activity': Write<HandedActivity>;
  'POST /hotel/hand-offs/contact': Write<GuestContact & { guestId: string }>;
}

interface OfficeEntries {
  'GET /hotel/overview': Read<HotelOverview>;
  'GET /hotel/metrics/:metric': Read<MetricSeries, { from: string; to: string }>;
  'GET /hotel/snapshots': Read<{ snapshots: Snapshot[] }>;
  'GET /hotel/shifts': Read<{ shifts: Shift[] }>;
  'GET /hotel/shifts/current': Read<{ shift: Shift | null }>;
  'POST /hotel/shifts': Write<Pick<Shift, 'openingCash' | 'note'>>;
  'POST /hotel/shifts/:shiftId/close': Write<{ closingCash: number; note: string }>;
  'GET /hotel/audit-log': Read<{ events: AuditEvent[] }>;
}

declare module '#contract/requests.ts' {
  interface Requests extends Own<RoomEntries & GuestEntries & StayEntries & OfficeEntries> {}
}

/*
 * Gathers the hotel's writes to the server, one small function for each request. Each puts ids
 * into the path and the rest into the body, and returns the result of the call without handling
 * failure, which is left to the caller. Most follow the hotel's own records, while the hand-offs
 * near the end pass payments, invoices, activity and contacts on. Forms and actions use these so
 * that paths are not spelled out in each of them.
 */
import type { ComplaintInput, GuestContact, GuestInput } from '#contract/hotel/guests.ts';
import type {
  HandedActivity,
  HandedInvoice,
  HandedPayment,
  NewGuest,
  NewTicket,
  ReservationChanges,
} from '#contract/hotel/hotel-requests.ts';
import type { RatePlanInput, RoomInput, RoomTypeInput, TaskInput, Usage } from '#contract/hotel/rooms.ts';
import type {
  Allocation,
  LineChanges,
  LineInput,
  PaymentInput,
  ReceiptInput,
  ReservationInput,
} from '#contract/hotel/stays.ts';
import { hotelData } from './hotel-data.ts';

/**
 * Taken off the object once, so the functions below share its tenant and its handling of requests.
 */
const { call } = hotelData;

export const createReservation = (body: ReservationInput) => call('POST /hotel/reservations', { body });
export const updateReservation = (reservationId: string, body: ReservationChanges) =>
  call('PUT /hotel/reservations/:reservationId', { params: { reservationId }, body });
export const checkIn = (reservationId: string) =>
  call('POST /hotel/reservations/:reservationId/check-in', { params: { reservationId } });
/**
 * The amount and method come one by one and are put together as the body here. Leaving out the
 * last argument leaves isFromCompany undefined, which is not the same as saying false.
 */
export const takeDeposit = (
  reservationId: string,
  amount: number,
  method: PaymentInput['method'],
  isFromCompany?: boolean,
) =>
  call('POST /hotel/reservations/:reservationId/deposits', {
    params: { reservationId },
    body: { amount, method, isFromCompany },
  });
export const refundGuest = (reservationId: string, body: PaymentInput) =>
  call('POST /hotel/reservations/:reservationId/refund', { params: { reservationId }, body });
/**
 * The room id goes in the body, as the path names only the reservation.
 */
export const assignRoom = (reservationId: string, roomId: string) =>
  call('POST /hotel/reservations/:reservationId/room', { params: { reservationId }, body: { roomId } });
/**
 * The channel chooses between text message and email. No address is passed, only the reservation.
 * This is the one call here marked with sends.
 */
export const sendConfirmation = (reservationId: string, channel: 'sms' | 'email') =>
  call('POST /hotel/reservations/:reservationId/confirmation', {
    params: { reservationId },
    body: { channel },
    sends: true,
  });

export const createGuest = (body: NewGuest) => call('POST /hotel/guests', { body });
/**
 * The body is a full GuestInput and not a set of changes, so a caller must supply the fields it
 * does not mean to alter too.
 */
export const updateGuest = (guestId: string, body: GuestInput) =>
  call('PUT /hotel/guests/:guestId', { params: { guestId }, body });
/**
 * A complaint is filed under its guest, so the guest id must be known and not empty by now. The
 * complaint form makes sure of that by requiring a guest.
 */
export const addGuestComplaint = (guestId: string, body: ComplaintInput) =>
  call('POST /hotel/guests/:guestId/complaints', { params: { guestId }, body });
/**
 * Needs both ids, since the path runs through the guest to the complaint.
 */
export const resolveComplaint = (guestId: string, complaintId: string, note: string) =>
  call('POST /hotel/guests/:guestId/complaints/:complaintId/resolve', {
    params: { guestId, complaintId },
    body: { note },
  });

export const createRoom = (body: RoomInput) => call('POST /hotel/rooms', { body });
export const updateRoom = (roomId: string, body: RoomInput) =>
  call('PUT /hotel/rooms/:roomId', { params: { roomId }, body });
export const createRoomType = (body: RoomTypeInput) => call('POST /hotel/room-types', { body });
export const updateRoomType = (roomTypeId: string, body: RoomTypeInput) =>
  call('PUT /hotel/room-types/:roomTypeId', { params: { roomTypeId }, body });
export const createRatePlan = (body: RatePlanInput) => call('POST /hotel/rate-plans', { body });
export const updateRatePlan = (ratePlanId: string, body: RatePlanInput) =>
  call('PUT /hotel/rate-plans/:ratePlanId', { params: { ratePlanId }, body });

export const addFolioLine = (folioId: string, body: LineInput) =>
  call('POST /hotel/folios/:folioId/lines', { params: { folioId }, body });
export const updateFolioLine = (folioId: string, lineId: string, body: LineChanges) =>
  call('PUT /hotel/folios/:folioId/lines/:lineId', { params: { folioId, lineId }, body });
/**
 * The allocations are wrapped in an object, so the body is not a bare array. They go out as given,
 * with no check here that they add up to the line.
 */
export const splitFolioLine = (folioId: string, lineId: string, allocations: Allocation[]) =>
  call('POST /hotel/folios/:folioId/lines/:lineId/split', { params: { folioId, lineId }, body: { allocations } });
export const addFolioPayment = (folioId: string, body: ReceiptInput) =>
  call('POST /hotel/folios/:folioId/payments', { params: { folioId }, body });
/**
 * Closing and reopening send no body, as the folio id says it all.
 */
export const closeFolio = (folioId: string) => call('POST /hotel/folios/:folioId/close', { params: { folioId } });
export const reopenFolio = (folioId: string) => call('POST /hotel/folios/:folioId/reopen', { params: { folioId } });

export const createHousekeepingTask = (body: TaskInput) => call('POST /hotel/tasks', { body });
/**
 * What was used up on the task goes along with its completion in one request, so there is no
 * second call to keep in step.
 */
export const completeHousekeepingTask = (taskId: string, usage: Usage) =>
  call('POST /hotel/tasks/:taskId/complete', { params: { taskId }, body: { usage } });
export const createMaintenanceTicket = (body: NewTicket) => call('POST /hotel/tickets', { body });

/**
 * Unlike the other writes, this and the invoice below take headers from the caller, which go with
 * the request unchanged.
 */
export const paymentsRecordPayment = (body: HandedPayment, headers: Record<string, string>) =>
  call('POST /hotel/hand-offs/payment', { body, headers });
export const paymentsCreateInvoice = (body: HandedInvoice, headers: Record<string, string>) =>
  call('POST /hotel/hand-offs/invoice', { body, headers });
export const crmLogActivity = (body: HandedActivity) => call('POST /hotel/hand-offs/activity', { body });
/**
 * Callers may pass a whole guest record. Picking five fields by name keeps the rest, such as the
 * ID number and notes, out of the hand-off.
 */
export const crmSyncGuest = ({ guestId, firstName, lastName, phone, email }: GuestContact & { guestId: string }) =>
  call('POST /hotel/hand-offs/contact', { body: { guestId, firstName, lastName, phone, email } });

/**
 * Both addresses are optional and become '' when left out, so the request has the same fields for
 * either channel. The caller must give the one that suits the channel: the welcome text passes a
 * phone only, and its recipientEmail is ''.
 */
export function msgSendNotification(
  channel: 'sms' | 'email',
  { phone = '', email = '' }: { phone?: string; email?: string },
  templateKey: string,
  variables: Record<string, string> = {},
) {
  // The template is named by its key and filled from the variables, so the message's wording is
  // not passed here. The welcome text gives guestName as its one variable.
  return call('POST /notifications/send', {
    body: { channel, recipientPhone: phone, recipientEmail: email, templateKey, variables },
  });
}

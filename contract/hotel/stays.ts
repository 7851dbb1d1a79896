import * as v from 'valibot';
import {
  amount,
  day,
  positiveAmount,
  requiredLongText,
  requiredName,
  shortText,
  unitAmount,
  wholeNumber,
} from '#contract/field-shapes.ts';

export const reservationInput = v.object({
  guestId: v.string(),
  roomTypeId: v.string(),
  ratePlanId: v.nullish(v.string(), null),
  source: v.optional(shortText, 'walk-in'),
  checkIn: day,
  checkOut: day,
  adults: v.optional(wholeNumber(1, 100), 1),
  kids: v.optional(wholeNumber(0, 100), 0),
});
export type ReservationInput = v.InferOutput<typeof reservationInput>;

export const paymentInput = v.object({
  amount: v.pipe(positiveAmount, v.minValue(0.01)),
  method: v.picklist(['cash', 'mobile_money', 'card', 'bank_transfer']),
});
export type PaymentInput = v.InferOutput<typeof paymentInput>;

/** Once a company or a travel agent shares the bill, its money pays for its share alone. */
export const receiptInput = v.object({ ...paymentInput.entries, isFromCompany: v.optional(v.boolean()) });
export type ReceiptInput = v.InferOutput<typeof receiptInput>;

export interface StayPayment extends ReceiptInput {
  /** Who paid, where a payment link tells. */
  payerName?: string | undefined;
  /** What came in, where part of it has been refunded or used elsewhere since. */
  received?: number;
  /** The customer advance that holds the money in Accounting. */
  advanceId: string;
  isDeposit: boolean;
  paidOn: string;
}

/** Friday and Saturday are the weekend. */
export interface AgreedRates {
  weekday: number;
  weekend: number;
}

export interface StoredReservation extends ReservationInput {
  reservationId: string;
  code: string;
  status: 'booked' | 'checked-in' | 'checked-out' | 'cancelled' | 'no-show';
  roomId?: string | undefined;
  deposits: StayPayment[];
  /** The prices that the guest booked at. They change only with the booking's own dates or plan. */
  rates?: AgreedRates | undefined;
  /** What it was booked at for other dates or another plan, for when that change was a slip. */
  formerRates?: { terms: string; rates: AgreedRates }[] | undefined;
  /** The nights as the desk had corrected or shared them before a check-in was taken back. */
  nights?: FolioLine[] | undefined;
  /** The day of the check-in at the desk, which may be later than the booked one. */
  arrivedOn?: string | undefined;
  /** The day on which the folio was closed. An early departure frees the nights from then on. */
  leftOn?: string | undefined;
}

export interface Reservation extends Omit<
  StoredReservation,
  'deposits' | 'rates' | 'formerRates' | 'nights' | 'arrivedOn'
> {
  guestName: string;
  guestPhone?: string;
  roomTypeName: string;
  roomNumber: string;
  depositStatus: 'none' | 'pending' | 'paid';
  depositAmount: number;
  /** What the booked nights cost. A server need not tell. */
  roomTotal?: number | undefined;
}

export const lineChanges = v.object({
  description: requiredLongText,
  quantity: v.pipe(unitAmount, v.gtValue(0)),
  unitPrice: unitAmount,
});
export type LineChanges = v.InferOutput<typeof lineChanges>;

export const lineInput = v.object({
  ...lineChanges.entries,
  lineType: v.picklist(['room', 'pos', 'minibar', 'laundry', 'service']),
});
export type LineInput = v.InferOutput<typeof lineInput>;

const allocation = v.object({ amount, payerLabel: requiredName(), allocationType: v.picklist(['room', 'company']) });
export const splitInput = v.object({ allocations: v.pipe(v.array(allocation), v.length(2)) });
export type Allocation = v.InferOutput<typeof allocation>;

export interface FolioLine extends LineInput {
  lineId: string;
  amount: number;
  /** The night that a room line is for. */
  night?: string;
  allocations?: Allocation[] | undefined;
  /** How it was shared before it was set to 0, for when that was a slip. */
  formerAllocations?: Allocation[] | undefined;
}

export interface StoredFolio {
  folioId: string;
  reservationId: string;
  reservationCode: string;
  guestId: string;
  roomNumber: string;
  status: 'open' | 'closed';
  lines: FolioLine[];
  payments: StayPayment[];
  invoiceNumber?: string | undefined;
  /** Those of the invoices for the companies' shares. */
  companyInvoices?: string[] | undefined;
}

export interface FolioSums {
  charges: number;
  /** What of the charges companies pay. A server need not tell. */
  companyShare?: number;
  paid: number;
  /** What of it companies paid. A server need not tell. */
  companyPaid?: number;
  balance: number;
}

export type Folio = StoredFolio & FolioSums & { guestName: string; guestPhone?: string };
export type ListedFolio = Omit<Folio, 'lines' | 'payments'>;

/*
 * Builds the valibot schemas that check what is submitted for bookings, rate plans, customer
 * documents, contracts, deposits, extras, damage and claims. Small sets of entries are spread into
 * larger objects, so a change to one of them reaches each schema built on it. Since `v.object`
 * drops keys it doesn't name, a schema also decides what a sender may set at all.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import {
  amount,
  optionalDay,
  optionalLongText,
  positiveAmount,
  requiredLongText,
  requiredName,
  requiredText,
  shortText,
  unitAmount,
} from '../../field-shapes.ts';
import { isReachablePhone } from '../../phone-number.ts';
import { fileRef, fileRefs, moment, money, oneOf, requiredMoment, someMoney } from '../input-shapes.ts';
import { STATUS_FLOW } from '../record-types.ts';

const text = v.optional(shortText);
/**
 * Shared by the schemas where a booking must be chosen, so they give one message. Damage and
 * claims use `text` for the same key, because they may be recorded without a booking.
 */
const bookingId = requiredText(inBoth(['Choose a booking.', 'Chagua ukodishaji.']));

/**
 * Both ends of the hire are required here, and so in a search, a staff booking and a visitor's
 * request alike.
 */
const hire = { pickupAt: requiredMoment, returnAt: requiredMoment, rentalType: text };
const hirer = {
  ...hire,
  vehicleId: requiredText(inBoth(['Choose a vehicle.', 'Chagua gari.'])),
  customerName: requiredName(inBoth(['Enter the customer’s name.', 'Weka jina la mteja.'])),
  phone: text,
  email: text,
  depositMethod: text,
};
const identity = { documentType: text, documentNumber: text, expiryDate: optionalDay };

/**
 * Unlike a visitor's request, this lets the sender set amounts, the customer's id and a status,
 * which must be a step in the flow for `rental_booking`.
 */
export const bookingInput = v.object({
  ...hirer,
  bookingNumber: text,
  agreedReturnAt: moment,
  customerId: text,
  rateAmount: money,
  totalAmount: money,
  depositAmount: money,
  insuranceCoverage: text,
  coverageVerified: v.optional(v.boolean()),
  notes: optionalLongText,
  status: oneOf(STATUS_FLOW.rental_booking),
});

export const searchInput = v.object({ ...hire, vehicleType: text });

/** A visitor names no price and no status. */
export const bookingRequestInput = v.object({
  ...hirer,
  phone: v.pipe(
    v.string(inBoth(['Enter a valid phone number.', 'Weka namba sahihi ya simu.'])),
    v.check((typed) => isReachablePhone(typed), inBoth(['Enter a valid phone number.', 'Weka namba sahihi ya simu.'])),
  ),
  kycDocuments: v.optional(v.pipe(v.array(v.object({ ...identity, documentRef: text })), v.maxLength(3)), []),
});

export const ratePlanInput = v.object({
  name: requiredName(),
  vehicleId: text,
  vehicleType: text,
  rentalType: text,
  dailyRate: positiveAmount,
  depositAmount: money,
  status: oneOf(['active', 'inactive']),
});

export const kycInput = v.object({
  ...identity,
  customerId: text,
  customerName: text,
  bookingId: text,
  documentRef: fileRef,
});

export const contractInput = v.object({
  bookingId,
  contractNumber: text,
  terms: optionalLongText,
  signedByName: text,
  signedAt: moment,
});

export const depositInput = v.object({
  bookingId,
  amount: someMoney,
  method: text,
  paymentRef: text,
  status: oneOf(STATUS_FLOW.rental_deposit),
});

export const extraInput = v.object({
  bookingId,
  name: requiredName(),
  quantity: v.optional(unitAmount),
  unitAmount: v.optional(unitAmount),
  totalAmount: money,
});

/**
 * `zones` may be left out altogether, but a list that is given holds at most 50 entries.
 */
export const damageMapInput = v.object({
  bookingId,
  vehicleId: text,
  checkType: oneOf(['handover', 'return']),
  zones: v.optional(
    v.pipe(v.array(v.object({ zone: text, severity: text, note: text, photoRef: fileRef })), v.maxLength(50)),
  ),
  completedAt: moment,
});

export const handoverInput = v.object({
  bookingId,
  vehicleId: text,
  mileage: v.optional(unitAmount),
  fuelLevel: text,
  exteriorCondition: text,
  interiorCondition: text,
  photoRefs: fileRefs,
});

/**
 * Takes over the handover's entries, so the two checks can be compared field by field. A field
 * added there is accepted here too.
 */
export const returnInput = v.object({ ...handoverInput.entries, returnedAt: moment });

export const damageInput = v.object({
  bookingId: text,
  vehicleId: text,
  description: requiredLongText,
  severity: text,
  estimatedChargeAmount: money,
  customerChargeAmount: money,
  photoRefs: fileRefs,
});

export const claimInput = v.object({
  bookingId: text,
  vehicleId: text,
  clearingJobId: text,
  claimType: text,
  insurer: text,
  policyNumber: text,
  referenceNumber: text,
  claimAmount: amount,
  deductibleAmount: money,
  settledAmount: money,
});

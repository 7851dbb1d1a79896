/*
 * Holds the valibot schemas that check a guest and a complaint, and derives the input types from
 * them so that the two cannot drift apart. The stored and listed records extend those types with
 * ids and other fields that the schemas do not accept as input.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { documentDay, longText, requiredLongText, requiredName, shortText } from '#contract/field-shapes.ts';

/**
 * A missing value becomes an empty string, but `null` is refused.
 */
const typed = v.optional(shortText, '');
/**
 * Here `null` is accepted, and a missing value becomes `null` too.
 */
const detail = v.nullish(shortText, null);

export const guestInput = v.object({
  firstName: requiredName(inBoth(['A guest needs a first name.', 'Weka jina la kwanza la mgeni.'])),
  lastName: typed,
  phone: typed,
  email: typed,
  idDocType: typed,
  idDocNumber: typed,
  nationality: typed,
  dateOfBirth: v.nullish(documentDay, null),
  gender: detail,
  company: detail,
  occupation: detail,
  address: detail,
  emergencyContactName: detail,
  emergencyContactPhone: detail,
  notes: v.nullish(longText, null),
});
export type GuestInput = v.InferOutput<typeof guestInput>;
export type GuestContact = Pick<GuestInput, 'firstName' | 'lastName' | 'phone' | 'email'>;

/**
 * The fields added here are not validated by `guestInput`.
 */
export interface Guest extends GuestInput {
  guestId: string;
  stayCount?: number;
  contactId?: string;
}

/**
 * Without a severity a complaint counts as 'low', and without a reservation `reservationId` is
 * `null`.
 */
export const complaintInput = v.object({
  severity: v.optional(v.picklist(['low', 'medium', 'high']), 'low'),
  reservationId: v.nullish(v.string(), null),
  text: requiredLongText,
});
export type ComplaintInput = v.InferOutput<typeof complaintInput>;

export interface StoredComplaint extends ComplaintInput {
  complaintId: string;
  guestId: string;
  resolvedAt?: string;
  resolutionNote?: string;
}

export type Complaint = StoredComplaint & { guestName: string; guestPhone?: string; createdAt: string };

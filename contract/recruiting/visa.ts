/*
 * Checks the details of a person's visa or permit and derives the stored record by adding an id.
 * The person is given by name, and the link to a candidate is optional.
 */
import * as v from 'valibot';
import { optionalDay, optionalLongText, requiredLongText } from '#contract/field-shapes.ts';
import { countryCode } from './candidate.ts';

/**
 * The country gets an extra check because countryCode by itself lets empty text through; the
 * nationality may stay empty.
 */
export const visaInput = v.object({
  personName: requiredLongText,
  candidateId: optionalLongText,
  nationality: v.optional(countryCode),
  country: v.pipe(countryCode, v.nonEmpty()),
  visaType: v.optional(
    v.picklist(['work_permit', 'residence_permit', 'business', 'student', 'dependent', 'other']),
    'work_permit',
  ),
  status: v.optional(
    v.picklist(['not_started', 'in_progress', 'submitted', 'approved', 'rejected', 'expired']),
    'not_started',
  ),
  permitNumber: optionalLongText,
  issueDate: optionalDay,
  expiryDate: optionalDay,
  note: optionalLongText,
});

export interface Visa extends v.InferOutput<typeof visaInput> {
  visaId: string;
}

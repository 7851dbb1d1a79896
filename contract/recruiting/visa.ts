import * as v from 'valibot';
import { optionalDay, optionalText, requiredText } from '#contract/hr-payroll/input-fields.ts';
import { countryCode } from './candidate.ts';

export const visaInput = v.object({
  personName: requiredText,
  candidateId: optionalText,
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
  permitNumber: optionalText,
  issueDate: optionalDay,
  expiryDate: optionalDay,
  note: optionalText,
});

export interface Visa extends v.InferOutput<typeof visaInput> {
  visaId: string;
}

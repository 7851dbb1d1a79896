import * as v from 'valibot';
import { requiredName } from '../field-shapes.ts';
import { amount, optionalDay, optionalText, text } from './input-fields.ts';

/** A web address or a raster picture's data URL; empty for none. */
export const photoAddress = v.pipe(
  v.string(),
  v.maxLength(2_000_000, 'The photo is too large.'),
  v.regex(/^$|^data:image\/(jpeg|png|webp);base64,|^https?:\/\/|^\/api\/media\//u, 'The photo is not a picture.'),
);

export const employeeInput = v.object({
  fullName: requiredName('Full name is required.'),
  employeeNumber: optionalText,
  department: optionalText,
  jobTitle: optionalText,
  baseSalary: v.optional(amount, 0),
  status: v.optional(text, 'active'),
  managerId: optionalText,
  photoUrl: v.optional(photoAddress),
  email: optionalText,
  phone: optionalText,
  nationalId: optionalText,
  paymentFrequency: optionalText,
  physicalAddress: optionalText,
  dateOfBirth: optionalDay,
  gender: optionalText,
  maritalStatus: optionalText,
  employmentType: optionalText,
  hiredAt: optionalDay,
  contractEndDate: optionalDay,
  bankName: optionalText,
  bankAccountNumber: optionalText,
  bankAccountName: optionalText,
  mobileMoneyProvider: optionalText,
  mobileMoneyNumber: optionalText,
  taxId: optionalText,
  nssfMemberNumber: optionalText,
  wcfMemberNumber: optionalText,
  nhifMember: v.optional(v.boolean()),
  nhifMemberNumber: optionalText,
  heslbBeneficiary: v.optional(v.boolean()),
  emergencyContactName: optionalText,
  emergencyContactPhone: optionalText,
  branchId: optionalText,
});

export type EmployeeInput = v.InferOutput<typeof employeeInput>;

export interface Employee extends EmployeeInput {
  employeeId: string;
  employeeNumber: string;
  /** The portal login. Only the server links one. */
  userId?: string;
  /** What older records have in place of `jobTitle`. */
  position?: string;
  createdAt?: string;
}

/** A record about one employee. The name is kept with it, so that it outlives the employee's own record. */
export interface OfEmployee {
  employeeId: string;
  employeeName: string;
}
